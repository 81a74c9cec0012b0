/*
 * Goes through the menus, sheets and dialogs of chats: delayed messages, places, wallpapers, group
 * settings, a person's card, and opening them offline. Most flows open two people side by side;
 * one acts, and the other's page shows whether the change arrived. Locators for a sheet are made
 * once and looked up anew at every use, so they also serve to check that the sheet has closed.
 * Steps that close something wait for it to be gone before the next one relies on that.
 */
import { composerOf, expect, openChat, test } from "./fixtures";

test.use({ state: "sample" });

test("what waits can be moved and goes out at once when asked", async ({ open }) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await Promise.all([openChat(anna, "Борис"), openChat(boris, "Анна")]);
  const { page } = anna;
  const button = (name: string | RegExp) => page.getByRole("button", { name });
  await composerOf(anna).fill("Верни **насос**");
  // The right click opens the send button's menu, where the message can be delayed; a plain click
  // would be an ordinary press.
  await button("Отправить").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Отложить" }).click();
  await button("Через час").click();

  // The button's name carries the number of waiting messages, so this also checks that exactly one
  // is waiting.
  await button(/^Отложенные: 1 · /).click();
  const list = page.getByRole("dialog", { name: "Отложенные сообщения" });
  await list.getByRole("button", { name: "Перенести" }).click();
  await button("завтра в 09:00").click();
  await expect(list.getByText("завтра в 09:00")).toBeVisible();
  await list.getByRole("button", { name: "Отправить сейчас" }).click();
  await expect(list.getByText("Отложенных сообщений нет")).toBeVisible();
  // The asterisks typed above are formatting. The other side must show "Верни насос" without them.
  await expect(boris.page.getByRole("region", { name: "Анна" }).getByText("Верни насос")).toBeVisible();
  await page.keyboard.press("Escape");
  await expect(list).toHaveCount(0);
  await expect(button(/^Отложенные/)).toHaveCount(0);
});

test("a place is looked at before it goes", async ({ open }) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await Promise.all([openChat(anna, "Борис"), openChat(boris, "Анна")]);
  const { page } = anna;
  const openSheet = async () => {
    await page.getByRole("button", { name: "Прикрепить" }).click();
    await page.getByRole("menuitem", { name: "Геопозиция" }).click();
  };
  const sheet = page.getByRole("dialog", { name: "Геопозиция" });
  await openSheet();
  await expect(sheet.getByText("Разрешите доступ к местоположению для этого сайта")).toBeVisible();
  // Without a position there is nothing to send, so the button must stay disabled until the retry
  // below succeeds.
  await expect(sheet.getByRole("button", { name: "Отправить" })).toBeDisabled();

  // Position and permission are both set before the retry, since that press is what asks again.
  await page.context().setGeolocation({ latitude: 55.7558, longitude: 37.6173, accuracy: 20.4 });
  await page.context().grantPermissions(["geolocation"]);
  await sheet.getByRole("button", { name: "Ещё раз" }).click();
  // Coordinates are shown with five decimals and the accuracy in whole metres: 55.7558 becomes
  // 55.75580, and 20.4 becomes 20.
  await expect(sheet.getByText("55.75580, 37.61730 · точность ±20 м")).toBeVisible();
  await sheet.getByRole("button", { name: "Отправить" }).click();
  await expect(sheet).toHaveCount(0);
  const place = boris.page.getByRole("button", { name: "Открыть геопозицию в картах" }).last();
  // Being in the page is not enough: the new message must also lie within the visible part of his
  // chat.
  await expect(place).toBeInViewport();
});

test("a wallpaper hangs for both, a person's own over it, and can be taken down at once", async ({
  open,
}) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await Promise.all([openChat(anna, "Борис"), openChat(boris, "Анна")]);
  const { page } = anna;
  const choose = async (row: string, file?: string) => {
    await page.getByRole("button", { name: "Меню чата" }).click();
    await page.getByRole("menuitem", { name: "Обои чата" }).click();
    // Waiting for the file chooser starts before the click, or the event could pass unnoticed.
    // Rows called without a file leave this undefined, and the upload is skipped.
    const chooser = file && page.waitForEvent("filechooser");
    await page.getByRole("button", { name: row }).click();
    if (chooser) await (await chooser).setFiles(`service/sample/files/${file}`);
    // The dialog must be gone before the next call, which opens it again from the chat's menu.
    await expect(page.getByRole("dialog", { name: "Обои чата" })).toHaveCount(0);
  };
  const hers = page.locator(".chat-wallpaper img");
  const his = boris.page.locator(".chat-wallpaper img");

  await choose("Поставить для всех", "photo-30.webp");
  await expect(his).toBeVisible();
  await choose("Поставить только для себя", "photo-31.webp");
  // Both pages now show an image, so only the address tells them apart: hers must have become
  // another one than his.
  await expect(hers).not.toHaveAttribute("src", (await his.getAttribute("src"))!);
  await choose("Скрыть обои у себя");
  // Hiding removes the image from her page altogether; it doesn't fall back to the one for both.
  await expect(hers).toHaveCount(0);
  await choose("Убрать обои для всех");
  await expect(his).toHaveCount(0);
});

test("the owner sets a group up, and everybody sees it", async ({ open, openPhone }) => {
  const anna = await open("anna");
  const boris = await openPhone("boris");
  const { page } = anna;
  await openChat(anna, "Дача 🌿");
  await page.getByRole("button", { name: /^Дача/ }).click();
  const settings = page.getByRole("dialog", { name: "Настройки группы" });
  await settings.getByRole("textbox", { name: "Название группы" }).fill("Дача у озера");
  await page.keyboard.press("Escape"); // leaves the field, and saves by it
  await expect(page.getByText("Название сохранено")).toBeVisible();
  // Finding the chat under its new name shows that the rename has reached his phone.
  await openChat(boris, "Дача у озера");

  await page.getByRole("button", { name: /^Дача у озера/ }).click();
  await settings.getByRole("button", { name: /^Звук уведомлений группы/ }).click();
  await page.getByRole("searchbox").fill("дят");
  await page.getByRole("button", { name: "Дятел" }).click();
  await expect(page.getByText("Все участники услышат «Дятел»")).toBeVisible();
  const members = settings.getByRole("region", { name: /Участники/ }).getByRole("listitem");
  // Matches by contained text, so a row is still found when it also says "админ" or holds buttons.
  const member = (name: string) => members.filter({ hasText: name });
  await member("Борис").getByRole("button", { name: "Назначить админом" }).click();
  // The button in the list only opens the rights; the one with the same label in this dialog
  // confirms them.
  await page
    .getByRole("dialog", { name: "Права: Борис" })
    .getByRole("button", { name: "Назначить админом" })
    .click();
  await expect(member("Борис")).toContainText("админ");

  // what he may do now, he can do at once
  await boris.page.getByRole("button", { name: /^Дача у озера/ }).click();
  const hisSettings = boris.page.getByRole("dialog", { name: "Настройки группы" });
  await hisSettings.getByRole("button", { name: "Добавить" }).click();
  await hisSettings.getByRole("searchbox").fill("Катя");
  await hisSettings.getByRole("button", { name: /Катя/ }).click();
  // He adds her on his phone, and the row is looked for in the owner's dialog, so the change must
  // travel between the two.
  await expect(member("Катя")).toBeVisible();
  // An admin isn't offered to remove the owner. Katya's row was awaited first, so his list isn't
  // judged before the addition went through.
  await expect(hisSettings.getByRole("button", { name: "Удалить Анна из группы" })).toHaveCount(0);

  await member("Тимур")
    .getByRole("button", { name: /^Удалить/ })
    .click();
  // Removing asks once more. Either wording of the confirming button is accepted.
  await page
    .getByRole("alertdialog")
    .getByRole("button", { name: /Удалить|Да/ })
    .click();
  await expect(member("Тимур")).toHaveCount(0);
  await expect(hisSettings.getByRole("listitem").filter({ hasText: "Тимур" })).toHaveCount(0);
});

test("a person's card mutes, blocks and reports them", async ({ service, open }) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await Promise.all([openChat(anna, "Борис"), openChat(boris, "Анна")]);
  const { page } = anna;
  const button = (name: string | RegExp) =>
    page.getByRole("button", { name, exact: typeof name === "string" });
  const card = page.getByRole("dialog", { name: "Борис", exact: true });
  await page.getByRole("region", { name: "Борис" }).getByRole("button", { name: /Борис/ }).first().click();
  // Exact, because the label it changes to, "без звука", contains this one.
  await card.getByRole("button", { name: "звук", exact: true }).click();
  await button("На 8 часов").click();
  await expect(card.getByRole("button", { name: "без звука" })).toBeVisible();

  await card.getByRole("button", { name: "жалоба" }).click();
  await button("Спам или мошенничество").click();
  await button("Отправить жалобу").click();
  await expect(page.getByText("Жалоба отправлена")).toBeVisible();
  // Reads the service's store directly. The list must hold exactly one report, though that report
  // may have further fields.
  expect(service.service.store.collection<{ id: string; target_id: string }>("reports").all()).toMatchObject([
    { target_type: "user", target_id: boris.id, reason: "spam" },
  ]);

  await card.getByRole("button", { name: "ещё" }).click();
  await page.getByRole("menuitem", { name: "Заблокировать" }).click();
  await expect(page.getByText(/^Заблокирован/)).toBeVisible();
  // Escape must find no menu open, or it could close the menu and leave the card standing.
  await expect(page.getByRole("menu")).toHaveCount(0);
  await page.keyboard.press("Escape"); // the card alone: the chat stays
  await expect(card).toHaveCount(0);
  await expect(page.getByText("Вы заблокировали Борис — писать ему нельзя.")).toBeVisible();
  await button("Разблокировать").click();
  // The composer comes back in place of the notice, so one can write again without reopening the
  // chat.
  await expect(composerOf(anna)).toBeVisible();
});

test("a chat's menus, sheets and panels open without a network, though nobody has opened them before", async ({
  open,
  expectedErrors,
}) => {
  expectedErrors.push(/WebSocket|ERR_INTERNET_DISCONNECTED|ERR_FAILED/);
  const anna = await open("anna");
  const { page } = anna;
  await openChat(anna, "Борис");
  // the page fetches their code while it has nothing else to do
  await page.waitForFunction(() => localStorage.getItem("velk:fetched"));
  await page.context().setOffline(true);

  const message = page.getByRole("main").getByText("Супер", { exact: true });
  await message.click({ button: "right" });
  // Offline begins before this first opening, so the forwarding dialog has to work with what the
  // page already holds.
  await page.getByRole("menuitem", { name: "Переслать", exact: true }).click();
  await expect(page.getByRole("dialog").getByRole("button", { name: "Мама" })).toBeVisible();
  await page.keyboard.press("Escape");
  await page.getByRole("button", { name: "Стикеры", exact: true }).click();
  await expect(page.getByRole("tab", { name: "Эмодзи" })).toBeVisible();
});
