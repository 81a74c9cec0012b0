import { afterNews, nextPaint } from "@/platform/after-paint";
import { after, listen } from "@/platform/cleanup";
import { createLazyStore, type Readable } from "@/platform/store";
import type { Chat } from "@/server/api/records";
import { chatList } from "./state";

/** Changes that follow the first one within this time are drawn together. */
const TOGETHER_MS = 100;
/** The same once changes go on for longer: nobody can hit rows that change places many times a second. */
const RAIN_MS = 1000;

/** Rows that change in one frame: a whole list at once would hold up typing, scrolling and sounds. */
const AT_ONCE = 5;
/** Changed chats behind these are out of sight, and cost next to nothing. */
const MOST_STEPS = 4;

const drawn = createLazyStore(() => chatList.get());
let isFollowing = false;
let isPausing = false;
let hasChanged = false;
/** Set while a pause goes on. */
let stopPause: (() => void) | null = null;

/** The shown list with the next few chats as they are now, from the top. */
function withNextChanges(shown: readonly Chat[], now: readonly Chat[]): readonly Chat[] {
  const known = new Map(shown.map((chat) => [chat.id, chat]));
  const changed = now.filter((chat) => known.get(chat.id) !== chat);
  if (changed.length <= AT_ONCE) return now;
  const next = new Set(changed.slice(0, AT_ONCE));
  return now.flatMap((chat) => (next.has(chat) ? chat : (known.get(chat.id) ?? [])));
}

async function drawInSteps(now: readonly Chat[]): Promise<void> {
  for (let step = 1; step < MOST_STEPS; step++) {
    const next = withNextChanges(drawn.get(), now);
    drawn.set(next);
    if (next === now) return;
    await nextPaint();
  }
  drawn.set(now);
}

async function draw(pauseMs: number): Promise<void> {
  isPausing = hasChanged;
  if (!isPausing) return;
  hasChanged = false;
  const now = chatList.get();
  if (drawn.get().length === 0) drawn.set(now);
  else await drawInSteps(now);
  pause(pauseMs);
}

function pause(ms: number): void {
  stopPause = after(ms, () => {
    stopPause = null;
    void draw(RAIN_MS);
  });
}

/** Whoever presses something looks at what changes. */
function shortenPause(): void {
  if (!stopPause) return;
  stopPause();
  pause(TOGETHER_MS);
}

/** The changed message may stand in the open chat too: people look there, so that is painted first. */
function drawSoon(): void {
  isPausing = true;
  afterNews(() => void draw(TOGETHER_MS));
}

/**
 * `chatList` for the screen that draws all of it. The first change is drawn right after the rest of the page, later
 * ones together.
 */
export const drawnChats: Readable<readonly Chat[]> = {
  get: drawn.get,
  subscribe(listener) {
    if (!isFollowing) {
      isFollowing = true;
      drawn.set(chatList.get());
      if (typeof document !== "undefined") listen(document, "click", shortenPause, { capture: true });
      chatList.subscribe(() => {
        hasChanged = true;
        if (isPausing) return;
        // an empty list is what people wait for: its first chats are drawn at once
        if (drawn.get().length === 0) void draw(TOGETHER_MS);
        else drawSoon();
      });
    }
    return drawn.subscribe(listener);
  },
};
