/*
 * Shares and removes packs for the screens that show them. Removal runs in a fixed order:
 * question, request, then news to the stores; the caller shows the success with tellRemoved and
 * decides where to go next.
 */
import { askConfirm } from "@/components/kit";
import { translate } from "@/platform/i18n";
import { shareEmojiPackLink, shareSoundPackLink, shareStickerPackLink, tellShared } from "@/platform/links";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { StickerPack } from "@/server/api/records";
import { tellPacksChanged } from "@/stores/stickers";
import { deleteQuestion } from "./texts";

/**
 * SharedPack takes its possible kinds from these keys, so a new kind is added here.
 */
const SHARE = { sticker: shareStickerPackLink, emoji: shareEmojiPackLink, sound: shareSoundPackLink };

interface SharedPack {
  id: string;
  name: string;
  kind?: keyof typeof SHARE;
}

export const sharePack = async ({ id, name, kind = "sticker" }: SharedPack): Promise<void> =>
  tellShared(await SHARE[kind](name, id));

type Removed = Pick<StickerPack, "id" | "name"> & { isOwn: boolean };

/** Asks, and takes the pack away: an own one from everybody, another from this user. True once it is gone. */
export async function removePack(
  { id, name, isOwn }: Removed,
  ownQuestion = deleteQuestion({ name }),
): Promise<boolean> {
  // Only an own pack uses ownQuestion; a caller's wording has no effect on a pack of somebody
  // else.
  const question = isOwn ? ownQuestion : translate("Убрать «{name}» из моих наборов?", { name });
  const ok = isOwn ? translate("Удалить") : translate("Убрать");
  if (!(await askConfirm(question, { ok, danger: isOwn }))) return false;
  try {
    await (isOwn ? api.deleteStickerPack(id) : api.unsaveStickerPack(id));
  } catch (error) {
    toastFailure(error, "Не получилось");
    return false;
  }
  // Reached only after the server has agreed, so a refused removal doesn't announce a change.
  tellPacksChanged(id);
  return true;
}

export const tellRemoved = (isOwn: boolean): string =>
  toast.success(isOwn ? translate("Набор удалён") : translate("Убрано из моих"));
