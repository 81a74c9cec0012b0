import { isVideoFile } from "@/components/content/attachments";
import type { WindowState } from "@/components/conversation/state";
import { saveFileToDevice } from "@/platform/files";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { signedMediaUrl } from "@/server/media";
import type { Row } from "@/stores/conversation";
import { readRow } from "./reading";

/** Signs the reference and hands the file to the device, which says how that went. */
export async function saveMedia(raw: string, name: string): Promise<void> {
  try {
    await saveFileToDevice(await signedMediaUrl(raw), name);
  } catch {
    toast.error(translate("Не удалось скачать файл"));
  }
}

/** The file behind a message that shows a video, and what it will be called. */
export function videoFileOf({
  id,
  file_url,
  file_name,
  video_url,
}: Row): { raw: string; name: string } | null {
  const isFile = Boolean(file_url) && isVideoFile(file_name, file_url);
  const raw = isFile ? file_url : video_url;
  if (!raw) return null;
  return { raw, name: (isFile && file_name) || `video-${id.slice(0, 8)}.mp4` };
}

export async function saveVideo(state: WindowState, key: string): Promise<void> {
  const row = readRow(state, key);
  const file = row && videoFileOf(row);
  if (file) await saveMedia(file.raw, file.name);
}
