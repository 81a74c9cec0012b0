/** A chat full of pictures and videos, flung from its end to its beginning and back. */
import { note, wait } from "./figures.mjs";
import { noteTasks } from "./tasks.mjs";
import { loadRows } from "./typing.mjs";
import { ask, newestChats, openClient, refill, rowOf, watchTasks } from "./world.mjs";

const MESSAGES = 500;
const VIDEO_EVERY = 5;
const ROUNDS = 3;

/** Goes into the page before its own scripts: which object URLs nobody has given back. */
function countObjectUrls() {
  const alive = new Set();
  const { createObjectURL, revokeObjectURL } = URL;
  URL.createObjectURL = (blob) => {
    const address = createObjectURL.call(URL, blob);
    alive.add(address);
    return address;
  };
  URL.revokeObjectURL = (address) => {
    alive.delete(address);
    revokeObjectURL.call(URL, address);
  };
  window.objectUrls = alive;
}

/** Sends into a chat what was sent in others, again and again. @param {string} chat */
async function sendPictures(chat) {
  /** @type {Record<string, any[]>} */
  const files = { photo: [], video: [] };
  for (const { id } of await newestChats(100)) {
    for (const kind of ["photo", "video"]) {
      const { results } = await ask("anna", `/messages/media/?chat=${id}&type=${kind}`);
      files[kind].push(...results.filter((/** @type {any} */ row) => row.file_url));
    }
  }
  for (let at = 0; at < MESSAGES; at++) {
    const kind = at % VIDEO_EVERY === 0 ? files.video : files.photo;
    const { file_url, file_name, file_size, file_width, file_height } = kind[at % kind.length];
    await ask("anna", "/messages/", { chat, file_url, file_name, file_size, file_width, file_height });
  }
}

/** Down and up again as fast as a finger throws it. @param {import("./page.mjs").BenchPage} page */
const fling = (page) =>
  page.run(async () => {
    const feed = document.querySelector(".chat-scroll");
    for (const direction of [1, -1]) {
      for (let last = Number.NaN; last !== feed.scrollTop; ) {
        last = feed.scrollTop;
        for (let frame = 0; frame < 10; frame++) {
          feed.scrollBy(0, direction * 400);
          await new Promise(requestAnimationFrame);
        }
      }
    }
  });

/** @param {import("./page.mjs").BenchPage} page */
const countAlive = (page) =>
  page.run(() => ({
    rows: document.querySelectorAll('[id^="msg-"]').length,
    players: document.querySelectorAll("video[src]").length,
    urls: window.objectUrls.size,
  }));

/** Runs late, since it fills the service with other data. */
export async function measurePictures() {
  await refill("sample");
  const [newest] = await newestChats(1);
  await sendPictures(newest.id);
  const page = await openClient(countObjectUrls);
  await page.click(rowOf(newest));
  await wait(2000);
  await loadRows(page, MESSAGES);
  const flings = [];
  for (let round = 0; round < ROUNDS; round++) flings.push(await watchTasks(page, () => fling(page)));
  await wait(1000);
  const { rows, players, urls } = await countAlive(page);
  await page.close();
  noteTasks("500 messages with pictures and videos, flung from end to end, longest task", flings, "50 ms");
  note(`Players and object URLs after that, with ${rows} rows`, `${players + urls}`, "120");
}
