/** The open chat: coming there, being written to, reading on. */
import { median, ms, note, noteTimes, wait } from "./figures.mjs";
import { countDrawn } from "./page.mjs";
import { noteTasks } from "./tasks.mjs";
import {
  anna,
  ask,
  findLongChat,
  messageOf,
  messagesIn,
  newestChats,
  openClient,
  otherIn,
  rowOf,
  service,
  watchTasks,
} from "./world.mjs";

const ROUNDS = 7;
const MESSAGES = 200;
/**
 * The prefix matches message rows by id, so it needs narrowing: whenSeen takes the last row
 * holding the given words, and watchText climbs to the row with closest.
 */
const ROW = '[id^="msg-"]';

/** How many questions for messages one has waited for. @param {number} since @param {number} until */
const countRoundTrips = (since, until) =>
  performance
    .getEntriesByType("resource")
    .filter(({ name, startTime }) => name.includes("/messages/sync/") && startTime >= since)
    .filter(({ responseEnd }) => responseEnd <= until).length;

export async function measureOpening() {
  const chat = findLongChat();
  const messages = messagesIn(chat);
  const [oldest, newest] = [messages[0], messages.at(-1)];
  // The pinned message supplies the bar whose button the jump clicks later, so the pin has to be
  // set before a page is opened.
  await ask("anna", `/messages/${oldest.id}/pin/`, { pin: true });
  const others = (await newestChats(6)).filter(({ id }) => id !== chat.id);
  const openings = [];
  const jumps = [];
  for (let round = 0; round < ROUNDS; round++) {
    const page = await openClient();
    // by now the browser has compiled the window's code, since other chats were open before
    for (const other of others) {
      await page.click(rowOf(other));
      await wait(500);
    }
    // Expects a watch that is already running, clicks, and reads clickedAt only afterwards, when
    // the probe has stored this click. Both times come from the page's own clock, so the way to
    // the browser and back isn't counted. Clicked at 5000 and reached at 5032 gives 32 ms, and the
    // trips are the sync requests that began and ended between the two.
    const time = async (/** @type {Promise<number>} */ reached, /** @type {string} */ selector) => {
      await page.click(selector);
      const until = await reached;
      const since = await page.run(() => window.probe.clickedAt);
      return { took: until - since, trips: await page.run(countRoundTrips, since, until) };
    };
    // Not awaited here: the watch has to run before the click, or a quick opening would be noticed
    // too late.
    const seen = page.run((wanted) => window.probe.whenSeen(wanted), messageOf(newest));
    openings.push(await time(seen, rowOf(chat)));
    await wait(1000);
    // Presence in the document ends a jump, while an opening ends when the message is painted and
    // lies on top. The two figures therefore don't measure the same moment.
    const there = page.run((wanted) => window.probe.whenThere(wanted), messageOf(oldest));
    jumps.push(await time(there, '[aria-label="Закреплённое сообщение"] button'));
    await page.close();
  }
  // Time and trips get a median of their own, so the two may come from different rounds. Of seven
  // values it is the fourth smallest.
  const sum = (/** @type {typeof openings} */ rounds) =>
    `${ms(median(rounds.map(({ took }) => took)))}, ${median(rounds.map(({ trips }) => trips))} round trips`;
  note(`First opening of a chat of ${messages.length} messages`, sum(openings), "40 ms, 1 round trip");
  note("A jump to its first message", sum(jumps), "100 ms, 1 round trip");
}

export async function measureArrivals() {
  const page = await openClient();
  const chat = findLongChat();
  // The chat is looked up again among the newest twenty and passed on in that form, so the long
  // chat has to be one of them.
  const other = otherIn((await newestChats(20)).find(({ id }) => id === chat.id));
  const write = (/** @type {string} */ content) => ask(other.id, "/messages/", { chat: chat.id, content });
  await page.click(rowOf(chat));
  await wait(1000);
  await page.click("textarea");

  const own = [];
  const others = [];
  for (let round = 0; round < 20; round++) {
    // The full stop ends the number: without it the words of round 1 would also be found in the
    // message of round 10.
    const words = `Своё ${round}.`;
    for (const letter of words) await page.press(letter);
    await wait(300);
    const seen = page.run((row, text) => window.probe.whenSeen(row, text), ROW, words);
    await page.press("Enter");
    // Each key pressed overwrites pressedAt. It is read after the message has been seen, when
    // Enter is the last key, so the typing before it isn't counted.
    own.push((await seen) - (await page.run(() => window.probe.pressedAt)));
    await wait(300);

    const answer = `Чужое ${round}.`;
    const answered = page.run((row, text) => window.probe.whenSeen(row, text), ROW, answer);
    await write(answer);
    const at = await answered;
    // Counts from the moment the first socket frame with these words reached the page, which
    // leaves out the time of the request that wrote the message.
    others.push(
      at - (await page.run((text) => window.probe.frames.find(({ data }) => data.includes(text)).at, answer)),
    );
    await wait(300);
  }
  noteTimes("Enter until the own message is painted", own, "25 ms");
  noteTimes("A frame until the other's message is painted", others, "20 ms");

  // Twenty turns of 150 px ask for 3000 px upwards. The pause after them lets the scrolling come
  // to rest before watchText notes where the text stands.
  for (let step = 0; step < 20; step++) {
    await page.scroll(-150, "chat");
    await wait(30);
  }
  await wait(1500);
  await page.run(watchText, ROW);
  const rounds = [
    await watchTasks(page, async () => {
      // Each message is written after the service has answered the one before. The two seconds
      // that follow belong to the measurement, so that late drawing is counted too.
      for (let at = 0; at < MESSAGES; at++) await write(`Новость ${at}`);
      await wait(2000);
    }),
  ];
  const moved = await page.run(() => window.moved);
  noteTasks(`${MESSAGES} messages while one reads older ones, longest task`, rounds);
  note("… and how far the text moves meanwhile", `${moved.toFixed(1)} px`, "0 px");
  await page.close();
}

/** Follows what stands in the middle of the chat, frame by frame. @param {string} row */
function watchText(row) {
  // At a width of 1280 and a height of 800 this is the point 880, 400. A message row has to lie
  // there, since closest gives null otherwise and the next line throws.
  const text = document.elementFromPoint(innerWidth - 400, innerHeight / 2).closest(row);
  const top = text.getBoundingClientRect().top;
  window.moved = 0;
  const look = () => {
    // Keeps the greatest distance from the start, so a jump that is undone later still shows: 300,
    // 296, 300 gives 4. The loop ends with the page.
    window.moved = Math.max(window.moved, Math.abs(text.getBoundingClientRect().top - top));
    requestAnimationFrame(look);
  };
  look();
}

export async function measureRedraws() {
  const page = await openClient(countDrawn);
  const chats = await newestChats(20);
  // somebody who is in no group: one person, one chat
  const chat = chats.slice(6).find(({ kind }) => kind === "direct");
  const other = otherIn(chat);
  await page.click(rowOf(chat));
  const read = () => ask(other.id, "/messages/mark_chat_as_read/", { chat_id: chat.id });
  // Clears what was unread, so that the read mark measured below concerns the one message sent
  // next.
  await read();
  const { id } = await ask("anna", "/messages/", { chat: chat.id, content: "Посмотри" });
  await wait(3000);

  const count = async (/** @type {() => unknown} */ act) => {
    // The set holds a row once however often it is drawn, so the result tells how many rows were
    // touched, not how many drawings there were. One message row and two others give "1 + 2".
    await page.run(() => window.drawn.rows.clear());
    await act();
    await wait(2000);
    const rows = await page.run(() => [...window.drawn.rows]);
    const inChat = rows.filter((/** @type {string} */ row) => row.startsWith("messages")).length;
    return `${inChat} + ${rows.length - inChat}`;
  };
  const limit = "1 + 1";
  const what = "rows drawn in the chat + in the list";
  note(
    `One reaction, ${what}`,
    await count(() => ask(other.id, `/messages/${id}/react/`, { emoji: "👍" })),
    limit,
  );
  note(`One read mark, ${what}`, await count(read), limit);
  const presence = { type: "presence", profile_id: other.id, online: true };
  note(
    `One person coming online, ${what}`,
    await count(() => service.pushFrame(anna, { type: "notification", data: presence })),
    limit,
  );
  await page.close();
}
