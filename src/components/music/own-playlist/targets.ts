import { type ForwardTarget, forwardTargets } from "@/components/sharing/chat-picker";
import { translate } from "@/platform/i18n";
import { createStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { Chat } from "@/server/api/records";
import { ownProfile } from "@/stores/profile";

/** The chats that music can be sent to, asked for once a visit; null until they are known. */
export const chatTargets = createStore<readonly Chat[] | null>(null);
let isLoading = false;

export async function loadChatTargets(): Promise<void> {
  if (chatTargets.get() || isLoading) return;
  isLoading = true;
  try {
    chatTargets.set(await api.getChats());
  } catch {
    // asked again with the next opening
    toast.error(translate("Не удалось загрузить чаты"));
  }
  isLoading = false;
}

/** Called when the page is left: the next visit loads the chats anew. */
export const forgetChatTargets = (): void => chatTargets.set(null);

export const targetsAmong = (chats: readonly Chat[]): ForwardTarget[] =>
  forwardTargets(
    chats.filter(({ kind }) => kind !== "wall"),
    ownProfile.get()?.id,
  );
