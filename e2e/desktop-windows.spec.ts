/*
 * Runs the desktop shell with Anna signed in and Boris in an ordinary browser, and checks the
 * small windows beside the main one. An event on one side, such as a message, a track started or a
 * tray entry, opens a window, which windowWith finds by an element in it. The test then acts in
 * that window and looks for the effect in the main page or the service.
 */
import type { Page } from "@playwright/test";
import { expect, openChat, write } from "./fixtures";
import { openShell, signInHere, test } from "./shell";

test.use({ state: "sample" });

/** Place of "Отправить отчёт об ошибке…" in the tray's menu. */
const REPORT_ENTRY = "5";

/** The shell's own window that holds such an element. */
async function windowWith(main: Page, selector: string): Promise<Page> {
  let found: Page | undefined;
  const look = async () => {
    // The main page is left out, because it might hold such an element too. If several windows
    // match, the last one is taken.
    for (const page of main.context().pages()) {
      if (page !== main && (await page.locator(selector).count())) found = page;
    }
    return Boolean(found);
  };
  // A window opens some time after its cause, so the search is repeated; once it has passed, found
  // is set.
  await expect.poll(look).toBe(true);
  return found!;
}

test("the shell's small windows open a chat, hold the music and report a client that doesn't answer", async ({
  service,
  open,
}) => {
  const boris = await open("boris");
  await openChat(boris, "Анна");
  const shell = await openShell(service, { toastMs: 60_000 });
  await shell.withPage(async (page) => {
    const anna = await signInHere(page, service, "anna");
    // Anna has to be connected before Boris writes, so that the message comes to her live.
    await expect.poll(() => service.sockets("anna")).toHaveLength(1);

    await write(boris, "Ты где? <b>Жду</b>");
    const toast = await windowWith(page, "#mark");
    // The tags must appear as written. If they were taken for markup, the text would lack them.
    await expect(toast.locator("#card")).toContainText("Ты где? <b>Жду</b>");
    await toast.locator("#card").click();
    await expect(page.getByRole("region", { name: "Борис" })).toBeVisible();

    await openChat(anna, "Соня");
    await page.evaluate(() => desktopBridge.setPlayerWidget(true));
    const play = page.getByRole("region", { name: "Соня" }).getByRole("button", { name: "Играть" }).first();
    await play.dispatchEvent("click"); // far above: the chat scrolls back to its end
    const player = await windowWith(page, "#toggle");
    // The title names what a click would do, so "Пауза" means the music is playing. After the
    // click the player in the main page has to agree.
    await expect(player.locator("#toggle")).toHaveAttribute("title", "Пауза");
    await player.locator("#toggle").click();
    await expect(player.locator("#toggle")).toHaveAttribute("title", "Играть");
    await expect(
      page.getByRole("region", { name: "Плеер" }).getByRole("button", { name: "Играть" }),
    ).toBeVisible();

    // Without this function the page can't answer the shell's request for a report, which is the
    // case where the shell opens its own form.
    await page.evaluate(() => Reflect.deleteProperty(window, "__velkReport"));
    shell.type(REPORT_ENTRY);
    const report = await windowWith(page, "#description");
    await report.locator("#description").fill("Всё замерло");
    await report.locator("#send").click();
    await expect(report.locator("#status")).toHaveText("Отправлено, спасибо!");
    // Read after the status says it was sent, when the report has reached the service.
    expect(service.lastBugReport()?.description).toContain("Всё замерло");
  });
});
