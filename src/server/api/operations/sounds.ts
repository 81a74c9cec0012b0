/*
 * Reads, changes and creates sound packs. Single requests stand in `table`; creation is separate
 * because a long list takes several requests, which run one after another: the first brings the
 * pack whose id the later ones need. Sounds that were refused are counted along the way and
 * reported once at the end.
 */
import { translate } from "@/platform/i18n";
import { ApiError } from "@/server/http";
import { DELETE, GET, operations, POST, send } from "../operation";
import type { SoundPack, SoundPackReply } from "../records";

export interface SoundToAdd {
  file: Blob;
  title: string;
}

/** As many sounds as the server takes in one request. */
const SOUNDS_PER_REQUEST = 20;

const table = operations({
  getSoundPack: (id: string) => GET`/sounds/pack/${id}/`.gives<SoundPack>().or("Пак не найден"),
  /** Without a file the pack loses its cover. */
  setSoundPackCover: (id: string, file?: Blob | null) =>
    (file ? POST`/sounds/pack/${id}/cover/`.form({ file }) : DELETE`/sounds/pack/${id}/cover/`)
      .gives<SoundPack>()
      .errorOr("Не удалось сохранить обложку"),
  addSoundPack: (id: string) => POST`/sounds/pack/${id}/subscribe/`.or("Не удалось добавить пак"),
  removeSoundPack: (id: string) => DELETE`/sounds/pack/${id}/subscribe/`.or("Не удалось убрать пак"),
  listMySoundPacks: () => GET`/sounds/mine/`.lists<SoundPack>("packs").or(""),
  listAddedSoundPacks: () => GET`/sounds/added/`.lists<SoundPack>("packs").or("Не удалось загрузить паки"),
});

/**
 * Files and names are appended in pairs, so the nth name belongs to the nth file. Without
 * `packName` the field is left out, while an empty string is still sent.
 */
function soundsForm(items: readonly SoundToAdd[], packName?: string): FormData {
  const form = new FormData();
  if (packName !== undefined) form.append("pack_name", packName);
  for (const { file, title } of items) {
    form.append("files", file);
    form.append("names", title);
  }
  return form;
}

export const sounds = {
  ...table,

  /** Makes a pack of any number of sounds. Fails when some weren't taken; the error holds the pack then. */
  async createSoundPack(name: string, items: readonly SoundToAdd[]): Promise<SoundPack | undefined> {
    // Stands outside the `try` below: if this request fails, the whole call rejects and no further
    // batch is sent.
    const first = await send(
      POST`/sounds/pack/`
        .form(soundsForm(items.slice(0, SOUNDS_PER_REQUEST), name))
        .gives<SoundPackReply>()
        .errorOr("Не удалось создать пак"),
    );
    let { pack } = first;
    let failed = first.failed?.length ?? 0;
    // With 45 sounds the first request took 0 to 19; the loop sends 20 to 39, then 40 to 44.
    for (let at = SOUNDS_PER_REQUEST; at < items.length; at += SOUNDS_PER_REQUEST) {
      const batch = items.slice(at, at + SOUNDS_PER_REQUEST);
      try {
        const more = await send(
          POST`/sounds/pack/${pack?.id}/sounds/`.form(soundsForm(batch)).mayGive<SoundPackReply>(),
        );
        pack = more.pack ?? pack;
        failed += more.failed?.length ?? 0;
      } catch {
        // A batch that throws counts as failed in full, and the loop goes on with the next one.
        failed += batch.length;
      }
    }
    if (failed > 0) {
      const error = new ApiError(translate("Не обработано звуков: {n}", { n: failed }));
      error.pack = pack;
      throw error;
    }
    return pack;
  },
};
