import { inTurn } from "@/platform/turns";
import { api, type GroupSettings } from "@/server/api";
import { acceptChange } from "@/stores/chats";

/** Changes the group for everybody; the window and the list follow at once. The newest change is answered last. */
export async function configure(chatId: string, settings: GroupSettings) {
  const { name, avatar_url, notify_sound, pet_limit } = await inTurn(`group ${chatId}`, () =>
    api.configureGroup(chatId, settings),
  );
  const changed = {
    ...(settings.name !== undefined && { name }),
    ...(settings.avatarUrl !== undefined && { avatar_url }),
    ...(settings.notifySoundId !== undefined && { notify_sound }),
    ...(settings.petLimit !== undefined && { pet_limit }),
  };
  acceptChange(chatId, changed);
  return changed;
}
