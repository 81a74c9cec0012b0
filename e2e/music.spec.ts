/*
 * Drives one person's music from chat to playlist to player and checks what the page shows at each
 * step. The first test adds the same album by three routes, and its counts build on one another,
 * so the steps can't be reordered. The second follows a single player on a phone through several
 * screens, and also looks at the requests the service received and at the browser's media session.
 */
import { expect, openChat, scrollTo, test, write } from "./fixtures";

test.use({ state: "sample" });

test("a chat's music goes into playlists, from its menu, its album and the player", async ({ open }) => {
  const anna = await open("anna");
  const { page } = anna;
  await openChat(anna, "Соня");
  const room = page.getByRole("region", { name: "Соня" });
  const dialog = page.getByRole("dialog", { name: "В плейлист" });

  const song = room.getByText("Соня — Тёплый дождь");
  await scrollTo(song);
  await song.click({ button: "right" });
  await page.getByRole("menuitem", { name: "В плейлист" }).click();
  // The dialog lists the album's three songs, and leaving one out makes the 2 that the message
  // below reports.
  await dialog.getByRole("checkbox", { name: "Борис и звонок — Под горку" }).uncheck();
  await dialog.getByRole("textbox", { name: "Новый плейлист" }).fill("Вечер");
  await page.keyboard.press("Enter");
  await expect(page.getByText("В «Вечер» добавлено: 2")).toBeVisible();

  await room.getByRole("button", { name: "Все в плейлист · 3" }).click();
  await dialog.getByRole("button", { name: "Вечер" }).click();
  // All three come this time and two are in «Вечер» already, so 3 splits into 1 added and 2 known.
  await expect(page.getByText("В «Вечер» добавлено: 1, уже были: 2")).toBeVisible();
  await expect(dialog).toHaveCount(0);

  await room.getByRole("button", { name: "Играть" }).first().click();
  await page.getByRole("region", { name: "Плеер" }).getByRole("button", { name: "В плейлист" }).click();
  await dialog.getByRole("button", { name: "Моя музыка" }).click();
  await expect(page.getByText("Добавлено в «Моя музыка»")).toBeVisible();
});

test("a playlist plays on from screen to screen, and its listener's place is kept", async ({
  service,
  openPhone,
}) => {
  const anna = await openPhone("anna");
  const { page } = anna;
  await openChat(anna, "Катя Лисицына");
  const room = page.getByRole("region", { name: "Катя Лисицына" });
  const link = await room.locator('a[href*="/pl/"]').first().getAttribute("href");
  // Only the path of the shared link is kept and set on the page's own origin, so the new message
  // points to the server under test, whatever host the sample data names.
  await write(anna, new URL(new URL(link ?? "").pathname, page.url()).href);
  await room.getByRole("button", { name: "Слушать" }).tap();

  const player = page.getByRole("region", { name: "Плеер" });
  await expect(player).toContainText("Тёплый дождь");
  await expect.poll(() => service.requests("PUT /playlists/*/progress/").length).toBe(1);
  expect(await page.evaluate(() => navigator.mediaSession.metadata?.title)).toBe("Тёплый дождь");

  await page.goBack();
  await player.getByRole("button", { name: "Следующий" }).tap();
  await expect(player).toContainText("Колыбельная для трамвая");

  await page.getByRole("link", { name: "Стена" }).tap();
  const header = page.getByRole("region", { name: "Стена" }).locator("header").first();
  const isBelowHeader = async () => {
    // A box is null while its element isn't visible; the result is then not true and the poll asks
    // again. The tolerance of under one pixel allows for fractional layout: a header ending at 56
    // and a bar at 56.4 still touch.
    const [above, bar] = await Promise.all([header.boundingBox(), player.boundingBox()]);
    return above && bar && Math.abs(above.y + above.height - bar.y) < 1;
  };
  await expect.poll(isBelowHeader).toBe(true);
  await player.getByRole("button", { name: "Закрыть плеер" }).tap();
  await expect(player).toHaveCount(0);
});
