import { saveFileToDevice } from "@/platform/files";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { signedMediaUrl } from "@/server/media";
import { addTrackToMyMusic, type PlayerTrack } from "@/stores/player";

/** "Artist — Title.mp3", without what file systems refuse. */
export function trackFileName({ artist, title, raw }: Pick<PlayerTrack, "artist" | "title" | "raw">): string {
  const extension = raw.replace(/[?#].*$/, "").match(/\.[a-z\d]{2,5}$/i)?.[0] ?? ".mp3";
  const name = artist ? `${artist} — ${title}` : title;
  return name.replace(/[/\\:*?"<>|]+/g, "_") + extension;
}

export async function addToMyMusic(track: PlayerTrack): Promise<void> {
  try {
    const wasThere = await addTrackToMyMusic(track);
    toast.success(translate(wasThere ? "Уже в «Моей музыке»" : "Добавлено в «Мою музыку»"));
  } catch (error) {
    toast.error((error instanceof Error && error.message) || translate("Не удалось добавить"));
  }
}

export async function downloadTrack(track: PlayerTrack): Promise<void> {
  try {
    await saveFileToDevice(await signedMediaUrl(track.raw), trackFileName(track));
  } catch {
    toast.error(translate("Не удалось скачать файл"));
  }
}
