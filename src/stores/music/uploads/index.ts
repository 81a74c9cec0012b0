/** Music files on their way into playlists, whatever screen is shown. */
import { listen } from "@/platform/cleanup";
import { useStore } from "@/platform/store";
import { changeUpload, isFinished, trackUploadQueue, type UploadQueue } from "./items";
import { followNativeUploads, forgetJobs, hasPath, retryNativeNow, startNativeUpload } from "./phone";
import { dropFile, hasFile, runWebUploads } from "./web";

export type { UploadItem } from "./items";
export { pickAndUploadNative } from "./phone";
export { enqueueTrackFiles } from "./web";

/** Every percent of every file changes it: for the queue's own panel only. */
export const useUploadQueue = (): UploadQueue => useStore(trackUploadQueue);

function kickUploadQueue(): void {
  runWebUploads();
  retryNativeNow();
}

/** Gives what has failed as many attempts as at first. */
export function retryFailedUploads(): void {
  const failed = trackUploadQueue
    .get()
    .items.filter((item) => item.status === "error" && (hasFile(item) || hasPath(item)));
  for (const { id } of failed) changeUpload(id, { status: "queued", attempts: 0, error: undefined });
  for (const item of failed) if (hasPath(item)) void startNativeUpload(item.id);
  kickUploadQueue();
}

/** Takes out what is done or given up. */
export function clearFinishedUploads(): void {
  const finished = trackUploadQueue.get().items.filter(isFinished);
  finished.forEach(dropFile);
  forgetJobs(finished);
  trackUploadQueue.set((queue) => ({ ...queue, items: queue.items.filter((item) => !isFinished(item)) }));
}

if (typeof document !== "undefined") {
  listen(window, "online", kickUploadQueue);
  listen(document, "visibilitychange", () => {
    if (document.visibilityState === "visible") kickUploadQueue();
  });
  followNativeUploads();
}
