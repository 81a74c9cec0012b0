/*
 * Drives the profile pages in a browser, mostly as anna, and checks results both in what the page
 * shows and, where it matters, in what the service has stored. `open` gives a person with a `page`
 * at the asked path; `service.setProfile(name, {})`, a change with nothing in it, serves as a read
 * of the stored profile. Answers can be failed, or held and released by method and path, so that a
 * test decides what the user does before an answer comes. Patterns for the errors a test provokes
 * are pushed to `expectedErrors` before the steps that cause them.
 */
import type { BugReport } from "../service/resources/bug-reports";
import { expect, rowsOf, test } from "./fixtures";

test.use({ state: "sample" });

test("a setting changed without a network holds over a reload and goes out with the next connection", async ({
  service,
  open,
  expectedErrors,
}) => {
  expectedErrors.push(/./); // of what couldn't be reached
  const { page } = await open("anna", "/profile/language");
  const name = "Переводить мои сообщения на язык собеседника";
  const translation = page.getByRole("switch", { name });
  // A function and not a value, so that `expect.poll` below can ask the service again until the
  // change has arrived.
  const known = () => service.setProfile("anna", {}).translate_out_default;
  // The switch has to start off, or the checks for "on" below would pass without the click having
  // done anything.
  await expect(translation).not.toBeChecked();

  // the page itself still comes: only the service is away
  await page.context().route(/\/api\//, (route) => route.abort());
  await translation.click();
  await page.reload();
  await expect(translation).toBeChecked();
  // The service still has the old value, so the switch that is on after the reload can only come
  // from what the browser kept.
  expect(known()).toBe(false);

  await page.context().unroute(/\/api\//);
  // Lifting the route leaves an open socket as it is. Cutting it makes the page connect anew,
  // which is the occasion for sending the change that waits.
  service.cutSockets("anna");
  await expect.poll(known).toBe(true);
  await expect(translation).toBeChecked();
});

test("a new name shows everywhere, and one that is taken stays in its field", async ({
  open,
  expectedErrors,
}) => {
  expectedErrors.push(/status of 400/);
  const { page } = await open("anna", "/profile");
  await page.getByRole("button", { name: "Редактировать профиль" }).click();
  const name = page.getByRole("textbox", { name: "Никнейм" });
  const save = page.getByRole("button", { name: "Сохранить" });
  // Nothing has been changed yet, so there is nothing to save.
  await expect(save).toBeDisabled();
  // Elsewhere boris goes by «Борис», so the small letters also show that a name counts as taken
  // whatever its case.
  await name.fill("борис");
  await save.click();
  await expect(page.getByText("Это имя уже занято")).toBeVisible();
  // The refused name has to stay where it is, so that the user can correct it and needn't type it
  // again.
  await expect(name).toHaveValue("борис");
  // The space at the end must not keep the name from being saved.
  await name.fill("Аня ");
  await save.click();
  await expect(page).toHaveURL(/\/profile$/);
  await expect(page.getByRole("region", { name: "Профиль" }).getByText("Аня", { exact: true })).toBeVisible();
  await expect(page.getByText("@Аня")).toBeVisible();
});

test("a video becomes an avatar that moves, a picture is cut to a cover", async ({ service, open }) => {
  const { page } = await open("anna", "/profile");
  // The wait for the chooser starts before the click and is awaited after it. Awaited first it
  // would never end, and started later it could miss the event.
  const choose = async (button: string, file: string) => {
    const chooser = page.waitForEvent("filechooser");
    await page.getByRole("button", { name: button }).click();
    await (await chooser).setFiles(file);
  };
  await choose("Сменить аватар", "service/sample/stickers/files/party.mp4");
  await expect(page.getByText("Аватар обновлён")).toBeVisible();
  // A still picture would satisfy the message above too; the video element inside the button is
  // what shows that the avatar moves.
  await expect(page.getByRole("button", { name: "Сменить аватар" }).locator("video")).toBeVisible();
  // The stored address has a double ending, as in `party.mp4.jpg`: it reads as a picture by its
  // last part, while the button above holds a video.
  expect(service.setProfile("anna", {}).avatar_url).toMatch(/\.mp4\.jpg$/);

  await choose("Поставить обложку", "src/components/kit/logo.png");
  // Unlike the video, the picture goes through a step of cutting first, and is uploaded once that
  // is confirmed.
  await page.getByRole("button", { name: "Готово" }).click();
  await expect(page.getByText("Обложка обновлена")).toBeVisible();
  await page.getByRole("button", { name: "Убрать обложку" }).click();
  // The button offers to set a cover again, so the removal has reached the page's state and not
  // just the request.
  await expect(page.getByRole("button", { name: "Поставить обложку" })).toBeVisible();
});

test("looking for updates tells a newer version, none, and nobody to ask apart", async ({
  service,
  open,
}) => {
  const { page } = await open("anna", "/profile");
  // The same press is made three times below; what differs is what the service or the network
  // answers.
  const check = () => page.getByRole("button", { name: "Проверить обновления" }).click();
  await check();
  await expect(page.getByText("Установлена последняя версия")).toBeVisible();

  // Kept so that it can be put back below: the setting belongs to the service, not to the page.
  const { newestApp } = service.service.settings;
  service.service.settings.newestApp = { version: "99.1" };
  // Listening starts before the press, as the new window may open while the click is still being
  // carried out.
  const download = page.waitForEvent("popup");
  await check();
  await expect((await download).getByRole("heading", { name: "OVK 99.1" })).toBeVisible();
  await expect(page.getByRole("button", { name: "Скачать" })).toBeVisible();
  service.service.settings.newestApp = newestApp;

  // A failed request must have its own message. Taken for "nothing newer", it would tell the user
  // that the latest version is installed.
  await page.context().route(/version\.json/, (route) => route.abort());
  await check();
  await expect(page.getByText("Не удалось проверить обновления")).toBeVisible();
});

test("the cache goes at a second look, not at a double click", async ({ open }) => {
  const anna = await open("anna", "/profile");
  const { page } = anna;
  // The row changes its label after the first press, so the pattern takes both; with the first
  // label alone the locator would lose the row.
  const row = page.getByRole("button", { name: /^(Очистить кэш|Нажми ещё раз — точно очистить)/ });
  // The second click of the pair comes too soon to count as consent. If it did count, the row
  // would be gone and the next check would fail.
  await row.dblclick();
  await expect(row).toContainText("Нажми ещё раз");
  const isCleared = () => page.url().endsWith("/chat");
  // The block is run again until it passes, since a click may still come too early to count. The
  // address is looked at before each click, so a later round doesn't search for a row that has
  // gone, and the short timeout lets a click that lost its target give way to the next round.
  await expect(async () => {
    // the row goes with the page, perhaps under the pointer
    if (!isCleared()) await row.click({ timeout: 2000 });
    expect(isCleared()).toBe(true);
  }).toPass();
  // The chats have to come back after the clearing, so it has taken the cache and not the sign-in.
  await expect(rowsOf(anna).first()).toBeVisible();
});

test("a lost phone's session is ended from here, and a list that can't be had never reads as empty", async ({
  service,
  open,
  expectedErrors,
}) => {
  // The 401 belongs to the session that is ended, the 500 to the failure ordered for the list
  // further down.
  expectedErrors.push(/status of (401|500)/);
  // The third argument names the session, and the list of devices shows it under that name.
  const phone = await open("anna", "/chat", "anna-lost-phone");
  const { page } = await open("anna", "/profile/devices");
  // The `^` drops containers whose text begins with something else. Of the nested ones left,
  // `last` takes the innermost, as a child follows its parent in document order.
  const lost = page
    .locator("div")
    .filter({ hasText: /^anna-lost-phone/ })
    .last();
  await expect(page.getByText("anna-browser")).toBeVisible();
  await lost.getByRole("button", { name: "Выйти" }).click();
  // The question has a button of the same name as the row, hence the search inside the dialog.
  await page.getByRole("alertdialog").getByRole("button", { name: "Выйти" }).click();
  await expect(page.getByText("Сеанс завершён")).toBeVisible();
  await expect(page.getByText("anna-lost-phone")).toBeHidden();
  // Nobody touches the phone's page: it has to notice the end of its session and go to the sign-in
  // by itself.
  await expect(phone.page).toHaveURL(/\/auth$/);

  service.fail("GET /account/devices/", 500);
  await page.reload();
  await expect(page.getByRole("main").getByText("Не удалось загрузить устройства")).toBeVisible();
  // Checked after the error has appeared, because a text that isn't there yet counts as hidden too
  // and would pass during loading.
  await expect(page.getByText("Других входов нет.")).toBeHidden();
});

test("an account goes with everything in it, after its password", async ({
  service,
  open,
  expectedErrors,
}) => {
  expectedErrors.push(/status of 40[01]/);
  const { page } = await open("anna", "/profile/delete");
  const password = page.getByLabel("Пароль от аккаунта");
  await password.fill("wrong");
  // The wrong password is sent with Enter and the right one with the button, so both ways of
  // sending are covered.
  await password.press("Enter");
  await expect(page.getByText("Неверный пароль")).toBeVisible();
  await expect(password).toHaveValue("wrong");
  await password.fill("anna-demo");
  await page.getByRole("button", { name: "Удалить аккаунт навсегда" }).click();
  await expect(page).toHaveURL(/\/auth$/);
  await expect(page.getByText("Аккаунт удалён")).toBeVisible();
  expect(await page.evaluate(() => localStorage.getItem("cache_user"))).toBeNull();
  // The call throws when there is no such profile, which shows that the account has gone from the
  // service and not just from this browser.
  expect(() => service.setProfile("anna", {})).toThrow();
});

test("an aura is chosen, worn and kept among one's own", async ({ service, open }) => {
  const { page } = await open("boris", "/profile");
  await page.getByRole("button", { name: "Аура" }).click();
  await page.getByRole("button", { name: "Цвет #b44dff" }).click();
  await page.getByRole("textbox", { name: "Значение" }).fill("на даче");
  await page.getByRole("button", { name: "Готово" }).click();
  await expect(page).toHaveURL(/\/profile$/);
  await expect(page.getByRole("button", { name: "Аура на даче" })).toBeVisible();
  // What the profile page shows could come from the browser alone; this makes sure that colour and
  // text were stored.
  expect(service.setProfile("boris", {})).toMatchObject({ aura_color: "#b44dff", aura_text: "на даче" });

  await page.getByRole("button", { name: "Аура на даче" }).click();
  await page.getByRole("button", { name: "Без своей ауры — свечение по умолчанию" }).click();
  await expect(page.getByRole("button", { name: "Аура по умолчанию" })).toBeVisible();
  await page.getByRole("button", { name: "Аура по умолчанию" }).click();
  // The aura was taken off just before, yet it is still offered for choosing. `exact` asks for the
  // bare text, without the «Аура» that stands before it on the profile.
  await expect(page.getByRole("button", { name: "на даче", exact: true })).toBeVisible();
});

test("a report sends what it shows, with the picture just picked", async ({ service, open }) => {
  const { page } = await open("anna", "/profile");
  await page.getByRole("button", { name: "Сообщить о проблеме" }).click();
  const words = page.getByRole("textbox", { name: "Что случилось" });
  await words.fill("Не тот цвет");
  // A full page load, unlike a click on a link, throws away what the page had in memory, so the
  // words found afterwards were stored. Building the address from `page.url()` keeps the origin.
  await page.goto(new URL("/profile", page.url()).href);
  await page.getByRole("button", { name: "Сообщить о проблеме" }).click();
  await expect(words).toHaveValue("Не тот цвет");
  await page.getByRole("button", { name: "Посмотреть, что уйдёт" }).click();
  // Read before the picture is added and the report sent, to be compared with the log that
  // arrives.
  const shown = await page.locator("pre").innerText();
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Выбрать из галереи" }).click();
  await (await chooser).setFiles("src/components/kit/logo.png");
  await page.getByRole("button", { name: "Отправить" }).click();
  await expect(page.getByText("Спасибо, репорт ушёл")).toBeVisible();
  await expect(page).toHaveURL(/\/profile$/);
  // Takes the first report in the store, so it relies on none having been there before.
  const [report] = service.service.store.collection<BugReport>("bug-reports").all();
  expect(report?.screenshot).toBeTruthy();
  // forms end their lines in their own way
  expect(report?.log.replaceAll("\r", "").trim()).toBe(shown.trim());
});

test("who leaves while something is being saved stays where they went, and finds the profile as they left it", async ({
  service,
  open,
}) => {
  const { page } = await open("anna", "/profile");
  const language = page.getByRole("button", { name: "Язык" });
  await language.scrollIntoViewIfNeeded();
  const offset = await page
    .locator("[data-scroll]")
    .last()
    .evaluate(({ scrollTop }) => scrollTop);
  // Guards the test itself: on a page that isn't scrolled, returning to the same place would prove
  // nothing.
  expect(offset).toBeGreaterThan(100);
  // cards further up may still come
  const findPlace = () => language.evaluate((button) => button.getBoundingClientRect().top);
  const before = await findPlace();
  await language.click();
  await page.getByRole("button", { name: "Назад" }).click();
  // The place is measured by where the button stands in the window, not by the scroll offset,
  // which has to differ if something above has grown. One pixel is left for rounding.
  await expect.poll(async () => Math.abs((await findPlace()) - before)).toBeLessThanOrEqual(1);

  await page.getByRole("button", { name: "О себе" }).click();
  await page.getByRole("textbox", { name: "О себе" }).fill("Уехала на дачу");
  // Held so that the user can leave the form and open another page while the saving is still under
  // way.
  service.hold("PATCH /profiles/*/");
  await page.getByRole("button", { name: "Сохранить" }).click();
  await page.getByRole("button", { name: "Отмена" }).click();
  await page.getByRole("button", { name: "Язык" }).click();
  service.release("PATCH /profiles/*/");
  // Awaited before the address is checked: until the answer is in, the address would be right even
  // if the answer later led elsewhere.
  await expect(page.getByText("Сохранено")).toBeVisible();
  await expect(page).toHaveURL(/\/profile\/language$/);
});

test("a saved picture that is deleted slowly leaves the next one open", async ({ service, open }) => {
  const { page } = await open("anna", "/profile");
  await page.getByRole("button", { name: "Сохранёнки" }).click();
  const gallery = page.getByRole("dialog", { name: "Сохранёнки" });
  await gallery.getByRole("listitem").first().getByRole("button").click();
  service.hold("DELETE /saved-images/*/");
  await page.getByRole("button", { name: "Меню" }).click();
  await page.getByRole("button", { name: "Удалить из сохранёнок" }).click();
  // Makes sure the deletion is under way before the next picture is opened; otherwise the order of
  // the two would be left to chance.
  await service.whenHeld("DELETE /saved-images/*/");
  await page.getByRole("button", { name: "Следующая" }).click();
  await expect(page.getByText("2 из 7")).toBeVisible();
  service.release("DELETE /saved-images/*/");
  // The second of seven has become the first of six, so the same picture is still open. Had the
  // gallery kept the number, it would say 2 of 6 and show the one after it.
  await expect(page.getByText("1 из 6")).toBeVisible();
});
