/** Music files on their way into playlists, whatever screen is shown. */
import { listen } from "@/platform/cleanup";
import { useStore } from "@/platform/store";
import { changeUpload, isFinished, type UploadQueue, uploadQueue } from "./items";
import { followNativeUploads, forgetJobs, hasPath, retryNativeNow, startNativeUpload } from "./phone";
import { dropFile, hasFile, runWebUploads } from "./web";

export type { UploadItem, UploadQueue } from "./items";
export { pickAndUploadNative } from "./phone";
export { enqueueTrackFiles } from "./web";

/** Every percent of every file changes it: for the queue's own panel only. */
export const useUploadQueue = (): UploadQueue => useStore(uploadQueue);

function kickUploadQueue(): void {
  runWebUploads();
  retryNativeNow();
}

/** Gives what has failed as many attempts as at first. */
export function retryFailedUploads(): void {
  const failed = uploadQueue
    .get()
    .items.filter((item) => item.status === "error" && (hasFile(item) || hasPath(item)));
  for (const { id } of failed) changeUpload(id, { status: "queued", attempts: 0, error: undefined });
  for (const item of failed) if (hasPath(item)) void startNativeUpload(item.id);
  kickUploadQueue();
}

/** Takes out what is done or given up. */
export function clearFinishedUploads(): void {
  const finished = uploadQueue.get().items.filter(isFinished);
  finished.forEach(dropFile);
  forgetJobs(finished);
  uploadQueue.set((queue) => ({ ...queue, items: queue.items.filter((item) => !isFinished(item)) }));
}

if (typeof document !== "undefined") {
  listen(window, "online", kickUploadQueue);
  listen(document, "visibilitychange", () => {
    if (document.visibilityState === "visible") kickUploadQueue();
  });
  followNativeUploads();
}
