import { whenIdle } from "@/platform/cleanup";

/** The build lists the files there; a client that isn't built has no such list. */
const LIST = "/ahead.json";

/** Into the browser's cache, one after the other: all at once they would hold up whoever presses something. */
async function fetchFiles(isWanted: () => boolean): Promise<void> {
  const read = async (path: string) => (await fetch(path, { priority: "low" })).text();
  try {
    for (const file of JSON.parse(await read(LIST)) as string[]) {
      if (!isWanted()) return;
      await read(`/${file}`);
    }
  } catch {
    // each screen fetches what it lacks
  }
}

/** Fetches the screens that people open most while the page is idle, without showing them; gives the undo. */
export function prefetchMainRoutes(): () => void {
  let isWanted = true;
  const stopWaiting = whenIdle(15_000, 6000, () => void fetchFiles(() => isWanted));
  return () => {
    isWanted = false;
    stopWaiting();
  };
}
