/** A feed full of pictures and videos, flung from its end to its beginning and back. */

const MESSAGES = 500;
const VIDEO_EVERY = 5;

/** Goes into the page before its own scripts: which object URLs nobody has given back. */
export function countObjectUrls() {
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

/**
 * Sends somebody what they have already seen elsewhere, again and again.
 * @param {(login: string, path: string, body?: object) => Promise<any>} ask @param {string} chat
 */
export async function sendPictures(ask, chat) {
  const files = { photo: [], video: [] };
  for (const { id, kind: chatKind } of await ask("anna", "/chats/")) {
    if (chatKind !== "direct" && chatKind !== "group") continue;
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

/** Down and up again as fast as a finger throws it. @param {import("./bench-page.mjs").BenchPage} page */
export const fling = (page) =>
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

/** @param {import("./bench-page.mjs").BenchPage} page */
export const countAlive = (page) =>
  page.run(() => ({
    rows: document.querySelectorAll('[id^="msg-"]').length,
    players: document.querySelectorAll("video[src]").length,
    urls: window.objectUrls.size,
  }));
