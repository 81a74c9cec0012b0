import { type ForwardTarget, forwardTargets } from "@/components/sharing/chat-picker";
import { createStore } from "@/platform/store";
import { api } from "@/server/api";
import type { Chat } from "@/server/api/records";
import { ownProfile } from "@/stores/profile";

/** The chats that music can be sent to, asked for once a visit; null until there is an answer. */
export const chatTargets = createStore<readonly Chat[] | "failed" | null>(null);
let isLoading = false;

export async function loadChatTargets(): Promise<void> {
  if (isLoading || Array.isArray(chatTargets.get())) return;
  isLoading = true;
  chatTargets.set(null);
  chatTargets.set(await api.getChats().catch(() => "failed" as const));
  isLoading = false;
}

/** Called when the page is left: the next visit loads the chats anew. */
export const forgetChatTargets = (): void => chatTargets.set(null);

export const targetsAmong = (chats: readonly Chat[]): ForwardTarget[] =>
  forwardTargets(
    chats.filter(({ kind }) => kind !== "wall"),
    ownProfile.get()?.id,
  );
