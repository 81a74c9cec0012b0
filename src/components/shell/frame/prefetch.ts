import type { LazyScreen } from "@/components/kit";
import { Cleanup, listen, whenIdle } from "@/platform/cleanup";
import { readStored, writeStored } from "@/platform/storage";

/** The build lists there what people may open; a client that isn't built has no such list. */
const LIST = "/ahead.json";
/** The client whose files are in the browser's cache already. */
const FETCHED_KEY = "velk:fetched";

/** Into the browser's cache, one after the other: all at once they would delay what somebody opens meanwhile. */
async function fetchFiles(isWanted: () => boolean): Promise<void> {
  // this script's own name changes with each file that it can open
  if (readStored(FETCHED_KEY) === import.meta.url) return;
  const read = async (path: string) => (await fetch(path, { priority: "low" })).text();
  try {
    for (const file of JSON.parse(await read(LIST)) as string[]) {
      if (!isWanted()) return;
      await read(`/${file}`);
    }
    writeStored(FETCHED_KEY, import.meta.url, "device");
  } catch {
    // only a head start: each part loads its own files when it is opened
  }
}

/**
 * Fetches what people may open while the page is idle, without running any of it: it opens at once then, and without a
 * network. Gives the undo.
 */
export function fetchAhead(): () => void {
  let isWanted = true;
  const stopWaiting = whenIdle(15_000, 6000, () => void fetchFiles(() => isWanted));
  return () => {
    isWanted = false;
    stopWaiting();
  };
}

/**
 * Loads a path's screens when the pointer or the focus reaches its link, so that their code is there at the press. Not
 * sooner: it would take memory all day. Gives the undo.
 */
export function prefetchMainRoutes(
  screens: Readonly<Record<string, ReadonlyArray<Pick<LazyScreen<never>, "prefetch">>>>,
): () => void {
  const cleanup = new Cleanup();
  const load = async ({ target }: Event) => {
    const link = target instanceof Element && target.closest("a[href]");
    // one after the other: the first is the one that is about to be opened
    if (link) for (const screen of screens[link.getAttribute("href") ?? ""] ?? []) await screen.prefetch();
  };
  for (const type of ["pointerover", "focusin"]) cleanup.add(listen(document, type, load, { passive: true }));
  return () => cleanup.run();
}
