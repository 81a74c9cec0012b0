import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "@playwright/test";
import { expect, openChat, storageOf, write } from "./fixtures";
import { openShell, test } from "./shell";

test.use({ state: "sample" });

async function windowStateOf(page: Page): Promise<string | undefined> {
  const session = await page.context().newCDPSession(page);
  const { bounds } = await session.send("Browser.getWindowForTarget");
  await session.detach();
  return bounds.windowState;
}

test("OVK lives on in its own window when that is closed, saves files and opens links outside", async ({
  service,
  open,
}) => {
  const boris = await open("boris");
  await openChat(boris, "Анна");
  const shell = await openShell(service);
  await shell.withPage(async (page) => {
    await page.evaluate(
      (entries) => {
        for (const [key, value] of Object.entries(entries)) localStorage.setItem(key, value);
      },
      storageOf(service, "anna", "anna-desktop"),
    );
    await page.reload();
    const anna = { id: "", login: "anna", device: "anna-desktop", page };
    await openChat(anna, "Борис");

    await page.evaluate(() => desktopBridge.closeWindow());
    await expect.poll(() => windowStateOf(page)).toBe("minimized");
    await write(boris, "Смотри: https://ovk.invalid/путь");
    const link = page.getByRole("link", { name: "https://ovk.invalid/путь" });
    await expect(link).toBeAttached();
    expect(await shell.startAgain()).toBe(0);
    await expect.poll(() => windowStateOf(page)).toBe("normal");

    await link.click();
    await expect.poll(shell.outside).toEqual([new URL("https://ovk.invalid/путь").href]);
    await openChat(anna, "Дядя Витя");
    await page.getByRole("button", { name: "Смета на крышу.pdf" }).click();
    await expect(page.getByText("Файл сохранён")).toBeVisible();
    const saved = readFileSync(join(shell.folder, "downloads/Смета на крышу.pdf"));
    expect(saved.subarray(0, 5).toString()).toBe("%PDF-");
  });
});
