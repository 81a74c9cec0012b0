/** What holds the page up while people scroll, type and are written to. */
import { median, ms, note, wait } from "./figures.mjs";
import { countDrawn } from "./page.mjs";
import { ask, newestChats, openClient, otherIn, rowOf, service, startPage, watchTasks } from "./world.mjs";

const ROUNDS = 3;
const EVENTS = 200;

/** @param {string} what @param {Array<Awaited<ReturnType<typeof watchTasks>>>} rounds @param {string} [limit] */
export function noteTasks(what, rounds, limit = "16 ms") {
  // Each median is taken by itself, so the three figures in one line can come from different
  // rounds. Longest tasks of 12, 30 and 14 ms give 14, which keeps one odd round from deciding the
  // result.
  const longest = median(rounds.map((round) => round.longest));
  const computing = median(rounds.map((round) => round.computing));
  const over = median(rounds.map((round) => round.over));
  note(what, `${ms(longest)} (${ms(computing)} computing), ${over} over 16 ms`, limit);
}

export async function measureTasks() {
  const page = await openClient();
  const chats = await newestChats(20);

  const scrolls = [];
  for (let round = 0; round < ROUNDS; round++) {
    // Rounds 0 and 2 scroll down and round 1 scrolls back up, so the third covers the same stretch
    // as the first. A round asks for 320 steps of 200, 64,000 in all.
    const step = round % 2 ? -200 : 200;
    const scroll = async () => {
      for (let at = 0; at < 320; at++) {
        await page.scroll(step);
        await wait(16);
      }
    };
    scrolls.push(await watchTasks(page, scroll));
  }
  noteTasks("Scrolling through 1,000 chats, longest task", scrolls);

  // The last round ends far down the list. Loading again brings the newest chat's row back for the
  // click, and that chat must be open before its textarea can be clicked.
  await page.timeLoad(startPage, rowOf(chats[0]));
  await page.click(rowOf(chats[0]));
  await wait(1000);
  await page.click("textarea");
  const typings = [];
  for (let round = 0; round < ROUNDS; round++) {
    const type = async () => {
      // Fourteen characters five times over make 70 key presses a round.
      for (const letter of "Ну что, едем? ".repeat(5)) {
        await page.press(letter);
        await wait(40);
      }
    };
    typings.push(await watchTasks(page, type));
  }
  noteTasks("Typing with 1,000 chats, longest task", typings);

  const bursts = [];
  for (let round = 0; round < ROUNDS; round++) bursts.push(await watchTasks(page, () => sendBurst(chats)));
  noteTasks(`${EVENTS} live events at once, longest task`, bursts);
  await page.close();
}

/** Half of the events are messages, half somebody who begins to type. @param {any[]} chats */
async function sendBurst(chats) {
  // Each turn makes two events, so 100 turns give 200; with 20 chats, every chat gets five of each
  // kind.
  for (let at = 0; at < EVENTS / 2; at++) {
    const chat = chats[at % chats.length];
    const { id, username } = otherIn(chat);
    const frame = { type: "activity", chat_id: chat.id, user_id: id, username };
    service.pushFrame("anna", { type: "notification", data: { ...frame, kind: "typing" } });
    await ask(id, "/messages/", { chat: chat.id, content: `Новость ${at}` });
  }
  // Keeps the caller's trace or count open for work that the page does after the last event.
  await wait(3000);
}

export async function measureDrawnRows() {
  const page = await openClient(countDrawn);
  const chats = await newestChats(20);
  // Read after the list has loaded, so that the rows drawn at the start drop out of the
  // difference.
  const before = await page.run(() => window.drawn.chats);
  await sendBurst(chats);
  const after = await page.run(() => window.drawn.chats);
  await page.close();
  note(`${EVENTS} live events at once, rows of the list drawn`, `${after - before}`, `${EVENTS}, one each`);
}
