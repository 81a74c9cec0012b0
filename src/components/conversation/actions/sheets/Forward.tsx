/*
 * Lets the reader pick chats for a set of messages and forwards them there with a comment. The
 * rows found for the keys give the title its number and the text for sharing outside, which isn't
 * offered when they hold no words.
 */
import { useState } from "react";
import type { OverlayProps } from "@/components/conversation/state";
import { ChatPickerSheet } from "@/components/sharing/chat-picker";
import { useT } from "@/platform/i18n";
import { sendingOnce } from "@/stores/forwarding";
import { forwardToPicked, sentRows, shareOutside } from "../doing/forwarding";

/** Asks where messages are to go, with a comment or outside the client. */
export default function Forward({ state, overlay, onClose }: OverlayProps<"forward">) {
  const t = useT();
  const { keys, isAlone } = overlay;
  // Made at the first drawing only: repeated sends from this sheet share the same one.
  const [sendOnce] = useState(sendingOnce);
  const rows = sentRows(state, keys);
  // Blank texts drop out: "Hi ", " " and "Yo" give "Hi" and "Yo" with an empty line between.
  const text = rows.flatMap(({ content }) => content?.trim() || []).join("\n\n");
  return (
    <ChatPickerSheet
      open
      title={rows.length > 1 ? t("Переслать {n}", { n: rows.length }) : t("Переслать")}
      text=""
      includeChannels
      excludeChatId={state.chatId}
      onClose={onClose}
      onSend={(targets, comment) => forwardToPicked(state, { keys, isAlone }, targets, comment, sendOnce)}
      onShareOutside={text ? () => void shareOutside(text) : undefined}
    />
  );
}
