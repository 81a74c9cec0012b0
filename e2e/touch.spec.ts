/*
 * Plays finger gestures on phone pages: a row drawn left or right, a long rest on a row, a list
 * pulled down and a stroke over a photo. The helpers send raw touches from measured positions, and
 * the checks look at what the app shows afterwards. Where a chat is deleted, a second person's
 * page tells whether that reached the other side.
 */
import { expect, openChat, rowOf, rowsOf, test } from "./fixtures";
import { fingerOn, hold, middleOf, swipe } from "./touch";

test.use({ state: "sample" });

test("a row drawn to the left offers to delete its chat, which then goes for both", async ({
  open,
  openPhone,
}) => {
  const [anna, boris] = await Promise.all([openPhone("anna"), open("boris")]);
  await openChat(boris, "Анна");
  const press = (name: string) => anna.page.getByRole("button", { name }).click();
  await swipe(rowOf(anna, "Борис"), { x: -60 });
  await press("Удалить чат");
  await expect(anna.page.getByRole("alertdialog")).toContainText("Переписка удалится у вас и у собеседника");
  await press("Удалить навсегда");
  await expect(anna.page.getByText("Чат удален")).toBeVisible();
  await expect(rowOf(anna, "Борис")).toHaveCount(0);
  await expect(boris.page.getByText("Собеседник удалил этот чат")).toBeVisible();
  await expect(boris.page.getByText("Выберите чат")).toBeVisible();
  await expect(rowOf(boris, "Анна")).toHaveCount(0);
});

test("a row drawn to the right pins its chat, and back", async ({ openPhone }) => {
  const boris = await openPhone("boris");
  const pull = async (label: string) => {
    await swipe(rowOf(boris, "Тимур"), { x: 60 });
    await boris.page.getByRole("button", { name: label }).click();
  };
  await pull("Закрепить чат");
  // Counted from zero, so this is the second row: the pinned chat comes to stand below the first
  // one, and after unpinning another chat has that place.
  await expect(rowsOf(boris).nth(1)).toContainText("Тимур");
  await pull("Открепить чат");
  await expect(rowsOf(boris).nth(1)).toContainText("Дача");
});

test("a finger that rests on a row lifts it, with its last messages and its menu", async ({ openPhone }) => {
  const anna = await openPhone("anna");
  const { page } = anna;
  await hold(rowOf(anna, "Мама"), page.getByRole("menu"));
  await page.getByRole("menuitem", { name: "Выключить уведомления" }).click();
  await page.getByRole("menuitem", { name: "На 1 час" }).click();
  await expect(page.getByText(/^Без уведомлений до/)).toBeVisible();

  // Opened a second time because the menu depends on the chat's state: once muted, the chat offers
  // to turn notifications on.
  await hold(rowOf(anna, "Мама"), page.getByRole("menu"));
  await expect(page.getByRole("menuitem", { name: "Включить уведомления" })).toBeVisible();
  await page.getByText("Посадим весной у калитки").click();
  await expect(page.getByRole("region", { name: "Мама" })).toBeVisible();
});

test("a list pulled down turns until it is fresh", async ({ service, openPhone }) => {
  const anna = await openPhone("anna");
  const finger = await fingerOn(anna.page);
  const first = rowsOf(anna).first();
  await expect(first).toBeVisible();
  const { y } = await middleOf(first);
  // Held after the list has appeared, so that it catches the refresh and not the first load. The
  // answer stays away until `release`, which leaves time to measure the row meanwhile.
  service.hold("GET /chats/");
  await finger.down(await middleOf(first));
  await finger.move({ y: 170 });
  await finger.up();
  await service.whenHeld("GET /chats/");
  // The finger went 170 px, but the row rests 70 px below its old place for as long as the request
  // is held.
  await expect.poll(async () => (await middleOf(first)).y - y).toBe(70);
  service.release();
  await expect.poll(async () => (await middleOf(first)).y - y).toBe(0);
});

test("a stroke from the screen's edge paints on the photo and doesn't leave it", async ({ openPhone }) => {
  const boris = await openPhone("boris");
  const { page } = boris;
  await openChat(boris, "Анна");
  // Listened for before the clicks, as an event that has already passed can't be awaited.
  const choosing = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Прикрепить" }).click();
  await page.getByText("Фото", { exact: true }).click();
  await (await choosing).setFiles("service/sample/files/photo-42.webp");
  await page.getByRole("button", { name: "Редактировать фото" }).click();
  const undo = page.getByRole("button", { name: "Отменить штрих" });
  const canvas = page.getByRole("dialog").locator("canvas");
  const finger = await fingerOn(page);
  // Starts 12 px from the left edge, where a stroke to the right could be taken for the way back,
  // and ends at x = 212.
  await finger.down({ x: 12, y: (await middleOf(canvas)).y });
  await finger.move({ x: 200 });
  await finger.up();
  // The undo button proves two things at once: a stroke was painted, and the editor is still open.
  await expect(undo).toBeEnabled();
  await page.getByRole("button", { name: "Отмена" }).click();
  await expect(undo).toHaveCount(0);
});
