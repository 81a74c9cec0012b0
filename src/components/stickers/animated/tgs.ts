import { cleanLottie } from "./cleaning";
import { checkPictures } from "./pictures";

/** Usual stickers stay below one megabyte; a small file may unpack to gigabytes. */
const MOST_BYTES = 8 * 1024 ** 2;
const MOST_KEPT = 40;

/** By address, the least recently wanted first. */
const texts = new Map<string, Promise<string>>();

async function unpack(packed: ReadableStream<Uint8Array<ArrayBuffer>>): Promise<string> {
  const reader = packed.pipeThrough(new DecompressionStream("gzip")).getReader();
  const decoder = new TextDecoder();
  let text = "";
  let size = 0;
  for (let piece = await reader.read(); !piece.done; piece = await reader.read()) {
    size += piece.value.length;
    if (size > MOST_BYTES) {
      void reader.cancel().catch(() => {});
      throw new Error("sticker too large");
    }
    text += decoder.decode(piece.value, { stream: true });
  }
  return text + decoder.decode();
}

async function load(url: string): Promise<string> {
  const reply = await fetch(url);
  if (!reply.ok || !reply.body) throw new Error(`sticker: ${reply.status}`);
  const animation = cleanLottie(await unpack(reply.body));
  await checkPictures(animation);
  return animation;
}

/** The animation in an animated sticker's file, as JSON text that is safe to play. */
export function loadTgs(url: string): Promise<string> {
  const text = texts.get(url) ?? load(url);
  texts.delete(url);
  texts.set(url, text);
  for (const old of texts.keys()) {
    if (texts.size <= MOST_KEPT) break;
    texts.delete(old);
  }
  text.catch(() => {
    if (texts.get(url) === text) texts.delete(url);
  });
  return text;
}
