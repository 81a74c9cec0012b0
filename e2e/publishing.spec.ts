/*
 * Publishes in channels and on the Wall and checks what others see of it, with uploads that fail
 * or hang, without a network, under a ban and with changing rights. Most tests run two people side
 * by side on one service: one acts, and the other's page has to follow without a reload.
 * `openChannel` comes before `card`, `attach` and the composer, since these work on whatever the
 * page is showing. Failing, holding, awaiting and releasing an upload go by the same key,
 * `UPLOAD`.
 */
import type { Page } from "@playwright/test";
import { testBrowser } from "../scripts/chromium.mjs";
import type { Post } from "../src/server/api/records";
import { expect, type Person, readCache, test } from "./fixtures";

// Chromium's flags supply a made-up camera and microphone and answer the permission question,
// without which the recording below couldn't start unattended.
test.use({
  state: "feeds",
  launchOptions: testBrowser(["--use-fake-device-for-media-stream", "--use-fake-ui-for-media-stream"]),
});

const UPLOAD = "POST /upload/";
const PICTURES = ["cat.png", "joy.gif"].map((name) => `service/sample/files/${name}`);

/**
 * `exact` matters here: «Опубликовать» is also the beginning of «Опубликовать видео», and two
 * matches would make a click fail.
 */
const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });
/**
 * Articles that are in the document but not shown are left out. The text may stand anywhere in the
 * card, so a state such as «отправка» finds cards as well as their words do.
 */
const card = (page: Page, text: string) => page.locator("article:visible", { hasText: text });
const openChannel = async ({ page }: Person, name: string) => {
  // After the name a digit or «вчера» has to follow, as in «Канал Двор 12:30», so a channel whose
  // name merely begins alike isn't taken. The name goes into the pattern as it is and must hold no
  // characters special to it.
  await page.getByRole("button", { name: new RegExp(`^Канал ${name} (?:\\d|вчера)`) }).click();
  await expect(page.getByRole("region", { name, exact: true })).toBeVisible();
};
/**
 * The chooser opens from the menu item and not from the first button, so the wait is set up
 * between the two clicks.
 */
const attach = async (page: Page, kind: string, files: string[]) => {
  await button(page, "Прикрепить").click();
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("menuitem", { name: kind }).click();
  await (await chooser).setFiles(files);
};

test.describe("with a lost file", () => {
  test.use({ expectedErrors: [/status of 400/] });

  test("an album goes out with its text, and what failed comes back", async ({ service, open }) => {
    const [boris, anna] = await Promise.all([open("boris"), open("anna")]);
    await Promise.all([openChannel(boris, "Двор"), openChannel(anna, "Двор")]);
    await attach(boris.page, "Фото", PICTURES);
    // The picked `cat.png` is listed as `cat.jpg`, so pictures are converted before the upload,
    // while the GIF keeps its name.
    for (const name of ["cat.jpg", "joy.gif"])
      await expect(button(boris.page, `Убрать ${name}`)).toBeVisible();
    await boris.page.getByPlaceholder("Подпись…").fill("Наши коты");
    // One failure is ordered and two files go up: `cat.jpg` meets it and `joy.gif` gets through.
    service.fail(UPLOAD, 400, { error: "Нет" });
    await button(boris.page, "Опубликовать").click();
    await expect(boris.page.getByText("Не удалось опубликовать «cat.jpg»")).toBeVisible();
    // The text has gone out with the picture that was left; one lost file doesn't hold back the
    // whole post.
    await expect(card(anna.page, "Наши коты").locator("img").first()).toBeVisible();

    // Just the failed file is back in the composer. Had the GIF come back too, the next post would
    // publish it a second time.
    await expect(button(boris.page, "Убрать cat.jpg")).toBeVisible();
    await expect(button(boris.page, "Убрать joy.gif")).toBeHidden();
    await boris.page.getByPlaceholder("Подпись…").fill("И ещё один");
    await button(boris.page, "Опубликовать").click();
    await expect(card(anna.page, "И ещё один").locator("img").first()).toBeVisible();
    // One card for its author as well: the copy shown while sending has to give way to the
    // published post, not stand beside it.
    await expect(card(boris.page, "И ещё один")).toHaveCount(1);
  });

  test("a film stays until it is published, also when one looks elsewhere meanwhile", async ({
    service,
    open,
  }) => {
    const [boris, anna] = await Promise.all([open("boris"), open("anna")]);
    await Promise.all([openChannel(boris, "Двор"), openChannel(anna, "Двор")]);
    const films = anna.page.getByRole("region", { name: "Двор" }).locator("article video");
    // The channel may hold videos already, so the test counts from here.
    const before = await films.count();
    service.fail(UPLOAD, 400);
    await button(boris.page, "Записать треугольник").click();
    // From 00:01 to 00:09: at least a second has been recorded, where 00:00 would say no more than
    // that the timer is shown.
    await expect(boris.page.getByRole("timer")).toHaveText(/00:0[1-9]/);
    await button(boris.page, "Опубликовать видео").click();
    const failed = card(boris.page, "Не опубликовано");
    // Set before the retry is pressed, so that the second upload hangs and leaves time to look at
    // another channel.
    service.hold(UPLOAD);
    await failed.getByRole("button", { name: "Повторить" }).click();
    await service.whenHeld(UPLOAD);

    // Leaving and returning draws the channel anew, so the unsent film has to be kept somewhere
    // that outlives the view.
    await openChannel(boris, "Тихий двор");
    await openChannel(boris, "Двор");
    await expect(card(boris.page, "отправка")).toHaveCount(1);
    service.release(UPLOAD);
    await expect(card(boris.page, "отправка")).toHaveCount(0);
    // Exactly one more: the film was neither lost with the change of channel nor published by both
    // attempts.
    await expect(films).toHaveCount(before + 1);
  });
});

test.describe("without a network", () => {
  test.use({ expectedErrors: [/Failed to load resource|WebSocket/] });

  test("what one writes stands through a reload, and goes out once", async ({ service, open }) => {
    const [boris, anna] = await Promise.all([open("boris"), open("anna")]);
    await Promise.all([openChannel(boris, "Двор"), openChannel(anna, "Двор")]);
    const { page } = boris;
    const field = page.getByPlaceholder("Написать в канал…");
    // whether one may write here is known from the network, and after the reload from the disk
    await expect(field).toBeVisible();
    await expect.poll(() => readCache(page, "posts")).toContain("my_role");
    // Turns off the service's hosts 0 to 4 together; with one left alive the page could go on
    // through it. This cuts Anna off too.
    const setNetwork = (isThere: boolean) => {
      for (let host = 0; host < 5; host++) service.host(host, { dead: !isThere });
    };
    setNetwork(false);
    for (const text of ["Первое без сети", "Второе без сети"]) {
      await field.fill(text);
      await button(page, "Опубликовать").click();
    }
    // Left unsent on purpose. The edit of the other post comes next and must not overwrite it, and
    // it has to be there after the reload.
    await field.fill("Полслова");
    // The post being changed hasn't reached the service yet, so the change has to go into what
    // waits on this device.
    await card(page, "Второе без сети").getByRole("button", { name: "Изменить пост" }).click();
    await page.getByRole("textbox", { name: "Изменить пост" }).fill("Второе, исправлено");
    await button(page, "Сохранить").click();
    await expect(card(page, "отправка")).toHaveCount(2);
    await page.reload();
    await openChannel(boris, "Двор");
    await expect(field).toHaveValue("Полслова");
    await expect(card(page, "Второе, исправлено")).toContainText("отправка");
    setNetwork(true);
    await expect(card(page, "отправка")).toHaveCount(0);
    // Each post is there once for both people, and the wording from before the edit is nowhere, so
    // the waiting post went out as corrected.
    for (const person of [boris, anna]) {
      await expect(card(person.page, "Первое без сети")).toHaveCount(1);
      await expect(card(person.page, "Второе, исправлено")).toHaveCount(1);
      await expect(card(person.page, "Второе без сети")).toHaveCount(0);
    }
  });
});

test("people ask and write on the Wall until somebody bans them", async ({ service, open, openPhone }) => {
  const [boris, anna] = await Promise.all([open("boris", "/wall"), openPhone("anna", "/wall")]);
  const { page } = anna;
  const sheet = page.getByRole("dialog");
  await button(page, "Новый пост").click();
  await button(page, "Прикрепить").click();
  await page.getByRole("menuitem", { name: "Опрос" }).click();
  await sheet.getByLabel("Вопрос").fill("Где кот?");
  await sheet.getByLabel("Вариант 1").fill("Дома");
  // Differs from «Дома» by case and a space at the end, which isn't enough: the two count as one
  // answer and the poll is refused.
  await sheet.getByLabel("Вариант 2").fill("дома ");
  await button(page, "Опубликовать").click();
  await expect(page.getByText("Нужно хотя бы два разных варианта ответа")).toBeVisible();
  await sheet.getByLabel("Вариант 2").fill("На крыше");
  // Boris wouldn't see it otherwise
  await button(page, "Настройки поста").click();
  await sheet.getByLabel(/Контент 4\+/).check();
  await button(page, "Опубликовать").click();
  await expect(sheet).toBeHidden();
  await expect(card(page, "Где кот?")).toContainText("На крыше");
  await card(boris.page, "Где кот?").getByRole("button", { name: "Дома" }).click();

  await button(page, "Новый пост").click();
  // Written before the ban, so that the ban arrives while the form is open and has to show there.
  await sheet.getByLabel("Что нового?").fill("Ещё одно");
  const { id } = anna;
  // The function runs in Boris's page and uses his token. It can't see the variables of the test,
  // so Anna's id is handed over as an argument.
  await boris.page.evaluate(async (profile_id) => {
    const headers = {
      Authorization: `Bearer ${localStorage.getItem("access_token")}`,
      "Content-Type": "application/json",
    };
    // Without a number of hours the ban has no end, which the form then words as «навсегда»; the
    // reason is shown as given.
    const body = JSON.stringify({ profile_id, hours: null, reason: "Шум" });
    const { apiOrigins } = JSON.parse(document.getElementById("velk-config")!.textContent!);
    await fetch(`${apiOrigins[0]}/api/wall/admin/bans/`, { method: "POST", headers, body });
  }, id);
  await expect(sheet).toContainText("Вам запретили писать на Стену навсегда");
  await expect(sheet).toContainText("Причина: Шум");
  // The one request is the poll: neither its refused first version nor the half-written second
  // post has reached the service.
  expect(service.requests("POST /messages/")).toHaveLength(1);
});

test("a link leads whoever signs in to its post", async ({ service, visit, open }) => {
  const { store } = service.service;
  // The ids are looked up by what people see, as the link needs the id of the post and the posts
  // are kept in a collection for each chat.
  const yard = store.collection<{ id: string; name?: string }>("chats").find(({ name }) => name === "Двор")!;
  const post = store.collection<Post>(`messages/${yard.id}`).find(({ content }) => content === "Три снимка")!;
  const page = await visit(`/c/yard?post=${post.id}`);
  await page.evaluate(() => localStorage.setItem("velk:onboarded", "1"));
  await page.locator("#auth-login").fill("anna");
  await button(page, "Далее").click();
  await page.locator("#auth-password").fill("anna-demo");
  await button(page, "Войти в OVK").click();
  await button(page, "Открыть канал").click();
  // In the viewport and not merely visible: the link has to scroll to its post, which may lie far
  // from where the channel opens.
  await expect(card(page, "Три снимка")).toBeInViewport();

  service.setProfile("timur", { email_prompt_off: true });
  const timur = await open("timur", "/c/yard");
  await button(timur.page, "Посмотреть").click();
  await expect(button(timur.page, "Подписаться")).toBeVisible();
  // The number of subscribers is part of the name, so finding the header again at the end also
  // shows that it still says three.
  const header = timur.page.getByRole("button", { name: /^Двор 3 подписчика/ });
  await header.click();
  await button(timur.page, "Отписаться").click();
  await expect(timur.page.getByRole("dialog")).toBeHidden();
  await expect(header).toBeVisible();
  // The log covers the whole test, so opening the channel by its link has subscribed nobody.
  expect(service.requests("POST /channels/*/subscribe/")).toEqual([]);
});

test("an owner names an admin, who publishes and leaves, and deletes the channel", async ({
  open,
  service,
  expectedErrors,
}) => {
  const [boris, anna] = await Promise.all([open("boris"), open("anna")]);
  await Promise.all([openChannel(boris, "Двор"), openChannel(anna, "Двор")]);
  await boris.page.getByRole("region", { name: "Двор" }).getByRole("button", { name: "Настройки" }).click();
  const settings = boris.page.getByRole("dialog");
  await settings.getByPlaceholder(/Добавить админа/).fill("Анна");
  // Held so that the next name can be typed while the first is still being added.
  service.hold("POST /channels/*/admins/");
  await settings.getByRole("button", { name: "Анна", exact: true }).click();
  await service.whenHeld("POST /channels/*/admins/");
  await settings.getByPlaceholder(/Добавить админа/).fill("Мар");
  service.release();
  await expect(settings.getByRole("listitem").filter({ hasText: "Анна" })).toContainText("admin");
  // The late answer must not empty the field: it now holds the next search, not the name that was
  // just added.
  await expect(settings.getByPlaceholder(/Добавить админа/)).toHaveValue("Мар");
  await settings.getByLabel("Название").fill("Большой двор");
  await button(boris.page, "Сохранить").click();
  await expect(boris.page.getByText("Сохранено")).toBeVisible();
  const chooser = boris.page.waitForEvent("filechooser");
  await button(boris.page, "Сменить аватар канала").click();
  await (await chooser).setFiles(PICTURES.slice(0, 1));
  await expect(boris.page.getByText("Аватар обновлён")).toBeVisible();
  await button(boris.page, "Закрыть").click();
  const picture = boris.page.getByRole("region", { name: "Большой двор" }).locator("header img");
  await expect(picture).toHaveJSProperty("complete", true);
  // `complete` is also true of a picture that failed to load; a width other than zero tells a real
  // one from it.
  await expect(picture).not.toHaveJSProperty("naturalWidth", 0);

  await expect(anna.page.getByRole("region", { name: "Большой двор" })).toBeVisible();
  // This field was not open to Anna as a subscriber: her page has learnt of the new role while the
  // channel was open.
  await anna.page.getByPlaceholder("Написать в канал…").fill("Я теперь админ");
  await button(anna.page, "Опубликовать").click();
  await card(boris.page, "Я теперь админ").getByRole("button", { name: "Изменить пост" }).click();
  await boris.page.getByRole("textbox", { name: "Изменить пост" }).fill("Анна теперь админ");
  await button(boris.page, "Сохранить").click();
  await expect(card(anna.page, "Анна теперь админ")).toContainText("изменено");

  // The name stands at the start without «Канал» before it, so this is the header of the open
  // channel and not its row in the list.
  await anna.page.getByRole("button", { name: /^Большой двор (?:\d|вчера)/ }).click();
  await anna.page.getByRole("switch", { name: "Уведомления" }).click();
  await expect(anna.page.getByText("Уведомления выключены")).toBeVisible();
  await button(anna.page, "Отписаться").click();
  await expect(button(anna.page, "Подписаться")).toBeVisible();

  await boris.page.getByRole("button", { name: /^Большой двор (?:\d|вчера)/ }).click();
  expectedErrors.push(/404 .*\/channels\//); // Anna still looks at it
  // Keeps the deletion under way until the state of the button has been checked.
  service.hold("DELETE /channels/*/", "request");
  await button(boris.page, "Удалить канал").click();
  // The first press asks and this one confirms. The exact name keeps it from matching «Удалить
  // канал» behind the question.
  await button(boris.page, "Удалить").click();
  // pressed again meanwhile, it would ask about a channel that is gone
  await expect(button(boris.page, "Удалить канал")).toBeDisabled();
  service.release();
  await expect(boris.page.getByText("Большой двор")).toHaveCount(0);
});
