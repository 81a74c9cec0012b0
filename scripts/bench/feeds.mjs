/** Channels and the Wall: coming back to one, and flying through it. */
import { noteTimes, wait } from "./figures.mjs";
import { noteTasks } from "./tasks.mjs";
import { openBrowser, refill, rowOf, service, startPage, watchTasks } from "./world.mjs";

const OPENINGS = 7;
const POSTS = 500;
const TURNS = 700;
const NEWEST = "li:last-child > [data-post-id]";

/** Fills one channel with the pictures of another, and gives it with a short one beside it. */
function hangPictures() {
  const { store } = service.service;
  const find = (/** @type {string} */ name) =>
    /** @type {any} */ (store.collection("chats").find((chat) => /** @type {any} */ (chat).name === name));
  const channel = find("Подписанный двор");
  // Wants webp files with a known width. The list must not be empty, as the copies below take
  // turns through it by remainder.
  const pictures = /** @type {any[]} */ (store.collection(`messages/${find("Двор").id}`).all()).filter(
    ({ file_width, file_name }) => file_width && file_name.endsWith("webp"),
  );
  // Post 0 is dated 500 minutes ago and post 499 one minute ago, so the order is kept and none
  // lies in the future.
  const started = Date.now() - POSTS * 60_000;
  for (let at = 0; at < POSTS; at++) {
    const created_at = new Date(started + at * 60_000).toISOString();
    // The copy gets an id of its own by replacing the last three characters of the channel's id
    // with 000 to 499, which stays unique up to 1000 posts. Clearing album_id keeps copies from
    // sharing the album of their source.
    const copy = {
      ...pictures[at % pictures.length],
      id: `${channel.id.slice(0, -3)}${String(at).padStart(3, "0")}`,
      chat: channel.id,
      content: `Снимок ${at + 1}`,
      album_id: null,
      created_at,
      changed_at: created_at,
    };
    store.collection(`messages/${channel.id}`).put(copy);
  }
  return { channel, other: find("Тихий двор") };
}

/** Runs late, since it fills the service with other data. */
export async function measureFeeds() {
  await refill("feeds");
  const { channel, other } = hangPictures();
  const page = await openBrowser("anna");
  await page.go(startPage);
  await page.run((row) => window.probe.whenSeen(row), rowOf(channel));
  await wait(3000);
  await page.click(rowOf(channel));
  await wait(1500);

  /** @type {number[]} */
  const openings = [];
  for (let round = 0; round < OPENINGS; round++) {
    await page.click(rowOf(other));
    await wait(700);
    // The channel's name is part of the selector, so the newest post of the other channel, still
    // on screen, can't end the wait. The channel was opened once before the loop, so each round is
    // a return.
    const seen = page.run(
      (post) => window.probe.whenSeen(post),
      `section[aria-label="${channel.name}"] ${NEWEST}`,
    );
    await page.click(rowOf(channel));
    openings.push((await seen) - (await page.run(() => window.probe.clickedAt)));
    await wait(700);
  }
  const fling = (/** @type {number} */ deltaY) => async () => {
    const wheel = { type: "mouseWheel", x: 1000, y: 400, deltaX: 0, deltaY };
    for (let at = 0; at < TURNS; at++) {
      await page.send("Input.dispatchMouseEvent", wheel);
      await wait(16);
    }
  };
  // The order matters: the first fling goes up from the newest post, and the second comes back
  // from where the first ended. Each asks for 700 × 400 = 280,000 px, or 560 px a post.
  const flings = [await watchTasks(page, fling(-400)), await watchTasks(page, fling(400))];
  await page.close();
  noteTimes("A feed seen before, until its posts can be read", openings, "40 ms");
  noteTasks("500 posts with pictures, flung from end to end, longest task", flings, "50 ms");
}
