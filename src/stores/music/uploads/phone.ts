/** Uploads that the phone app makes by itself, also while the client is away. It remembers its jobs. */
import { after } from "@/platform/cleanup";
import { raise } from "@/platform/events";
import { type NativePickedFile, type NativeUploadRecord, phonePlugin } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { appLog } from "@/platform/log";
import { getFreshAccessToken, uploadTargets } from "@/server/api";
import { forgetSharedReads, isFinalStatus } from "@/server/http";
import { beforeLeaving } from "@/server/session";
import { addUploads, changeUpload, findUpload, makeUpload, trackUploadQueue, type UploadItem } from "./items";
import { MOST_ATTEMPTS, trackUploadPath, waitAfterMs } from "./rules";

/** The path of each file on the phone. */
const paths = new Map<string, string>();
/** By upload: stops the timer for its next try. */
const waiting = new Map<string, () => void>();
let hasAnnounced = false;

export const hasPath = ({ id }: UploadItem): boolean => paths.has(id);

const setPreparing = (preparing: boolean) => trackUploadQueue.set((queue) => ({ ...queue, preparing }));

const forget = (ids: string[]): Promise<void> | undefined =>
  phonePlugin("MusicUpload")
    ?.forget({ ids })
    .catch(() => {});

/** Drops finished ones from the phone's memory too. */
export function forgetJobs(items: readonly UploadItem[]): void {
  const ids = items.filter(hasPath).map(({ id }) => id);
  for (const id of ids) paths.delete(id);
  if (ids.length > 0) void forget(ids);
}

/**
 * Lets the user pick files or a folder, and uploads the music in it. Gives the number of tracks; null when nothing was
 * picked.
 */
export async function pickAndUploadNative(playlistId: string, folder: boolean): Promise<number | null> {
  const plugin = phonePlugin("MusicUpload");
  if (!plugin) return null;
  hasAnnounced = false;
  let picked: NativePickedFile[];
  try {
    picked = (await plugin.pick({ folder })).files ?? [];
  } finally {
    setPreparing(false);
  }
  if (picked.length === 0) return hasAnnounced ? 0 : null;
  const added = picked.map(({ path, name }) => {
    const item = makeUpload(name, playlistId);
    paths.set(item.id, path);
    return item;
  });
  addUploads(added);
  for (const { id } of added) await startNativeUpload(id);
  return added.length;
}

export async function startNativeUpload(id: string): Promise<void> {
  waiting.get(id)?.();
  waiting.delete(id);
  const item = findUpload(id);
  if (!item) return;
  const path = paths.get(id);
  if (path === undefined) {
    // the phone has lost the file's path: without an end here the upload would wait for ever
    changeUpload(id, { status: "error", progress: 0, error: translate("Не удалось загрузить") });
    return;
  }
  changeUpload(id, { status: "queued", progress: 0, attempts: item.attempts + 1, error: undefined });
  try {
    await phonePlugin("MusicUpload")?.upload({
      id,
      path,
      name: item.name,
      urls: uploadTargets(trackUploadPath(item.playlistId)),
      token: (await getFreshAccessToken()) ?? "",
      fields: { client_id: id },
      meta: JSON.stringify({ playlistId: item.playlistId, path }),
    });
  } catch (error) {
    const reason = error instanceof Error ? error.message : "";
    changeUpload(id, { status: "error", error: translate(reason || "Не удалось загрузить") });
  }
}

/** Starts all uploads that wait for their next try. */
export function retryNativeNow(): void {
  for (const id of [...waiting.keys()]) void startNativeUpload(id);
}

function onNativeUploadProgress({ id, progress = 0 }: Partial<NativeUploadRecord>): void {
  const status = id && findUpload(id)?.status;
  if (!status || status === "done" || status === "error") return;
  changeUpload(id, { progress, status: progress > 0 ? "uploading" : "queued" });
}

function onNativeUploadDone({ id = "" }: Partial<NativeUploadRecord>): void {
  paths.delete(id);
  void forget([id]);
  const item = findUpload(id);
  if (!item || item.status === "done") return;
  changeUpload(id, { status: "done", progress: 100 });
  forgetSharedReads(); // the phone app uploaded, not the page: a shared reply from before would hide the new track
  raise("velk:track-uploaded", { playlistId: item.playlistId });
}

function failureText({ error, http }: Partial<NativeUploadRecord>): string {
  if (error) return translate(error);
  if (http === 413) return translate("Файл слишком большой для сервера");
  return http
    ? translate("Загрузка не удалась ({code})", { code: http })
    : translate("Сеть оборвала загрузку");
}

function onNativeUploadFailed(job: Partial<NativeUploadRecord>): void {
  const { id = "", http = 0 } = job;
  const item = findUpload(id);
  if (!item || item.status === "done") return;
  if (isFinalStatus(http) || item.attempts >= MOST_ATTEMPTS) {
    changeUpload(id, { status: "error", progress: 0, error: failureText(job) });
    return;
  }
  appLog.warn(`music upload (native): ${item.name} — повторю (${http || "сеть"})`);
  changeUpload(id, { status: "queued", progress: 0 });
  waiting.get(id)?.();
  waiting.set(
    id,
    after(waitAfterMs(item.attempts), () => void startNativeUpload(id)),
  );
}

function readMeta(meta: string | undefined): { playlistId?: string; path?: string } {
  try {
    return JSON.parse(meta ?? "") ?? {};
  } catch {
    return {};
  }
}

/** Shows the uploads of earlier runs again, as they stand now. */
async function restoreNativeUploads(): Promise<void> {
  const listed = await phonePlugin("MusicUpload")
    ?.list()
    .catch(() => null);
  const jobs = [...(listed?.items ?? [])].sort((one, other) => (one.id < other.id ? -1 : 1));
  const restored = jobs
    .filter(({ id }) => !findUpload(id))
    .map(({ id, name, meta }): UploadItem => {
      const { path, playlistId = "" } = readMeta(meta);
      if (path) paths.set(id, path);
      return { ...makeUpload(name || "track", playlistId), id, attempts: 1 };
    });
  if (restored.length > 0) addUploads(restored);
  for (const job of jobs) {
    if (job.status === "done") onNativeUploadDone(job);
    else if (job.status === "failed") onNativeUploadFailed(job);
    else onNativeUploadProgress(job);
  }
}

/** Follows the phone's uploads for as long as the client runs. */
export function followNativeUploads(): void {
  const plugin = phonePlugin("MusicUpload");
  if (!plugin) return;
  void plugin.addListener("progress", onNativeUploadProgress);
  void plugin.addListener("done", onNativeUploadDone);
  void plugin.addListener("failed", onNativeUploadFailed);
  void plugin.addListener("picking", () => {
    hasAnnounced = true;
    setPreparing(true);
  });
  void restoreNativeUploads();
  // the phone would go on uploading for an account that was left
  beforeLeaving(() => forget(trackUploadQueue.get().items.map(({ id }) => id)));
}
