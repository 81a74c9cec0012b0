/*
 * Carries out the player's two actions on a track and reports by toast; failures are caught here,
 * so callers needn't handle a rejection.
 */
import { saveFileToDevice } from "@/platform/files";
import { translate } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { trackFileName } from "@/server/api";
import { signedMediaUrl } from "@/server/media";
import { addTrackToMyMusic, type PlayerTrack } from "@/stores/player";

export async function addToMyMusic(track: PlayerTrack): Promise<void> {
  try {
    const wasThere = await addTrackToMyMusic(track);
    // Adding a track twice is no failure, it only gets another message.
    toast.success(translate(wasThere ? "Уже в «Моей музыке»" : "Добавлено в «Мою музыку»"));
  } catch (error) {
    toastFailure(error, "Не удалось добавить");
  }
}

export async function downloadTrack({ artist, title, raw }: PlayerTrack): Promise<void> {
  // "Лина — Река", or the title alone when there is no artist.
  const name = artist ? `${artist} — ${title}` : title;
  try {
    await saveFileToDevice(await signedMediaUrl(raw), trackFileName(name, raw));
  } catch {
    toast.error(translate("Не удалось скачать файл"));
  }
}
