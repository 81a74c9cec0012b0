/*
 * Runs one flow through the desktop shell: a file saved to disk, a close that minimizes, a message
 * that comes meanwhile, a second start that brings the window back, and a link handed to the
 * outside. The same `page` serves throughout, so the order matters: the steps rely on the window
 * state that earlier ones left.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "@playwright/test";
import { expect, openChat, type RunningService, rowOf } from "./fixtures";
import { openShell, signInHere, test } from "./shell";

test.use({ state: "sample" });

/**
 * Asks the browser over a CDP session and detaches it again at once, since the polls below call
 * this repeatedly.
 */
async function windowStateOf(page: Page): Promise<string | undefined> {
  const session = await page.context().newCDPSession(page);
  const { bounds } = await session.send("Browser.getWindowForTarget");
  await session.detach();
  return bounds.windowState;
}

async function writeAs(service: RunningService, login: string, chat: string, content: string) {
  const { access } = service.signIn(login);
  const answer = await fetch(`${service.origins[3]}/api/messages/`, {
    method: "POST",
    headers: { Authorization: `Bearer ${access}`, "Content-Type": "application/json" },
    body: JSON.stringify({ chat, content }),
  });
  expect(answer.status).toBe(201);
}

test("OVK lives on in its own window when that is closed, saves files and opens links outside", async ({
  service,
}) => {
  const shell = await openShell(service);
  await shell.withPage(async (page) => {
    const anna = await signInHere(page, service, "anna");
    await openChat(anna, "Дядя Витя");
    await page.getByRole("button", { name: "Смета на крышу.pdf" }).click();
    await expect(page.getByText("Файл сохранён")).toBeVisible();
    const saved = readFileSync(join(shell.folder, "downloads/Смета на крышу.pdf"));
    expect(saved.subarray(0, 5).toString()).toBe("%PDF-");

    await page.evaluate(() => desktopBridge.closeWindow());
    await expect.poll(() => windowStateOf(page)).toBe("minimized");
    const row = await rowOf(anna, "Дядя Витя").getByRole("button").getAttribute("id");
    await writeAs(service, "vitya", row?.replace("chat-row-", "") ?? "", "Смотри: https://ovk.invalid/путь");
    const link = page.getByRole("link", { name: "https://ovk.invalid/путь" });
    // The window is still minimized here, so the link need only be in the document, not in view.
    await expect(link).toBeAttached();

    // The second start ends with code 0, and the window that is already there comes back.
    expect(await shell.startAgain()).toBe(0);
    await expect.poll(() => windowStateOf(page)).toBe("normal");
    await link.click();
    // `href` percent-encodes the path: `/путь` becomes `/%D0%BF%D1%83%D1%82%D1%8C`.
    await expect.poll(shell.outside).toEqual([new URL("https://ovk.invalid/путь").href]);
  });
});
