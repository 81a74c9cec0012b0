/*
 * Checks which sounds play and which microphone tracks are open, by wrapping the browser's own
 * functions inside the page. The wrappers note players and tracks as the app asks for them, and
 * small functions put on the window report those still active. They have to be in place before the
 * app makes its first sound or request, and a new page load would remove them. The tests poll
 * these reports after presses in the settings.
 */
import { testBrowser } from "../scripts/chromium.mjs";
import { expect, type Person, test } from "./fixtures";

test.use({
  state: "sample",
  // a microphone that beeps
  launchOptions: testBrowser(["--use-fake-device-for-media-stream", "--use-fake-ui-for-media-stream"]),
});

/** The addresses of what sounds on the page now; none once it was stopped. */
const watchPlayers = ({ page }: Person) =>
  page.evaluate(() => {
    const players = new Set<HTMLMediaElement>();
    const play = HTMLMediaElement.prototype.play;
    // Notes the element and then calls the original with the same receiver, so playing goes on as
    // usual. A set keeps a player that starts repeatedly from being listed twice.
    HTMLMediaElement.prototype.play = function () {
      players.add(this);
      return play.call(this);
    };
    Object.assign(window, {
      // Paused players drop out at the time of asking. Of an address only the part after the last
      // slash is kept, as in "ringtone-classic.mp3".
      ringing: () =>
        [...players].filter(({ paused }) => !paused).map(({ src }) => src.slice(src.lastIndexOf("/") + 1)),
    });
  });
const ringing = ({ page }: Person) => page.evaluate("ringing()");

test("one hears a ringtone before one has it, and never two", async ({ service, open }) => {
  const anna = await open("anna", "/profile/notifications");
  const { page } = anna;
  await watchPlayers(anna);
  const known = () => service.setProfile("anna", {});

  await page.getByRole("button", { name: /^Звук звонка/ }).click();
  const sheet = page.getByRole("dialog", { name: "Звук звонка" });
  await sheet.getByRole("button", { name: "Стандартный" }).click();
  await sheet.getByRole("button", { name: "Классический" }).click();
  await expect(page.getByText("Звонок: Классический")).toBeVisible();
  // Two ringtones were picked in a row, yet the list must have one entry: the second pick has to
  // silence the first.
  await expect.poll(() => ringing(anna)).toEqual(["ringtone-classic.mp3"]);
  expect(known().ringtone).toBe("classic");

  // the sound ends with the sheet, and no row of the catalogue is the one that rings
  await sheet.getByRole("button", { name: "Выбрать из каталога звуков…" }).click();
  await expect.poll(() => ringing(anna)).toEqual([]);
  const standard = page.getByRole("button", { name: "Стандартный", exact: true });
  await expect(standard).toHaveAttribute("aria-pressed", "false");
  await standard.click();
  await expect.poll(() => known().ringtone).toBe("");

  const incoming = page.getByRole("switch", { name: "Звук входящих сообщений" });
  await incoming.click();
  await expect(page.getByText("Вы вообще не вайбитесь — штраф −99999 к вайбометру")).toBeVisible();
  expect(known().notify_silent).toBe(true);
});

test("the microphone is seen and chosen, and let go with the page", async ({ open }) => {
  const { page } = await open("anna", "/profile");
  await page.evaluate(() => {
    const tracks: MediaStreamTrack[] = [];
    // Bound to its object, because the browser refuses this method when it is called without one.
    const ask = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
    navigator.mediaDevices.getUserMedia = async (request) => {
      const stream = await ask(request);
      tracks.push(...stream.getTracks());
      return stream;
    };
    Object.assign(window, {
      // Gives one entry for each live track, whose value tells whether noise suppression is on.
      open: () =>
        tracks
          .filter(({ readyState }) => readyState === "live")
          .map((track) => track.getSettings().noiseSuppression),
    });
  });
  const captures = () => page.evaluate("open()");
  await page.getByRole("button", { name: /^Микрофон/ }).click();
  await page.getByRole("button", { name: "Проверить" }).click();
  // The bar's width is a style such as "35%", which parses to 35.
  const width = () => page.locator("[data-level]").evaluate((bar) => Number.parseInt(bar.style.width, 10));
  await expect.poll(width).toBeGreaterThan(20);
  expect(await captures()).toEqual([true]);

  // another setting is heard at once
  await page.getByRole("switch", { name: "Шумоподавление" }).click();
  // One entry, not two: the old track must have ended as well, or the list would be true and false
  // together.
  await expect.poll(captures).toEqual([false]);

  const device = page.getByRole("combobox", { name: "Устройство" });
  await device.selectOption({ index: 1 });
  const chosen = await device.inputValue();
  expect(chosen).not.toBe("");
  await page.getByRole("button", { name: "Назад" }).click();
  // Leaving the page must end the capture; a live track would still be listed here.
  await expect.poll(captures).toEqual([]);
  await page.getByRole("button", { name: /^Микрофон/ }).click();
  await expect(device).toHaveValue(chosen);
});
