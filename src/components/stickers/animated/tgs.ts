import { keepRecent } from "@/platform/recent";
import { cleanLottie } from "./cleaning";
import { checkPictures } from "./pictures";

/** Usual stickers stay below one megabyte; a small file may unpack to gigabytes. */
const MOST_BYTES = 8 * 1024 ** 2;
const MOST_KEPT = 40;
/** A piece is unpacked at once, to a thousand times its size: larger ones would stop the page. */
const PIECE_BYTES = 4096;

/** By address, the least recently wanted first. */
const texts = new Map<string, Promise<string>>();
/** Files that no later try can play: looking into them again would cost as much each time a chat opens. */
const refused = new Set<string>();

const inPieces = () =>
  new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(chunk, out) {
      for (let at = 0; at < chunk.length; at += PIECE_BYTES)
        out.enqueue(chunk.subarray(at, at + PIECE_BYTES));
    },
  });

async function unpack(packed: ReadableStream<Uint8Array<ArrayBuffer>>, url: string): Promise<string> {
  const reader = packed.pipeThrough(inPieces()).pipeThrough(new DecompressionStream("gzip")).getReader();
  const decoder = new TextDecoder();
  let text = "";
  let size = 0;
  for (let piece = await reader.read(); !piece.done; piece = await reader.read()) {
    size += piece.value.length;
    if (size > MOST_BYTES) {
      void reader.cancel().catch(() => {});
      refused.add(url);
      throw new Error("sticker too large");
    }
    text += decoder.decode(piece.value, { stream: true });
  }
  return text + decoder.decode();
}

/** The file couldn't be fetched. It may work later, in contrast to a damaged file. */
export class StickerUnreached extends Error {}

async function load(url: string): Promise<string> {
  if (refused.has(url)) throw new Error("sticker: refused before");
  const reply = await fetch(url).catch((cause) => {
    throw new StickerUnreached("sticker: no answer", { cause });
  });
  if (reply.status >= 500) throw new StickerUnreached(`sticker: ${reply.status}`);
  if (!reply.ok || !reply.body) throw new Error(`sticker: ${reply.status}`);
  const unpacked = await unpack(reply.body, url);
  try {
    const { text, pictures } = cleanLottie(unpacked);
    await checkPictures(pictures);
    return text;
  } catch (error) {
    refused.add(url);
    throw error;
  }
}

/** The animation in an animated sticker's file, as JSON text that is safe to play. */
export function loadTgs(url: string): Promise<string> {
  const text = texts.get(url) ?? load(url);
  keepRecent(texts, url, text, MOST_KEPT);
  text.catch(() => {
    if (texts.get(url) === text) texts.delete(url);
  });
  return text;
}
