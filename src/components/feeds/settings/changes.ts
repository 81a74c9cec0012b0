/*
 * Carries out the changes made in the channel settings: each calls the server, keeps the feed's
 * channel record in step and reports by toast. Muting and the sound are patched before the request
 * and put back on failure; the other changes reach the record only after the server has accepted
 * them. Leaving and deleting return whether they were done, so the sheet knows whether to close.
 */
import { askConfirm, isAnimatedMedia } from "@/components/kit";
import { raise } from "@/platform/events";
import { translate } from "@/platform/i18n";
import { shareChannelLink, tellShared } from "@/platform/links";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { ChannelRecord, NotificationSound } from "@/server/api/records";
import { acceptChange } from "@/stores/chats";
import type { Feed } from "@/stores/feeds";

/** What one does to a channel: each tells its outcome, and true when it was done. */

export const shareOutside = async (channel: ChannelRecord): Promise<void> =>
  tellShared(await shareChannelLink(channel));

/**
 * Expects muted to differ from the present state, because a failure restores the opposite value.
 */
export async function setMuted({ chatId, patchChannel }: Feed, muted: boolean): Promise<void> {
  patchChannel({ muted });
  try {
    await api.muteChannel(chatId, muted);
  } catch {
    patchChannel({ muted: !muted });
    toast.error(translate("Не удалось сохранить"));
    return;
  }
  // the chat list decides about sounds, and would learn of the change later
  acceptChange(chatId, { muted, muted_until: null });
  // Reached only after the server has accepted, so listeners never hear of a change that was taken
  // back.
  raise("velk:chat-muted", { chatId, muted, muted_until: null });
  toast.success(translate(muted ? "Уведомления выключены" : "Уведомления включены"));
}

export async function setPicture({ chatId, patchChannel }: Feed, file: File): Promise<void> {
  try {
    // Upload comes first, as the channel is given the resulting address; if either step fails, the
    // record keeps its old picture.
    const { file_url } = isAnimatedMedia(file)
      ? await api.uploadAnimatedAvatar(file)
      : await api.uploadFile(file, null, undefined, true);
    patchChannel(await api.updateChannel(chatId, { avatar_url: file_url }));
    toast.success(translate("Аватар обновлён"));
  } catch (error) {
    toastFailure(error, "Не удалось загрузить аватар");
  }
}

export async function removePicture({ chatId, patchChannel }: Feed): Promise<void> {
  try {
    // The null comes after the answer's fields and wins over them, so the picture goes whatever
    // address the answer holds.
    patchChannel({ ...(await api.updateChannel(chatId, { avatar_url: null })), avatar_url: null });
    toast.success(translate("Аватар убран"));
  } catch (error) {
    toastFailure(error, "Не получилось");
  }
}

export async function setSound(
  { chatId, channel, patchChannel }: Feed,
  sound: NotificationSound | null,
): Promise<void> {
  // Taken before the patch, which would otherwise overwrite the value needed to undo it.
  const before = channel.get()?.notify_sound ?? null;
  patchChannel({ notify_sound: sound });
  try {
    await api.updateChannel(chatId, { notify_sound_id: sound?.id ?? null });
    toast.success(
      sound ? translate("Подписчики услышат «{name}»", { name: sound.name }) : translate("Обычный звук"),
    );
  } catch {
    patchChannel({ notify_sound: before });
    toast.error(translate("Не удалось сохранить"));
  }
}

export type ChannelForm = Required<
  Pick<ChannelRecord, "name" | "description" | "sign_posts" | "comments_enabled">
>;

export async function saveForm({ chatId, patchChannel }: Feed, form: ChannelForm): Promise<void> {
  try {
    // Only the name is trimmed; the description is sent as typed.
    patchChannel(await api.updateChannel(chatId, { ...form, name: form.name.trim() }));
    toast.success(translate("Сохранено"));
  } catch (error) {
    toastFailure(error, "Ошибка");
  }
}

export async function leaveChannel({ chatId, channel, patchChannel }: Feed): Promise<boolean> {
  try {
    await api.leaveChannel(chatId);
  } catch {
    toast.error(translate("Ошибка"));
    return false;
  }
  // Read after the request, so the count is the latest one held.
  const { my_role, subscribers_count = 0 } = channel.get() ?? {};
  // visitors can leave too, but weren't counted as subscribers
  const left = my_role ? 1 : 0;
  // A subscriber leaving 5 makes it 4, a visitor leaves it at 5, and a missing or zero count stays
  // 0.
  patchChannel({ my_role: null, subscribers_count: Math.max(0, subscribers_count - left) });
  return true;
}

/**
 * False means either declined or failed; only a failure shows a toast. The record itself is left
 * alone, and the caller acts on true.
 */
export async function deleteChannel({ chatId, channel }: Feed): Promise<boolean> {
  const name = channel.get()?.name ?? "";
  const question = translate("Удалить канал «{name}»? Это необратимо.", { name });
  if (!(await askConfirm(question, { ok: translate("Удалить") }))) return false;
  try {
    await api.deleteChannel(chatId);
    return true;
  } catch {
    toast.error(translate("Не удалось удалить"));
    return false;
  }
}
