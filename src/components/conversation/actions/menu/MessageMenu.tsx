import { useEffect, useState } from "react";
import { flushSync } from "react-dom";
import { copyWords, rowId } from "@/components/conversation/row";
import type { OverlayProps, WindowState } from "@/components/conversation/state";
import { type LongPressMenuItem, PointerMenu } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { selectedTextIn } from "@/platform/selection";
import { useStore } from "@/platform/store";
import { authorOf } from "@/stores/conversation";
import { reactionKey } from "@/stores/settings";
import { perform } from "../doing/performing";
import { react } from "../doing/reacting";
import { useFocusReturn } from "../useFocusReturn";
import { messageActions, type Situation } from "./entries";
import { ACTION_ICONS } from "./icons";
import { MessageLongPressMenu } from "./MessageLongPressMenu";
import { situationOf } from "./situation";

const ICON_PX = 20;

/** The bubble of a message, as long as its row is drawn. */
function findBubble({ conversation }: WindowState, key: string): HTMLElement | null {
  const row = conversation.list.get()?.byKey.get(key);
  const element = row && document.getElementById(rowId(row));
  return element?.querySelector<HTMLElement>("[data-bubble]") ?? null;
}

/** The words of the message that were selected when its menu opened. */
function selectedWordsOf(state: WindowState, key: string): string {
  const texts = findBubble(state, key)?.querySelectorAll(".text-body") ?? [];
  return Array.from(texts, selectedTextIn).filter(Boolean).join("\n");
}

type MessageMenuProps = OverlayProps<"message-menu">;

/** What can be done with a message: at the pointer, or around the message that a finger has lifted. */
export default function MessageMenu(props: MessageMenuProps) {
  const { state, overlay } = props;
  const { key, at } = overlay;
  const { conversation } = state;
  const withKeyboard = useFocusReturn();
  // redraws with the message: once it is sent, the menu offers more
  useStore(conversation.list, (list) => list?.byKey.get(key));
  useStore(conversation.record);
  const situation = situationOf(state, key, at !== undefined);
  return situation && <Opened key={key} {...props} {...{ situation, withKeyboard }} />;
}

function Opened({
  state,
  overlay: { key, at },
  onClose,
  situation,
  withKeyboard,
}: MessageMenuProps & { situation: Situation; withKeyboard: boolean }) {
  const t = useT();
  const { message, ownId } = situation;
  const [anchor] = useState(() => (at ? null : findBubble(state, key)));
  const [selected] = useState(() => selectedWordsOf(state, key));
  const isHomeless = !at && !anchor;
  useEffect(() => {
    if (isHomeless) onClose();
  }, [isHomeless, onClose]);

  /** Closes the menu first, so that the message is back in its place when the action begins. */
  const closeThen = (act: () => void) => {
    flushSync(onClose);
    act();
  };
  const items = messageActions(situation).map(({ action, label }): LongPressMenuItem => {
    const Icon = ACTION_ICONS[action];
    return {
      label: t(label),
      icon: <Icon size={ICON_PX} />,
      danger: action === "deleteForAll",
      apart: !at && action === "select",
      onClick: () =>
        closeThen(() => (action === "copy" && selected ? copyWords(selected) : perform(state, key, action))),
    };
  });
  if (at) return <PointerMenu {...at} {...{ items, onClose, withKeyboard }} />;
  return (
    anchor && (
      <MessageLongPressMenu
        anchor={anchor}
        isOwn={authorOf(message) === ownId}
        items={items}
        mine={new Set(message.reactions?.filter(({ mine }) => mine).map(reactionKey))}
        onReact={(emoji) => closeThen(() => react(state, key, { key: emoji, emoji }))}
        onMoreReactions={() => closeThen(() => state.open({ kind: "reactions", key }))}
        onClose={onClose}
      />
    )
  );
}
