/*
 * Offers the full choice of reactions for one message and puts the picked one on it. The sheet
 * also gets a place to return to, built from the chat's kind and title.
 */
import type { OverlayProps } from "@/components/conversation/state";
import { ReactionSheet } from "@/components/stickers/reactions";
import { useT } from "@/platform/i18n";
import { titleOf } from "@/stores/chats";
import { useChat, useOwnId } from "@/stores/conversation";
import { react } from "../doing/reacting";

/** Every reaction for one message. */
export default function Reactions({ state, overlay: { key }, onClose }: OverlayProps<"reactions">) {
  const t = useT();
  const { chatId, conversation } = state;
  const title = t(titleOf(useChat(chatId), useOwnId()));
  const kind = conversation.kind.get();
  // Saved messages have a path of their own; other chats are told apart by the state that goes
  // with the path.
  const returnTo = kind === "saved" ? { path: "/saved" } : { path: "/chat", state: { chatId, kind, title } };
  return (
    <ReactionSheet
      open
      returnTo={returnTo}
      onClose={onClose}
      onPick={(_, pick) => {
        onClose();
        react(state, key, pick);
      }}
    />
  );
}
