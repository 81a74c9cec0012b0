/*
 * Checks what the client keeps in the browser: it must outlive a reload without a network, recover
 * once the line is back, and not pass from one account to the next. Each test first waits until
 * the page shows what it should, then breaks or holds requests, and then looks at what the page
 * makes of it.
 */
import { composerOf, expect, openChat, readCache, rowOf, rowsOf, scrollTo, signOut, test } from "./fixtures";

test.use({ state: "sample" });

test("without a network the last list and chats are there to read and to write in", async ({
  service,
  openPhone,
  expectedErrors,
}) => {
  expectedErrors.push(/ERR_|WebSocket/);
  const anna = await openPhone("anna");
  const pane = anna.page.getByRole("region", { name: "Борис" });
  await openChat(anna, "Борис");
  await expect(pane.getByText("Кстати, нашёл тебе седло")).toBeVisible();
  // A message on the screen needn't be stored yet, and after the reload only the cache can bring
  // it back, so this has to be waited for before the hosts die.
  await expect.poll(() => readCache(anna.page, "messages")).toContain("Кстати, нашёл тебе седло");

  for (let host = 0; host < service.origins.length; host++) service.host(host, { dead: true });
  await anna.page.reload();
  await expect(rowsOf(anna)).toContainText(["Долгий ящик", "Дача", "Борис", "Мама"]);
  await openChat(anna, "Борис");
  await expect(pane.getByText("Кстати, нашёл тебе седло")).toBeVisible();
  await composerOf(anna).fill("Буду смотреть");
  await pane.getByRole("button", { name: "Назад", exact: true }).click();
  await expect(rowOf(anna, "Борис")).toContainText("Черновик: Буду смотреть");

  for (let host = 0; host < service.origins.length; host++) service.host(host, { dead: false });
  // Nothing is typed again from here on: the text that is sent can only come from the draft.
  await openChat(anna, "Борис");
  await pane.getByRole("button", { name: "Отправить" }).click();
  await expect(rowOf(anna, "Борис")).toContainText("Вы: Буду смотреть");
});

test("pictures that the line has lost come when it is back", async ({ service, open, expectedErrors }) => {
  expectedErrors.push(/ERR_FAILED/);
  const anna = await open("anna");
  // Counts only the requests with `/sign/` in their address, though everything under `/media/` is
  // aborted. With five origins the poll below waits for 4 * 4 * 5 = 80 of them.
  let lost = 0;
  await anna.page.route(/\/media\//, (route) => {
    if (route.request().url().includes("/sign/")) lost += 1;
    return route.abort();
  });
  await openChat(anna, "Мама");
  const pane = anna.page.getByRole("region", { name: "Мама" });
  await scrollTo(pane.getByText("какие цветы у соседки"));
  // four pictures, each asked for four times at all hosts
  await expect.poll(() => lost).toBeGreaterThanOrEqual(4 * 4 * service.origins.length);

  await anna.page.unroute(/\/media\//);
  // Comes after `unroute`, or pictures asked for on reconnecting would be aborted as well.
  service.cutSockets("anna");
  const picture = pane.getByRole("img", { name: "Ромашки" });
  // `naturalWidth` stays 0 until the image has really loaded, so its mere place on the page isn't
  // enough.
  await expect
    .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBeGreaterThan(0);
});

test("whoever signs in next sees nothing of the account before, in no tab", async ({
  service,
  visit,
  expectedErrors,
}) => {
  expectedErrors.push(/401/);
  const page = await visit("/auth");
  await page.evaluate(() => localStorage.setItem("velk:onboarded", "1"));
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  const enter = async (login: string) => {
    await page.locator("#auth-login").fill(login);
    await press("Далее");
    await page.locator("#auth-password").fill(`${login}-demo`);
    await press("Войти в OVK");
  };
  await enter("anna");
  await expect(page.getByText("Мама")).toBeVisible();
  // A page of the same context shares its storage and cookies, as a second tab of one browser
  // does.
  const other = await page.context().newPage();
  await other.goto(page.url());
  await expect(other.getByText("Мама")).toBeVisible();

  await signOut(page);
  await expect(other).toHaveURL(/\/auth$/);
  // Planned before the sign-in, so that no request slips past. While the answers are held, the
  // page must show that it is loading.
  service.plan("GET /chats/", { hold: "answer", times: 2 }); // either tab may ask first
  await enter("boris");
  await service.whenHeld("GET /chats/");
  await expect(page.getByRole("status", { name: "Загрузка…" })).toBeVisible();
  service.release();
  await expect(page.getByText("Проект «Маяк»")).toBeVisible();
  await expect(other.getByText("Проект «Маяк»")).toBeVisible();
  // Checked last: a count of 0 would pass at once in a tab that shows no list yet.
  for (const tab of [page, other]) await expect(tab.getByText("Мама")).toHaveCount(0);
});
