import { useEffect, useEffectEvent } from "react";
import type { WindowState } from "@/components/conversation/state";
import { every } from "@/platform/cleanup";
import { raise, type WindowEvents } from "@/platform/events";
import { useStore } from "@/platform/store";
import { loaderOf, refreshChat } from "@/stores/conversation";

/** For a parent that hears of changes before the window does. */
export interface WindowTriggers {
  /** Each new value loads new messages, unless `pingChatId` names another chat. */
  messagePing?: unknown;
  pingChatId?: string;
  /** Each new `at` shows the reactions. */
  reactionEvent?: WindowEvents["velk:reaction"];
}

export function useTriggers(
  { chatId, conversation }: WindowState,
  isActive: boolean,
  { messagePing, pingChatId, reactionEvent }: WindowTriggers,
): void {
  const ask = useEffectEvent(() => {
    if (messagePing === undefined || (pingChatId && pingChatId !== chatId)) return;
    void loaderOf(chatId).syncNewMessages();
    if (isActive) void refreshChat(conversation);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new value counts, whatever it is
  useEffect(() => ask(), [messagePing]);
  const at = reactionEvent?.at;
  const show = useEffectEvent(() => void (reactionEvent && raise("velk:reaction", reactionEvent)));
  // biome-ignore lint/correctness/useExhaustiveDependencies: as above
  useEffect(() => show(), [at]);
}

const ASK_AGAIN_MS = 3000;

/** Nothing can be written in a chat of unknown kind: asks the server until the kind is known. */
export function useKnownKind({ conversation }: WindowState, isActive: boolean): void {
  const isKnown = useStore(conversation.kind, (kind) => kind !== null);
  useEffect(() => {
    if (isActive && !isKnown) return every(ASK_AGAIN_MS, () => void refreshChat(conversation));
  }, [conversation, isActive, isKnown]);
}
