/*
 * Tests what can be done with messages, in real pages of two people who share the sample chats.
 * One person acts through the message's menu, by mouse, touch or keyboard, and the checks look at
 * that person's room and often at the other's, which proves that the change went through the
 * service. The steps of a test build on each other: a message pinned, edited or deleted early
 * stays so for the later ones.
 */
import type { Locator } from "@playwright/test";
import { composerOf, expect, openChat, type Person, test, write } from "./fixtures";
import { hold } from "./touch";

test.use({ state: "sample" });

const roomOf = ({ page }: Person, name: string): Locator => page.getByRole("region", { name });

/**
 * The name has to match exactly, since entries can share their beginnings, as "Выбрать" and
 * "Выделить текст" nearly do and "Удалить у себя" and "Удалить у всех" show.
 */
async function choose({ page }: Person, message: Locator, entry: string): Promise<void> {
  await message.click({ button: "right" });
  await page.getByRole("menuitem", { name: entry, exact: true }).click();
}

test("what one does with a message reaches the other, and everything can be chosen by its menu", async ({
  open,
  openPhone,
}) => {
  const [anna, boris] = await Promise.all([open("anna"), openPhone("boris")]);
  await openChat(anna, "Борис");
  await openChat(boris, "Анна");
  const [room, otherRoom] = [roomOf(anna, "Борис"), roomOf(boris, "Анна")];
  const saddle = "Кстати, нашёл тебе седло поудобнее. Смотреть будешь?";

  await choose(anna, room.getByText(saddle), "Реакция");
  await anna.page.getByRole("button", { name: "Огонь" }).click();
  await expect(otherRoom.getByRole("button", { name: "🔥" })).toBeVisible();
  await choose(anna, room.getByText(saddle), "Закрепить");
  await expect(anna.page.getByText("Закреплено", { exact: true }).first()).toBeVisible();
  // Once pinned, the text can stand in the room more than once, and a click on a locator with two
  // matches fails; hence last() from here on.
  await room.getByText(saddle).last().click({ button: "right" });
  await expect(anna.page.getByRole("menuitem", { name: "Открепить" })).toBeVisible();
  // The menu was opened just to see that its entry has changed; left open, it would be in the way
  // of the next right click.
  await anna.page.keyboard.press("Escape");

  await choose(anna, room.getByText("Супер", { exact: true }), "Переслать");
  await anna.page.getByRole("dialog").getByRole("button", { name: "Мама" }).click();
  await anna.page.getByRole("dialog").getByRole("button", { name: "Отправить" }).click();
  await expect(anna.page.getByText("Переслано: Мама")).toBeVisible();

  await choose(anna, room.getByText("Супер", { exact: true }), "Редактировать");
  await write(anna, "Супер, еду");
  await expect(otherRoom.getByText("Супер, еду")).toBeVisible();

  await choose(anna, room.getByText(saddle).last(), "Выделить текст");
  const words = anna.page.getByRole("dialog").getByText(saddle);
  // The double click selects the word under that point, near the start of the first line. That is
  // "Кстати", the word which the quote is expected to hold further down.
  await words.dblclick({ position: { x: 40, y: 12 } });
  await anna.page.getByRole("button", { name: "Цитировать" }).click();
  await expect(composerOf(anna)).toBeFocused();
  await write(anna, "Именно так");
  await expect(otherRoom.getByRole("listitem").filter({ hasText: "Именно так" })).toContainText("Кстати");

  await choose(anna, room.getByText(saddle).last(), "Действие…");
  await anna.page.getByRole("dialog").getByRole("button", { name: "Подмигнуть" }).click();
  await expect(otherRoom.getByRole("button", { name: "Вам подмигивает Анна" })).toBeVisible();

  // a finger lifts the message, and finds the reactions beside it
  const menu = boris.page.getByRole("menuitem", { name: "Удалить у всех" });
  await hold(otherRoom.getByText(saddle).last(), menu);
  await boris.page.getByRole("button", { name: "Класс" }).tap();
  await expect(room.getByRole("button", { name: "👍" })).toHaveCount(2);
});

test("a deletion can be taken back, reaches the other when one leaves, and returns when it is refused", async ({
  service,
  open,
  expectedErrors,
}) => {
  // The refusal prepared below shows up in the browser's console, which would otherwise count as
  // an unexpected error.
  expectedErrors.push(/400/);
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await openChat(anna, "Борис");
  await openChat(boris, "Анна");
  const [room, otherRoom] = [roomOf(anna, "Борис"), roomOf(boris, "Анна")];
  const fine = room.getByText("Супер", { exact: true });
  const question = room.getByText("Слушай, а можно я заберу его завтра после шести?");

  // This starts the selection with the message itself already in it, so one more makes two.
  await choose(anna, fine, "Выбрать");
  const row = room.getByRole("listitem").filter({ hasText: "Слушай, а можно" });
  await row.getByRole("button", { name: "Выбрать сообщение" }).click();
  await expect(anna.page.getByText("Выбрано: 2")).toBeVisible();
  await anna.page.getByRole("toolbar").getByRole("button", { name: "Удалить" }).click();
  await anna.page.getByRole("alertdialog").getByRole("button", { name: "Удалить у всех" }).click();
  // at once: it can be taken back for a few seconds only
  await anna.page.getByRole("button", { name: "Отменить" }).click();
  await expect(fine).toBeVisible();
  await expect(question).toBeVisible();

  // Prepared after the deletion that was taken back, so that the refusal meets the next one:
  // "Супер" has to return, while the question's deletion goes through.
  service.fail("POST /messages/*/remove/", 400, { error: "Нельзя" });
  await choose(anna, fine, "Удалить у всех");
  // The message leaves the screen before the service has answered, so it is gone here although the
  // deletion will be refused.
  await expect(fine).toHaveCount(0);
  // the next deletion sends this one, unless its time is over before
  await Promise.all([
    expect(anna.page.getByText("Не удалось удалить")).toBeVisible(),
    choose(anna, question, "Удалить у всех"),
  ]);
  await expect(fine).toBeVisible();
  // Leaving the chat sends the deletion that still waits for its time to run out; without this
  // step the other might keep the question for some seconds more.
  await openChat(anna, "Мама");
  await expect(otherRoom.getByText("Слушай, а можно я заберу его")).toHaveCount(0);
  await expect(otherRoom.getByText("Супер", { exact: true })).toBeVisible();
});

test("whoever goes by keys selects and deletes, and goes on among the messages", async ({ open }) => {
  const anna = await open("anna");
  await openChat(anna, "Борис");
  const { page } = anna;
  const { keyboard } = page;
  const newest = roomOf(anna, "Борис").getByRole("listitem").filter({ hasText: "Кстати, нашёл тебе седло" });
  await newest.focus();
  await keyboard.press("Enter");
  // The menu opened by key has to take the focus to its first entry, or the keys that follow would
  // go nowhere.
  await expect(page.getByRole("menuitem", { name: "Реакция" })).toBeFocused();
  // End jumps to the menu's last entry, which starts the selection with this message; ArrowUp then
  // goes to the message above, and Enter adds it, which makes two.
  await keyboard.press("End");
  await keyboard.press("Enter");
  await keyboard.press("ArrowUp");
  await keyboard.press("Enter");
  await expect(page.getByText("Выбрано: 2")).toBeVisible();
  await keyboard.press("Escape");
  await expect(page.getByText("Выбрано: 2")).toHaveCount(0);
  await keyboard.press("ArrowDown");
  // The focus stayed on the message above after Escape, so one step down leads back to the newest.
  await expect(newest).toBeFocused();
  await keyboard.press("Enter");
  await page.getByRole("menuitem", { name: "Удалить у себя" }).press("Enter");
  await expect(newest).toHaveCount(0);
  // The focused message is removed, and the focus has to move on to another one; if it fell back
  // to the page, the arrow keys would have no place to start from.
  await expect(page.locator("li:focus")).toBeVisible();
});
