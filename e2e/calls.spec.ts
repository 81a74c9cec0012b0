/*
 * Tests calls between real pages of several people, with fake cameras and microphones. A test
 * opens a chat, calls from it, lets the others answer and then looks at what each side shows. A
 * call's screen is a dialog, and once folded a region of the same name, so the two are looked up
 * in different ways. Where devices matter, watch has to run in the page before the call, and the
 * count of open tracks has to come back to zero after it.
 */
import { testBrowser } from "../scripts/chromium.mjs";
import { hearAlerts } from "./alerts";
import { FAKE_DEVICES, watchDevices } from "./devices";
import { expect, openChat, type Person, signOut, test, write } from "./fixtures";
import { playPhoneHost } from "./phone-host";

test.use({
  state: "sample",
  launchOptions: testBrowser(FAKE_DEVICES),
});

const callOf = ({ page }: Person) => page.getByRole("dialog", { name: "Звонок" });
const press = (person: Person, name: string | RegExp) =>
  callOf(person).getByRole("button", { name, exact: true }).click();

/**
 * Has to run before openDevices, which calls the openTracks that this sets up in the page. Loading
 * the page anew would lose it.
 */
const watch = ({ page }: Person) => page.evaluate(watchDevices);
const openDevices = ({ page }: Person) => page.evaluate(() => openTracks());

/**
 * Expects a call of two and Lena as the last of the people: the last one is who accepts, and then
 * all of them have to show three.
 */
async function addLena(from: Person, people: readonly Person[]): Promise<void> {
  await press(from, "Добавить участника");
  const sheet = from.page.getByRole("dialog", { name: "Добавить в звонок" });
  await sheet.getByRole("searchbox").fill("лена");
  await sheet.getByRole("button", { name: "Лена" }).click();
  await sheet.getByRole("button", { name: "Позвать (1)" }).click();
  await press(people.at(-1)!, "Принять");
  for (const person of people) await expect(callOf(person)).toContainText("участников: 3");
}

test("one calls, the other answers, and both hear each other", async ({ open }) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await Promise.all([anna, boris].map(watch));
  await openChat(anna, "Борис");
  await anna.page.getByRole("button", { name: "Позвонить" }).click();
  await expect(callOf(anna)).toContainText("Вызов…");
  await expect(callOf(boris)).toContainText("Входящий звонок");
  await press(boris, "Принять");
  // The running time stands there once the two are connected, so this waits for the call itself
  // and not just for the answer.
  for (const person of [anna, boris]) await expect(callOf(person)).toContainText(/\d\d:\d\d/);

  // Folding takes the dialog away, so press and callOf find nothing on this page until the call is
  // unfolded.
  await press(anna, "Свернуть звонок");
  const folded = anna.page.getByRole("region", { name: "Звонок" });
  await folded.getByRole("button", { name: "Завершить" }).click();
  await expect(folded).toHaveCount(0);
  await expect(callOf(boris)).toHaveCount(0);
  // Polled, since the tracks may stop a little later than the screen disappears.
  for (const person of [anna, boris]) await expect.poll(() => openDevices(person)).toBe(0);
});

test("whoever loads the page anew, closes it or signs out has hung up", async ({ open }) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await openChat(anna, "Борис");
  await anna.page.getByRole("button", { name: "Позвонить" }).click();
  await expect(callOf(boris)).toContainText("Входящий звонок");
  // Anna leaves while it still rings, so Boris must not be left with a call that nobody makes.
  await anna.page.reload();
  await expect(callOf(boris)).toHaveCount(0);

  const talk = async () => {
    await openChat(anna, "Борис");
    await anna.page.getByRole("button", { name: "Позвонить" }).click();
    await press(boris, "Принять");
    await expect(callOf(boris)).toContainText(/\d\d:\d\d/);
  };
  await talk();
  await anna.page.close();
  await expect(callOf(boris)).toHaveCount(0);

  // The closed page is replaced within the same person, so talk and callOf, which read the page
  // anew at each use, go on with the new one.
  anna.page = (await open("anna")).page;
  await talk();
  // The call's dialog covers the page, and signing out needs what lies under it.
  await press(anna, "Свернуть звонок");
  await signOut(anna.page);
  await expect(callOf(boris)).toHaveCount(0);
});

test("a press on a notification shows its chat, also when a call or a bot's app covers the page", async ({
  open,
}) => {
  const [anna, boris, lena] = await Promise.all([open("anna"), open("boris"), open("lena")]);
  const { page } = anna;
  // Comes before any chat is opened, since it replaces the page's notifications and also presses a
  // button of the chat list.
  const { alerts, clickLast } = await hearAlerts(page);
  const chatWithLena = page.getByRole("region", { name: "Лена Орлова" });
  await openChat(lena, "Анна");

  // Anna looks at another chat than Lena's, so that Lena's message is worth a notification.
  await openChat(anna, "Борис");
  await page.getByRole("button", { name: "Позвонить" }).click();
  await press(boris, "Принять");
  await expect(callOf(anna)).toContainText(/\d\d:\d\d/);
  await write(lena, "Ты где?");
  await expect.poll(alerts).toHaveLength(1);
  await clickLast();
  await expect(chatWithLena.getByText("Ты где?")).toBeVisible();
  // The call is folded and not ended: its region is there, with the time still running.
  await expect(page.getByRole("region", { name: "Звонок" })).toContainText(/\d\d:\d\d/);

  // last, since its chat is far down the list
  await openChat(anna, "Садовник");
  await page.getByRole("button", { name: "Мой сад", exact: true }).click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Открыть" }).click();
  const app = page.getByRole("dialog", { name: "Мой сад" });
  await expect(app).toBeVisible();
  await write(lena, "Ау!");
  // Two, because the list also keeps the notification from the first half.
  await expect.poll(alerts).toHaveLength(2);
  await clickLast();
  await expect(app).toBeHidden();
  await expect(chatWithLena.getByText("Ау!")).toBeVisible();
});

test("nothing of a call's screen stays in memory", async ({ open }) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await openChat(anna, "Борис");
  // Counting the page's nodes takes the browser's own debugging protocol, which Chromium offers.
  const memory = await anna.page.context().newCDPSession(anna.page);
  const callOnce = async () => {
    await anna.page.getByRole("button", { name: "Позвонить" }).click();
    await press(boris, "Принять");
    await press(anna, "Показать экран");
    await press(anna, "Перестать показывать экран");
    await press(anna, "Завершить");
    for (const person of [anna, boris]) await expect(callOf(person)).toHaveCount(0);
    // Nodes that nothing holds any more would still be counted until they are collected.
    await memory.send("HeapProfiler.collectGarbage");
    return (await memory.send("Memory.getDOMCounters")).nodes;
  };
  // The first call may create things that stay for good, such as parts loaded once. It is left out
  // of the comparison, which sets the third call against the second.
  await callOnce();
  const before = await callOnce();
  // the call's screen has more than 100
  expect((await callOnce()) - before).toBeLessThan(50);
});

test("a call of two takes in a third, with cameras, and goes on when one leaves", async ({ open }) => {
  const people = await Promise.all([open("anna"), open("boris"), open("lena")]);
  const [anna, boris, lena] = people;
  await Promise.all(people.map(watch));
  await openChat(anna, "Борис");
  await anna.page.getByRole("button", { name: "Позвонить" }).click();
  await press(boris, "Принять");
  // The camera is on before Lena joins, so her one video proves that a newcomer gets a film
  // already running.
  await press(anna, "Включить камеру");
  await addLena(anna, people);
  await expect(callOf(lena).locator("video")).toHaveCount(1);

  await press(anna, "Завершить");
  for (const person of [boris, lena]) await expect(callOf(person)).toContainText("участников: 2");
  // With Boris gone Lena would be alone, and the call has to end for her without a press.
  await press(boris, "Завершить");
  await expect(callOf(lena)).toHaveCount(0);
  for (const person of people) await expect.poll(() => openDevices(person)).toBe(0);
});

test("a phone app talks with a browser, films it, and takes in a third", async ({ open, openApp }) => {
  const [anna, boris, lena] = await Promise.all([
    openApp("anna", playPhoneHost),
    open("boris"),
    open("lena"),
  ]);
  const people = [anna, boris, lena];
  await Promise.all(people.map(watch));
  await openChat(boris, "Анна");
  await boris.page.getByRole("button", { name: "Позвонить" }).click();
  await press(anna, "Принять");
  for (const person of [anna, boris]) await expect(callOf(person)).toContainText(/\d\d:\d\d/);

  await press(anna, "Включить камеру");
  await press(boris, "Включить камеру");
  // Boris has his own film and Anna's.
  await expect(callOf(boris).locator("video")).toHaveCount(2);
  // the phone draws both films where the page leaves room for them
  const drawn = () =>
    anna.page.evaluate(() => [drawnFilms.remotes.map(({ peerId }) => peerId), drawnFilms.local !== null]);
  // The phone has to be told of Boris's film under his id, and of Anna's own as the local one.
  await expect.poll(drawn).toEqual([[boris.id], true]);

  await addLena(anna, people);
  // Lena's own camera is off, so the two films are those of Anna and Boris.
  await expect(callOf(lena).locator("video")).toHaveCount(2);

  await press(anna, "Завершить");
  for (const person of [boris, lena]) await expect(callOf(person)).toContainText("участников: 2");
  await press(lena, "Завершить");
  for (const person of people) await expect.poll(() => openDevices(person)).toBe(0);
});

test("broadcast software shows the call until its link is renewed", async ({ open, openPage }) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  // The links are read back from the clipboard, which the browser allows only with these
  // permissions.
  await anna.page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  await openChat(anna, "Борис");
  await anna.page.getByRole("button", { name: "Позвонить" }).click();
  await press(boris, "Принять");
  await press(anna, "Включить камеру");
  await press(anna, "Настройки звонка");
  await anna.page.getByRole("switch", { name: "Трансляция в OBS" }).click();
  await expect(callOf(boris)).toContainText("Анна транслирует звонок");

  // Waits for the toast before reading, or the clipboard could still hold what was there before.
  const copied = async (name: string, toast: string) => {
    await anna.page.getByRole("button", { name }).click();
    await expect(anna.page.getByText(toast)).toBeVisible();
    return anna.page.evaluate(() => navigator.clipboard.readText());
  };
  await anna.page.getByRole("radio", { name: "Видео" }).click();
  const scene = { viewport: { width: 1280, height: 720 } };
  const source = await openPage(await copied("Ссылка: весь звонок", "Ссылка для OBS скопирована"), {}, scene);
  // Leaves out hidden videos, so that the one with Anna's film remains to be measured below.
  const camera = source.locator("video:not([hidden])");
  // The width stays 0 until the video knows the size of its film, so this waits for a picture that
  // has really arrived.
  await expect
    .poll(() => camera.evaluate(({ videoWidth }: HTMLVideoElement) => videoWidth))
    .toBeGreaterThan(0);
  await expect(anna.page.getByText("источников — 1")).toBeVisible();

  // Without omitBackground the browser would lay white under the page, and each point would come
  // out opaque.
  const picture = (await source.screenshot({ omitBackground: true })).toString("base64");
  // The screenshot goes back into the page to be decoded there. A pixel is four bytes, red, green,
  // blue and alpha, so index 3 tells 0 for see-through and 255 for opaque. In a scene of 1280 by
  // 720, x = 320 is the middle of the left half and y = 360 the middle of the height, where a tile
  // has to be.
  const alphaAt = ([x, y]: [number, number]) =>
    source.evaluate(
      async ([data, left, top]) => {
        const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${data}`)).blob());
        const drawing = new OffscreenCanvas(image.width, image.height).getContext("2d")!;
        drawing.drawImage(image, 0, 0);
        return drawing.getImageData(left, top, 1, 1).data[3];
      },
      [picture, x, y] as const,
    );
  // two tiles side by side leave room above and below; Boris has no camera on
  expect([await alphaAt([320, 9]), await alphaAt([320, 200]), await alphaAt([320, 360])]).toEqual([
    0, 0, 255,
  ]);

  // The source still has the old link open, so it has to learn of the change by itself, and Anna's
  // settings go back to waiting.
  await copied("Новая ссылка", "Новая ссылка скопирована");
  await expect(source.getByRole("status")).toHaveText("Ссылка больше не работает — скопируйте новую в OVK");
  await expect(anna.page.getByText("Ждём OBS")).toBeVisible();
});
