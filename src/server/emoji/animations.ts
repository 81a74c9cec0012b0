import type { DBSchema } from "idb";
import { keepRecent } from "@/platform/recent";
import { keepDatabaseOpen } from "@/server/cache";
import { mediaUrl } from "@/server/http";

/** Part of the files' name: a new one makes every device load them anew. */
const EMOJI_ANIMATION_REVISION = "2";

export const emojiImageUrl = (code: string): string => mediaUrl(`/media/noto/${code}/emoji.svg`);
const emojiLottieUrl = (code: string): string =>
  mediaUrl(`/media/noto/${code}/lottie.r${EMOJI_ANIMATION_REVISION}.json`);

interface AnimationSchema extends DBSchema {
  lottie: { key: string; value: string };
}

const animationDatabase = keepDatabaseOpen<AnimationSchema>("velk-noto", 1, (database) => {
  database.createObjectStore("lottie");
});

/** A Lottie document: the player reads it, and changes it. */
type EmojiAnimation = Record<string, unknown>;

function parse(text: unknown): EmojiAnimation | null {
  try {
    const animation: unknown = JSON.parse(String(text));
    return typeof animation === "object" ? (animation as EmojiAnimation | null) : null;
  } catch {
    return null;
  }
}

async function readStored(key: string): Promise<string | null> {
  const text = await animationDatabase()
    .then((database) => database?.get("lottie", key))
    .catch(() => undefined);
  return parse(text) && text ? text : null;
}

async function load(code: string): Promise<string | null> {
  const key = `${EMOJI_ANIMATION_REVISION}:${code}`;
  const stored = await readStored(key);
  if (stored) return stored;
  const reply = await fetch(emojiLottieUrl(code), { mode: "cors", credentials: "omit" });
  const text = reply.ok ? await reply.text() : "";
  // a public network may answer with its own page: kept, it would end this emoji's animation for good
  if (!parse(text)) return null;
  void animationDatabase()
    .then((database) => database?.put("lottie", text, key))
    .catch(() => {}); // it is loaded again in the next run
  return text;
}

/** Each may have a hundred kilobytes, and the disk has them all. */
const MOST_HELD = 40;
/** The one played longest ago first. */
const loads = new Map<string, Promise<string | null>>();

/** The emoji's one-shot animation, a document of one's own each time; null when it can't be had now. */
export async function loadEmojiAnimation(code: string): Promise<EmojiAnimation | null> {
  const loading = loads.get(code) ?? load(code).catch(() => null);
  keepRecent(loads, code, loading, MOST_HELD);
  const text = await loading;
  if (text === null && loads.get(code) === loading) loads.delete(code);
  return parse(text);
}
