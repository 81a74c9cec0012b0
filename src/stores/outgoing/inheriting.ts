import { after, Cleanup, every, listen } from "@/platform/cleanup";
import { actForEndedPage, holdPageLock, pageId, whenPageEnds } from "@/platform/last-run";
import { findLetterPages, inheritLetters, type StoredLetter } from "@/server/cache";
import { pace } from "./pace";
import type { Queue } from "./queue";

type Inherited = { letter: StoredLetter; files: readonly File[] };

/** This tab's page, for the one that follows it when it is loaded anew. */
const TAB_KEY = "velk:letters-page";
const LOOK_EVERY_MS = 60_000;

const queues = new Map<string, Queue<never>>();
/** Of kinds whose code isn't there yet. */
const orphans = new Map<string, Inherited[]>();

export function register(kind: string, queue: Queue<never>): void {
  queues.set(kind, queue);
  const waiting = orphans.get(kind);
  orphans.delete(kind);
  // its module is still being read
  if (waiting) queueMicrotask(() => queue.inherit(waiting));
}

function handOver(inherited: readonly Inherited[]): void {
  for (const kind of new Set(inherited.map(({ letter }) => letter.kind))) {
    const letters = inherited.filter(({ letter }) => letter.kind === kind);
    const queue = queues.get(kind);
    if (queue) queue.inherit(letters);
    else orphans.set(kind, [...(orphans.get(kind) ?? []), ...letters]);
  }
}

/** The page that stood in this tab before. */
function takePredecessor(): string | null {
  try {
    const before = sessionStorage.getItem(TAB_KEY);
    sessionStorage.setItem(TAB_KEY, pageId);
    return before;
  } catch {
    return null;
  }
}

const inherit = (page: string): Promise<boolean> =>
  actForEndedPage(page, async () => handOver(await inheritLetters(page, pageId)));

/**
 * Sends what earlier pages left. Each letter belongs to one page, which alone sends it; when that page has ended, the
 * next one in its tab takes its letters, else any other tab.
 */
export function startOutgoing(): () => void {
  holdPageLock();
  const before = takePredecessor();
  const cleanup = new Cleanup();
  const watched = new Set([pageId]);
  let isOver = false;

  const follow = async (page: string) => {
    if (await inherit(page)) return;
    await whenPageEnds(page);
    const wait = page === before ? 0 : pace.heirless;
    if (!isOver) cleanup.add(after(wait, () => void inherit(page)));
  };
  const lookAround = async () => {
    for (const page of await findLetterPages()) {
      if (watched.has(page) || isOver) continue;
      watched.add(page);
      follow(page).catch(() => watched.delete(page));
    }
  };
  void lookAround();
  cleanup.add(every(LOOK_EVERY_MS, () => void lookAround()));
  cleanup.add(
    listen(document, "visibilitychange", () => {
      if (document.visibilityState === "visible") void lookAround();
    }),
  );
  return () => {
    isOver = true;
    cleanup.run();
  };
}
