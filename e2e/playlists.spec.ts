/*
 * Tests playlists from upload to deletion, with the service's answers held back or refused to
 * catch the page in between. The helpers open a playlist by name and find the player and the track
 * titles inside the main part of the page, so that other screens' text doesn't count. Some tests
 * bring in a second device or person, and compare what the page shows with the requests that the
 * service has seen. A hold is always set before the action whose request it should catch.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Locator } from "@playwright/test";
import { hum } from "../service/sample/drawings";
import { expect, type Person, test } from "./fixtures";

test.use({ state: "sample" });

/** A folder as people have them: the disk knows no order, and not everything in it is music. */
function fillFolder(path: string, songs: number): string {
  mkdirSync(path, { recursive: true });
  const tone = hum([440, 660], 1);
  // Files are written from the last number down to 1, so a list in order of writing would begin
  // with the wrong song.
  for (let n = songs; n > 0; n--) writeFileSync(join(path, `${n} — Песня ${n}.wav`), tone);
  writeFileSync(join(path, "cover.txt"), "not music");
  return path;
}

const openPlaylist = async ({ page }: Person, name: string) => {
  await page.getByRole("main").getByRole("button", { name }).first().click();
  await expect(page.getByRole("heading", { name })).toBeVisible();
};
const player = ({ page }: Person) => page.getByRole("main").getByRole("region", { name: "Плеер" });
/**
 * Reads the title from the first button of each row alone, leaving out whatever other buttons the
 * row has.
 */
const titles = ({ page }: Person) => page.getByRole("main").locator("li > button:first-child span.text-row");

test("a folder of music goes up while one listens and sorts, whatever the network does", async ({
  open,
  service,
  expectedErrors,
}, info) => {
  expectedErrors.push(/ERR_INTERNET_DISCONNECTED/, /status of 503/);
  const anna = await open("anna", "/music");
  const { page } = anna;
  await page.getByRole("button", { name: "Новый плейлист" }).click();
  const name = page.getByRole("textbox", { name: "Название плейлиста" });
  const create = page.getByRole("button", { name: "Создать", exact: true });
  // offsetHeight counts padding and border too, which makes the field and the button beside it
  // comparable as they are seen.
  const heightOf = (target: Locator) => target.evaluate((element: HTMLElement) => element.offsetHeight);
  expect(await heightOf(create)).toBe(await heightOf(name));
  await name.fill("Сборник");
  await page.keyboard.press("Enter");
  await expect(page.getByText(/^Пусто\. Загрузите/)).toBeVisible();

  const upload = "POST /playlists/*/tracks/upload/";
  // these arrive, and the next one waits: else a slow test would find nothing on its way
  service.plan(upload, { times: 10 });
  service.hold(upload, "request");
  // The wait is begun but not awaited here: it has to be listening before the click that opens the
  // chooser.
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Папку" }).click();
  await (await chooser).setFiles(fillFolder(info.outputPath("Альбом"), 50));
  // The 51 are the 50 songs and cover.txt, which is the one left out.
  await expect(page.getByText("Музыки — 50 из 51, остальное пропущено")).toBeVisible();

  // it plays what has arrived, and sorts it
  await page.getByRole("button", { name: "Песня 1", exact: false }).first().click();
  await expect(player(anna)).toContainText("Песня 1");
  await page.getByRole("button", { name: "Изменить плейлист" }).click();
  const editor = page.getByRole("dialog", { name: "Редактирование" });
  await editor.getByRole("textbox", { name: "Название плейлиста" }).fill("Полка");
  // Sorting works from the keyboard: the first row goes down by one, which turns 1, 2, 3 into 2,
  // 1, 3 while most of the files are still to come.
  await editor.getByRole("button", { name: "Перетащить" }).first().press("ArrowDown");
  await page.context().setOffline(true);
  await expect(page.getByText(/^Загружаю/)).toBeAttached();
  // The upload that waited is let go only after the network is gone, so it meets the outage
  // halfway.
  service.release(upload);
  // The count is taken after the release and compared 2.5 seconds later: while offline, the queue
  // must wait and not keep trying.
  const sent = service.requests(upload).length;
  await page.waitForTimeout(2500);
  expect(service.requests(upload).length).toBe(sent);
  await page.context().setOffline(false);
  // A refusal by the server comes on top of the lost connection. All 50 songs must still arrive in
  // the end, without a press to try again.
  service.fail(upload, 503);
  await editor.getByRole("button", { name: "Готово" }).click();
  await expect(page.getByText("Плейлист сохранён")).toBeVisible();
  await expect(page.getByRole("heading", { name: "Полка" })).toBeVisible();

  // The longer time is for the whole rest of the queue, with its pauses after the failures.
  await expect(page.getByText("Загружено 50 из 50")).toBeVisible({ timeout: 60_000 });
  await expect(titles(anna)).toHaveCount(50);
  const numbers = (await titles(anna).allTextContents()).map((title) => Number(title.match(/\d+/)?.[0]));
  // The first digits of each title give its number. The expected row is 2, 1 and then 48 numbers
  // from 3 (i = 0) to 50 (i = 47). It shows that the move made during the upload has held, and
  // that the order is by number: by text, 10 would stand before 2.
  expect(numbers).toEqual([2, 1, ...Array.from({ length: 48 }, (_, i) => i + 3)]);
  await page.getByRole("button", { name: "Готово" }).click();
  await expect(page.getByText("Загружено 50 из 50")).toHaveCount(0);
});

test("whoever has a playlist's link hears, likes and copies it, until it is taken back", async ({
  open,
  openPhone,
  service,
  expectedErrors,
}) => {
  // Opening the link after it was taken back answers with 404, which the browser logs as an error.
  expectedErrors.push(/status of 404 .*playlists\/shared/);
  const anna = await open("anna", "/music");
  await openPlaylist(anna, "Моя музыка");
  await anna.page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  await anna.page.getByRole("button", { name: "Поделиться плейлистом" }).click();
  await anna.page.getByRole("button", { name: "Поделиться ссылкой" }).click();
  await expect(anna.page.getByText("Ссылка скопирована")).toBeVisible();
  // The link is read back from the clipboard, so the test uses what a person would really paste.
  const link = new URL(await anna.page.evaluate(() => navigator.clipboard.readText()));

  const boris = await openPhone("boris", link.pathname);
  const { page } = boris;
  await expect(page.getByText("Плейлист Анна")).toBeVisible();
  await page.getByRole("button", { name: "Станция без названия" }).tap();
  await expect(page.getByRole("region", { name: "Плеер" })).toContainText("Станция без названия");
  await expect(page.getByRole("img", { name: "Прослушиваний: 1" })).toBeVisible();
  await page.getByRole("button", { name: "Лайкнуть плейлист" }).tap();
  await expect(page.getByRole("button", { name: "Убрать лайк" })).toContainText("1");
  // the same row pauses: that is no second play
  await page.getByRole("button", { name: "Станция без названия" }).tap();
  // One tap played and the next paused, and between them the service may have counted only one
  // listen.
  expect(service.requests("POST /playlists/*/play/")).toHaveLength(1);
  await page.getByRole("button", { name: "Сохранить себе" }).tap();
  await expect(page.getByText("Плейлист «Анна» у вас")).toBeVisible();
  await page.getByRole("button", { name: "Анна 2 трека" }).tap();
  // A list of texts checks the number of rows and their order along with the titles.
  await expect(titles(boris)).toHaveText(["Станция без названия", "Чай в плацкарте"]);

  await anna.page.getByRole("button", { name: "Поделиться плейлистом" }).click();
  await anna.page.getByRole("button", { name: "Закрыть ссылку" }).click();
  await expect(anna.page.getByText("Ссылка отозвана")).toBeVisible();
  // Boris opens the same address afresh, after the link was closed, for what his first page
  // already shows proves nothing about it.
  const late = await open("boris", link.pathname);
  await expect(late.page.getByText("Ссылка отозвана или неверна.")).toBeVisible();
});

test("a playlist goes on where it stopped, on another device too", async ({ open, openPhone, service }) => {
  const anna = await open("anna", "/music");
  await openPlaylist(anna, "Дорога");
  await anna.page.getByRole("button", { name: "Продолжить: Дворами · 0:17" }).click();
  // The button offered 0:17. A time from 0:19 to 0:29 shows that the song set off from there and
  // is running, and didn't start over.
  await expect(player(anna)).toContainText(/0:(19|2\d) \/ 0:44 · 3 из 5/);
  await player(anna).getByRole("button", { name: "Следующий" }).click();
  // Waits until the next song is at least three seconds in, so that the place to be kept differs
  // clearly from its beginning.
  await expect(player(anna)).toContainText(/0:(0[3-9]|[1-3]\d) \/ 0:48/);
  await player(anna).getByRole("button", { name: "Пауза" }).click();
  await player(anna).getByRole("button", { name: "Закрыть плеер" }).click();
  const place = anna.page.getByRole("button", { name: /^Продолжить: Окна электрички · 0:(0[3-9]|[1-3]\d)$/ });
  await expect(place).toBeVisible();
  // The whole text, with the exact second, becomes the name of the button to look for on the
  // phone. A place even one second off would not be found there.
  const offer = (await place.textContent())!.trim();

  const phone = await openPhone("anna", "/music");
  // the list may be as old as the page: a tap waits for the newest place
  await openPlaylist(phone, "Дорога");
  await phone.page.getByRole("button", { name: offer }).tap();
  await expect(player(phone)).toContainText("Окна электрички");
  expect(service.requests("PUT /playlists/*/progress/").at(-1)?.body).toMatchObject({
    position: expect.any(Number),
  });
});

test("the lists know at once what was stopped, renamed and deleted, however slow the server is", async ({
  open,
  service,
  expectedErrors,
}) => {
  // The stopped station is asked for once more, and its 404 is expected.
  expectedErrors.push(/status of 404 .*radio/);
  const { page } = await open("sonya", "/music");
  const station = page.getByRole("button", { name: /Ваш эфир/ });
  await station.click();
  // With the answer about the radio held back, the station can only leave the list through what
  // the page itself knows.
  service.hold("GET /radio/");
  await page.getByRole("button", { name: "Стоп" }).click();
  await page.getByRole("button", { name: "Остановить" }).click();
  await expect(page.getByRole("heading", { name: "Музыка" })).toBeVisible();
  await expect(station).toHaveCount(0);

  const playlist = (name: string) => page.getByRole("main").getByRole("button", { name });
  await playlist("Прогулка под дождём").click();
  // one for the editor, one for the way back
  for (let n = 0; n < 2; n++) service.hold("GET /playlists/");
  await page.getByRole("button", { name: "Изменить плейлист" }).click();
  await page.getByRole("textbox", { name: "Название плейлиста" }).fill("Полка");
  await page.getByRole("button", { name: "Готово" }).click();
  await expect(page.getByRole("heading", { name: "Полка" })).toBeVisible();
  await page.getByRole("button", { name: "Назад" }).click();
  // The list's answers are still held here, so the new name in it comes from the editor's save and
  // not from a fresh load.
  await playlist("Полка").click();

  // The list is held as well as the deletion, so that its old state can't be corrected by the
  // server before the checks.
  service.hold("GET /playlists/");
  service.hold("DELETE /playlists/*/", "request");
  await page.getByRole("button", { name: "Удалить плейлист" }).click();
  await page.getByRole("button", { name: "Да", exact: true }).click();
  // pressed again meanwhile, it would ask about a playlist that is gone
  await expect(page.getByRole("button", { name: "Удалить плейлист" })).toBeDisabled();
  // Only the deletion is let through. The list stays held while the next two checks run, and the
  // last line frees whatever still waits.
  service.release("DELETE /playlists/*/");
  await expect(page.getByRole("heading", { name: "Музыка" })).toBeVisible();
  await expect(playlist("Полка")).toHaveCount(0);
  service.release();
});
