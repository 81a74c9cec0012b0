/** Uploads out of the page's memory, one file after another: they last as long as the page does. */
import { after } from "@/platform/cleanup";
import { raise } from "@/platform/events";
import { translate } from "@/platform/i18n";
import { appLog, markBusy } from "@/platform/log";
import { ApiError, api } from "@/server/api";
import { isRefusedForGood } from "@/server/http";
import { addUploads, changeUpload, makeUpload, trackUploadQueue, type UploadItem } from "./items";
import { isMusicFile, MOST_ATTEMPTS, waitAfterMs } from "./rules";

const files = new Map<string, File>();
let isRunning = false;
let stopWaiting = () => {};
let isBusy = false;

export const hasFile = ({ id }: UploadItem): boolean => files.has(id);
export const dropFile = ({ id }: UploadItem): void => void files.delete(id);

const nextInLine = (): UploadItem | undefined =>
  trackUploadQueue.get().items.find((item) => item.status === "queued" && hasFile(item));

/** Keeps updates from reloading the page while files wait: they are in its memory only. */
function holdPage(): void {
  const isWanted = isRunning || nextInLine() !== undefined;
  if (isWanted !== isBusy) markBusy("upload", isWanted);
  isBusy = isWanted;
}

/** Queues the music among the files, in their order, and tells how much it was. */
export function enqueueTrackFiles(chosen: readonly File[], playlistId: string): number {
  const added = chosen.filter(isMusicFile).map((file) => {
    const item = makeUpload(file.name, playlistId);
    files.set(item.id, file);
    return item;
  });
  if (added.length > 0) {
    addUploads(added);
    runWebUploads();
  }
  return added.length;
}

/** Starts the queue now, without waiting for the next try's time. */
export function runWebUploads(): void {
  stopWaiting();
  if (!isRunning) void runUploadQueue();
}

async function runUploadQueue(): Promise<void> {
  isRunning = true;
  holdPage();
  try {
    // not while offline, or a tunnel would use up the attempts; the queue starts again with the network
    for (let item = nextInLine(); item && navigator.onLine; item = nextInLine()) {
      const waitMs = await attempt(item, files.get(item.id)!);
      if (waitMs === null) continue;
      stopWaiting = after(waitMs, runWebUploads);
      break;
    }
  } finally {
    isRunning = false;
    holdPage();
  }
}

/** One try of one file; gives how long to wait before the next, or null when this file is settled. */
async function attempt({ id, name, playlistId, attempts }: UploadItem, file: File): Promise<number | null> {
  const count = attempts + 1;
  changeUpload(id, { status: "uploading", progress: 0, attempts: count });
  try {
    await api.uploadTrack(file, playlistId, {
      clientId: id,
      onProgress: (percent) => changeUpload(id, { progress: Math.max(0, percent) }),
    });
  } catch (error) {
    const { status = 0, message = "" } = error instanceof ApiError ? error : {};
    if (isRefusedForGood(error) || count >= MOST_ATTEMPTS) {
      changeUpload(id, { status: "error", error: message || translate("Не удалось загрузить") });
      return null;
    }
    appLog.warn(`music upload: ${name} — повторю (${status || "сеть"})`);
    changeUpload(id, { status: "queued", progress: 0 });
    return waitAfterMs(count);
  }
  files.delete(id);
  changeUpload(id, { status: "done", progress: 100 });
  raise("velk:track-uploaded", { playlistId });
  return null;
}
