import { after, Cleanup, every, listen } from "@/platform/cleanup";
import { actForEndedPage, pageId, whenPageEnds } from "@/platform/last-run";
import { findLetterPages, type StoredLetter, inheritLetters as takeOver } from "@/server/cache";
import { fetchCarriers } from "./carriers";
import { gate } from "./gate";
import { findNotePages, takeNotes } from "./notes";
import { pace } from "./pace";
import type { Queue } from "./queue";

type Inherited = { letter: StoredLetter; files: readonly File[] };

/** Holds the id of this tab's page: after a reload the next page finds the letters to take over by it. */
const TAB_KEY = "velk:letters-page";
const LOOK_EVERY_MS = 60_000;

const queues = new Map<string, Queue<never>>();
/** Inherited letters of kinds whose module isn't loaded yet. */
const orphans = new Map<string, Inherited[]>();

export function register(kind: string, queue: Queue<never>): void {
  queues.set(kind, queue);
  const waiting = orphans.get(kind);
  orphans.delete(kind);
  // not at once: the carrier uses the `Outgoing` that `createOutgoing` has yet to return
  if (waiting) queueMicrotask(() => queue.inherit(waiting));
}

function findCarriers(): void {
  // a failed download is tried again by the next `lookAround`
  if (orphans.size > 0) fetchCarriers().catch(() => {});
}

function handOver(inherited: readonly Inherited[]): void {
  for (const kind of new Set(inherited.map(({ letter }) => letter.kind))) {
    const letters = inherited.filter(({ letter }) => letter.kind === kind);
    const queue = queues.get(kind);
    if (queue) queue.inherit(letters);
    else orphans.set(kind, [...(orphans.get(kind) ?? []), ...letters]);
  }
  findCarriers();
}

/** The id of the page that ran in this tab before a reload. */
function takePredecessor(): string | null {
  try {
    const before = sessionStorage.getItem(TAB_KEY);
    sessionStorage.setItem(TAB_KEY, pageId);
    return before;
  } catch {
    return null;
  }
}

/** False while the page still runs. Fails when the database does: its letters are still to be taken over. */
const inherit = (page: string): Promise<boolean> =>
  actForEndedPage(page, async () => {
    const noted = (await takeNotes(page)).map((letter) => ({ letter, files: [] }));
    const isNoted = ({ letter }: Inherited) => noted.some((other) => other.letter.id === letter.id);
    // a letter still in notes is newer there than in the database
    const stored = await takeOver(page, pageId).catch((error) => {
      if (noted.length === 0) throw error;
      return []; // another look could find older versions of the noted letters, and send those again
    });
    handOver([...stored.filter((each) => !isNoted(each)), ...noted]);
  });

/** Tells other tabs when this one closes, and looks for letters when one of them does; a crashed tab is found later. */
function hearOfClosedTabs(look: () => void): () => void {
  if (typeof BroadcastChannel === "undefined") return () => {};
  const cleanup = new Cleanup();
  const channel = new BroadcastChannel("velk-letters");
  cleanup.add(() => channel.close());
  // not at once: a tab that is only reloaded takes its letters itself
  cleanup.add(listen(channel, "message", () => cleanup.add(after(pace.heirless, look))));
  cleanup.add(listen(window, "pagehide", () => channel.postMessage("closed")));
  return () => cleanup.run();
}

/**
 * Sends what earlier pages left. Each letter belongs to one page, which alone sends it; when that page has ended, the
 * next one in its tab takes its letters, else any other tab.
 */
export function inheritLetters(): () => void {
  const before = takePredecessor();
  const cleanup = new Cleanup();
  const watched = new Set([pageId]);
  let isOver = false;

  const lookAgain = (page: string) => void watched.delete(page);
  const follow = async (page: string) => {
    if (await inherit(page)) return;
    await whenPageEnds(page);
    if (page === before) await inherit(page);
    else if (!isOver)
      cleanup.add(after(pace.heirless, () => void inherit(page).catch(() => lookAgain(page))));
  };
  const lookAround = async () => {
    findCarriers();
    const left = new Set([...findNotePages(), ...(await findLetterPages())]);
    const pages = [...left].filter((page) => !watched.has(page) && !isOver);
    const following = pages.map((page) => {
      watched.add(page);
      const followed = follow(page).catch(() => lookAgain(page));
      return page === before ? followed : null;
    });
    await Promise.all(following);
  };
  void lookAround().finally(() => gate.set(true));
  cleanup.add(hearOfClosedTabs(() => void lookAround()));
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
