/*
 * Checks how a session ends, is renewed, and gets by when hosts fail or the page closes. For
 * signing out, memoryOf gathers the browser's storages into one text, in which traces of the
 * account are looked for. The other tests make the service refuse a token or switch off its hosts,
 * and then read from its list of requests what the client did about it. The last one has no
 * screens and changes a profile while its page is going away.
 */
import type { Page } from "@playwright/test";
import { composerOf, expect, openChat, test, write } from "./fixtures";

test.use({ state: "sample" });

/** Everything that the browser keeps for the client, but pictures, as one text. */
function memoryOf(page: Page): Promise<string> {
  return page.evaluate(async () => {
    const done = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    const kept: unknown[] = [{ ...localStorage }, { ...sessionStorage }];
    for (const { name } of await indexedDB.databases()) {
      if (name === "velk-img") continue;
      const database = await done(indexedDB.open(name!));
      for (const store of database.objectStoreNames) {
        const records = database.transaction(store).objectStore(store);
        // Both requests are made before anything is awaited. An IndexedDB transaction ends by
        // itself once nothing is pending, so awaiting the keys first could leave no open
        // transaction for the values.
        kept.push(await Promise.all([done(records.getAllKeys()), done(records.getAll())]));
      }
      // A connection left open would hold up a page that wants to delete this database.
      database.close();
    }
    return JSON.stringify(kept);
  });
}

test("a device ended from another one signs itself out and keeps nothing", async ({
  service,
  open,
  expectedErrors,
}) => {
  expectedErrors.push(/401/); // what was asked at that moment
  const anna = await open("anna");
  const { page, id, device } = anna;
  await openChat(anna, "Борис");
  await composerOf(anna).fill("Ещё не отправлено");
  const traces = ["нашёл тебе седло", "Ещё не отправлено", "Мама", id, "eyJ"];
  // Each trace must be found first; otherwise its absence after the sign-out would prove nothing.
  // The poll gives the client time to write it down.
  for (const trace of traces) await expect.poll(() => memoryOf(page)).toContain(trace);

  // The test does nothing more on the page, which has to notice the end of its session by itself.
  service.endSession("anna", device);
  await expect(page).toHaveURL(/\/auth$/);
  await expect(page.getByText("Сеанс завершён с другого устройства")).toBeVisible();
  const memory = await memoryOf(page);
  for (const trace of traces) expect(memory).not.toContain(trace);
});

test("whoever leaves in one tab has left in the other", async ({ open, expectedErrors }) => {
  expectedErrors.push(/401/);
  const anna = await open("anna");
  const { page } = anna;
  // Tabs of one context share their storages but run separately, so the second has to learn of the
  // sign-out from the first.
  const other = await page.context().newPage();
  await other.goto(page.url());
  await openChat({ ...anna, page: other }, "Борис");

  await page.getByRole("link", { name: "Настройки" }).click();
  await page.getByRole("button", { name: "Выйти" }).click();
  // The button in the dialog has the same name as the one that opened it, so the search is limited
  // to the dialog.
  await page.getByRole("alertdialog").getByRole("button", { name: "Выйти" }).click();
  for (const tab of [page, other]) {
    await expect(tab).toHaveURL(/\/auth$/);
    await expect(tab.getByRole("textbox", { name: "Логин" })).toBeVisible();
    // Leaving by choice must show no notice, in either tab.
    expect(await tab.getByRole("alert").allTextContents()).toEqual([]);
  }
  expect(await memoryOf(other)).not.toContain("нашёл тебе седло");
});

test("a token that ends is renewed behind the user's back", async ({ service, open, expectedErrors }) => {
  expectedErrors.push(/401/);
  const anna = await open("anna");
  await openChat(anna, "Борис");
  service.fail("POST /messages/", 401, { detail: "Токен устарел" });
  await write(anna, "Беру седло");
  await expect
    .poll(() => service.requests("POST /messages/").map(({ status }) => status))
    .toEqual([401, 201]);
  // One renewal is enough for the refused message; together with the statuses 401 and 201 this
  // shows a single repeat.
  expect(service.requests("POST /token/refresh/")).toHaveLength(1);
  // The refused try and the repeated one must end up as one message on screen.
  await expect(anna.page.getByRole("main").getByText("Беру седло")).toHaveCount(1);
});

test("without its first mirror the client works on the next one", async ({
  service,
  open,
  expectedErrors,
}) => {
  expectedErrors.push(/ERR_/);
  // Hosts count from 0. The first is dead before the page opens, so the start itself has to get
  // past it.
  service.host(0, { dead: true });
  const anna = await open("anna");
  await openChat(anna, "Борис");
  // The second fails while the client is running, which leaves the message to the third, host 2.
  service.host(1, { dead: true });
  await write(anna, "Беру седло");
  await expect.poll(() => service.requests("POST /messages/").map(({ host }) => host)).toEqual([2]);
});

test("the last word of a page that closes arrives", async ({ service, openLab }) => {
  const { page } = await openLab("anna");
  await page.evaluate(async () => {
    // The id is fetched in advance, as a closing page has no time to wait for an answer.
    const { id } = await lib.api.getProfile();
    // A request with keepalive may outlive its page; an ordinary one can be dropped when the page
    // goes.
    const sayBye = lib.api.updateProfile.with({ keepalive: true });
    addEventListener("pagehide", () => void sayBye(id, { bio: "bye" }));
  });
  await page.goto("about:blank");
  await expect.poll(() => service.setProfile("anna", {}).bio).toBe("bye");
});
