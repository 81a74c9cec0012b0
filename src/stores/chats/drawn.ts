import { nextPaint } from "@/platform/after-paint";
import { after } from "@/platform/cleanup";
import { createLazyStore, type Readable } from "@/platform/store";
import type { Chat } from "@/server/api/records";
import { chatList } from "./state";

/** What follows a change so closely is drawn together. */
const TOGETHER_MS = 100;
/** Where it goes on like that longer: nobody can follow, or hit, rows that change their places many times a second. */
const RAIN_MS = 500;

const drawn = createLazyStore(() => chatList.get());
let isFollowing = false;
let isPausing = false;
let hasChanged = false;

function draw(pauseMs: number): void {
  isPausing = hasChanged;
  if (!isPausing) return;
  hasChanged = false;
  drawn.set(chatList.get());
  after(pauseMs, () => draw(RAIN_MS));
}

/** In the open chat, which the same message changes, one looks at what is said: that is painted before the list. */
function drawSoon(): void {
  isPausing = true;
  void nextPaint().then(() => draw(TOGETHER_MS));
}

/**
 * `chatList` for the screen that draws all of it, with each change: the first one as soon as the page has shown what
 * else has changed, what follows closely together.
 */
export const drawnChats: Readable<readonly Chat[]> = {
  get: drawn.get,
  subscribe(listener) {
    if (!isFollowing) {
      isFollowing = true;
      drawn.set(chatList.get());
      chatList.subscribe(() => {
        hasChanged = true;
        if (isPausing) return;
        // whoever waits for the list sees it at once
        if (drawn.get().length === 0) draw(TOGETHER_MS);
        else drawSoon();
      });
    }
    return drawn.subscribe(listener);
  },
};
