/*
 * Records voice and video with the browser's made-up devices and checks both ends: the timer on
 * the recording side, the messages or requests on the other. What becomes of a recording depends
 * on where the pointer is when it is let go, so the button is pressed, moved and released in
 * separate steps. Between the press and the next move the timer is awaited, as a press without
 * recorded time would be a mere tap. Comparing the number of voices with `before` tells a sent
 * recording from a discarded one.
 */
import { testBrowser } from "../scripts/chromium.mjs";
import { composerOf, expect, openChat, type Person, rowOf, test } from "./fixtures";

test.use({
  state: "sample",
  // a camera that shows a clock, a microphone that beeps
  launchOptions: testBrowser(["--use-fake-device-for-media-stream", "--use-fake-ui-for-media-stream"]),
});

const buttonOf = ({ page }: Person, name: string) => page.getByRole("button", { name, exact: true });
const voicesIn = ({ page }: Person) => page.getByRole("button", { name: "Играть", exact: true });

test("one holds to record, slides to lock or throw away, and the other hears it", async ({ open }) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await openChat(anna, "Борис");
  await openChat(boris, "Анна");
  const mic = buttonOf(anna, "Записать голосовое");
  const { mouse } = anna.page;
  const timer = anna.page.getByRole("timer");
  // `count` doesn't wait, so the chat has to be open first, or `before` could be taken from an
  // empty page.
  await expect(composerOf(boris)).toBeVisible();
  const before = await voicesIn(boris).count();

  await mic.hover();
  await mouse.down();
  await expect(timer).toHaveText(/00:0[1-9]/);
  await expect(boris.page.locator("header").getByText(/записывает|голос/i)).toBeVisible();
  // words that come meanwhile don't take the button from under the finger
  await composerOf(anna).fill("Слушай");
  await mouse.up();
  await expect(voicesIn(boris)).toHaveCount(before + 1);
  // The words typed during the recording are still there, so the button is now the one for
  // sending. Clearing them brings the microphone back for the next part.
  await expect(buttonOf(anna, "Отправить")).toBeVisible();
  await composerOf(anna).fill("");

  // to the left: thrown away
  const { x, y } = (await mic.boundingBox())!;
  await mic.hover();
  await mouse.down();
  await expect(timer).toHaveText(/00:0[1-9]/);
  // `x` is the left edge of the button, so the pointer ends 80 pixels outside it, at about the
  // same height.
  await mouse.move(x - 80, y + 10);
  await expect(anna.page.getByText("Отпустите — запись отменится")).toBeVisible();
  await mouse.up();
  await expect(timer).toHaveCount(0);

  // upwards: it goes on without the finger, and ends with the chat
  await mic.hover();
  await mouse.down();
  await expect(timer).toHaveText(/00:0[1-9]/);
  // Now 80 pixels above the upper edge. Past that the recording is locked, and the release that
  // follows neither ends nor sends it.
  await mouse.move(x + 10, y - 80);
  await mouse.up();
  await expect(buttonOf(anna, "Отменить запись")).toBeVisible();
  await openChat(anna, "Мама");
  await expect(timer).toHaveCount(0);
  await openChat(anna, "Борис");
  await expect(timer).toHaveCount(0);
  // Of three recordings just the first has arrived: the second was thrown away, and the third
  // ended with the chat.
  await expect(voicesIn(boris)).toHaveCount(before + 1);
});

test("a tap shows what else can be recorded: a round video, without a finger on it", async ({
  openPhone,
  service,
}) => {
  const anna = await openPhone("anna");
  await rowOf(anna, "Борис").getByRole("button").tap();
  await buttonOf(anna, "Записать голосовое").tap();
  await buttonOf(anna, "Записать голосовое").tap();
  await expect(anna.page.getByText("Удерживайте кнопку")).toBeVisible();
  await expect(composerOf(anna)).toBeHidden();

  // Empties the log, so that the counts below begin with this recording.
  service.forgetRequests();
  const film = buttonOf(anna, "Записать треугольник");
  await film.focus();
  await anna.page.keyboard.press("Enter");
  // Two seconds at the least, because the length that is sent is checked against 2 below. The
  // second Enter, on the same focused button, ends the recording and sends it.
  await expect(anna.page.getByRole("timer")).toHaveText(/00:0[2-9]/);
  await anna.page.keyboard.press("Enter");
  await expect(composerOf(anna)).toBeVisible();
  await expect.poll(() => service.requests("POST /messages/").length).toBe(1);
  const sent = service.requests("POST /messages/")[0]!.body as Record<string, unknown>;
  expect(sent.video_mirror).toBe("1");
  expect(sent.video_duration).toBeGreaterThanOrEqual(2);
});

test("a held button makes the other one's phone roar, until one lets go or leaves", async ({
  open,
  openPhone,
}) => {
  const [anna, boris] = await Promise.all([open("anna"), openPhone("boris")]);
  const roar = boris.page.getByText("Анна ревёт");
  await openChat(anna, "Борис");
  await buttonOf(anna, "Записать голосовое").click();
  await buttonOf(anna, "Держать — вибрация собеседнику").hover();
  await anna.page.mouse.down();
  await expect(roar).toBeVisible();
  // The mouse button hasn't been let go before this step, so it is the change of chat that has to
  // end the roar.
  await openChat(anna, "Мама");
  await expect(roar).toHaveCount(0);
});

test("a call ends a recording, which then waits for its author", async ({ open, service }) => {
  const anna = await open("anna");
  await openChat(anna, "Борис");
  const mic = buttonOf(anna, "Записать голосовое");
  const { x, y } = (await mic.boundingBox())!;
  await mic.hover();
  await anna.page.mouse.down();
  await expect(anna.page.getByRole("timer")).toHaveText(/00:0[1-9]/);
  // Upwards again, which locks the recording: it has to run without a finger, as the mouse is
  // needed to press the call button.
  await anna.page.mouse.move(x + 10, y - 80);
  await anna.page.mouse.up();
  service.forgetRequests();
  await buttonOf(anna, "Позвонить").click();
  await expect(anna.page.getByText("Не отправлено")).toBeVisible();
  await expect(anna.page.getByRole("timer")).toHaveCount(0);
  await anna.page.getByRole("dialog", { name: "Звонок" }).getByRole("button", { name: "Завершить" }).click();
  // The recording was kept on the device, not sent unasked. The log was emptied before the call,
  // so older messages don't count.
  expect(service.requests("POST /messages/")).toEqual([]);

  await buttonOf(anna, "Повторить").click();
  await expect(anna.page.getByText("Не отправлено")).toHaveCount(0);
  await expect.poll(() => service.requests("POST /messages/").length).toBe(1);
});
