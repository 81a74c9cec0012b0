import { createStore } from "@/platform/store";

/** One file on its way into a playlist. */
export interface UploadItem {
  /** The same in every attempt, so that none makes a second track. */
  id: string;
  name: string;
  /** Empty for the default playlist. */
  playlistId: string;
  /** "queued" waits for its turn, or for the next attempt. */
  status: "queued" | "uploading" | "done" | "error";
  /** Percent of the running attempt. */
  progress: number;
  /** Attempts that have begun. */
  attempts: number;
  /** Why it was given up, for the user. */
  error?: string;
}

export interface UploadQueue {
  items: readonly UploadItem[];
  /** A phone copies what was picked; that takes a while. */
  preparing: boolean;
}

export const trackUploadQueue = createStore<UploadQueue>({ items: [], preparing: false });

export const findUpload = (id: string): UploadItem | undefined =>
  trackUploadQueue.get().items.find((item) => item.id === id);

export const addUploads = (added: readonly UploadItem[]): void =>
  trackUploadQueue.set((queue) => ({ ...queue, items: [...queue.items, ...added] }));

export const changeUpload = (id: string, fields: Partial<UploadItem>): void =>
  trackUploadQueue.set((queue) => ({
    ...queue,
    items: queue.items.map((item) => (item.id === id ? { ...item, ...fields } : item)),
  }));

export const isFinished = ({ status }: UploadItem): boolean => status === "done" || status === "error";

/** Ids sort by their time. */
const newUploadId = (): string => `t${Date.now().toString(36)}${Math.random().toString(36).slice(2, 10)}`;

export const makeUpload = (name: string, playlistId: string): UploadItem => ({
  id: newUploadId(),
  name,
  playlistId,
  status: "queued",
  progress: 0,
  attempts: 0,
});
