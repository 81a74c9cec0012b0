import { useEffect, useMemo, useState } from "react";
import { createRowActions, Deletions, SelectionFrame } from "@/components/conversation/actions";
import { Feed } from "@/components/conversation/feed";
import { FilmStage, RovContext } from "@/components/conversation/recording";
import { RowContext } from "@/components/conversation/row";
import { RequestCard } from "@/components/conversation/secret";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { useBackAction, useNarrowScreen } from "@/platform/viewport";
import { titleOf } from "@/stores/chats";
import { followConversation, useChat, useOwnId } from "@/stores/conversation";
import { useSoftStyle } from "@/stores/theme";
import type { ChatWindowProps } from ".";
import { BottomLine } from "./BottomLine";
import { Header } from "./Header";
import { OverlayHost } from "./OverlayHost";
import { createWindowState, type WindowState } from "./state";

/** One chat, whole. Another chat is another window: nothing of the last one stays. */
export default function ChatWindow(props: ChatWindowProps) {
  return <OpenChat key={props.chatId} {...props} />;
}

function OpenChat({ chatId, title, active = true, onBack, onRov }: ChatWindowProps) {
  const t = useT();
  const [state] = useState(() => createWindowState(chatId));
  const ownId = useOwnId();
  const name = t(titleOf(useChat(chatId), ownId, title));
  useEffect(() => followConversation(chatId, active), [chatId, active]);
  useInnerBack(state, active);

  const kind = useStore(state.conversation.kind) ?? "direct";
  const isNarrow = useNarrowScreen();
  const isSoft = useSoftStyle() && isNarrow;
  const actions = useMemo(() => createRowActions(state), [state]);
  const surroundings = useMemo(
    () => ({ actions, marks: state.marks, ownId, kind, isSoft }),
    [actions, state, ownId, kind, isSoft],
  );
  return (
    <section aria-label={name} className="relative flex h-full flex-col bg-chat-canvas">
      <Header chatId={chatId} title={name} onBack={onBack} />
      <div className="relative flex min-h-0 flex-1 flex-col">
        <RowContext value={surroundings}>
          <Feed state={state} isActive={active} />
        </RowContext>
        <Deletions state={state} isActive={active} />
        <RequestCard state={state} onBack={onBack} />
        <FilmStage state={state} />
      </div>
      <RovContext value={onRov}>
        <SelectionFrame state={state}>
          <BottomLine state={state} isActive={active} />
        </SelectionFrame>
      </RovContext>
      {active && <OverlayHost state={state} />}
    </section>
  );
}

/** What doesn't lie over the chat closes in this order: the selection, the edit, the reply. */
function useInnerBack({ marks, composer, overlays }: WindowState, isActive: boolean): void {
  const isSelecting = useStore(marks, ({ selection }) => selection !== null);
  const isEditing = useStore(composer, ({ editing }) => editing !== null);
  const isReplying = useStore(composer, ({ replyTo }) => replyTo !== null);
  const isCovered = useStore(overlays, ({ length }) => length > 0);
  useBackAction(isActive && !isCovered && (isSelecting || isEditing || isReplying), () => {
    if (isSelecting) marks.set((held) => ({ ...held, selection: null }));
    else if (isEditing) composer.set((held) => ({ ...held, editing: null }));
    else composer.set((held) => ({ ...held, replyTo: null }));
  });
}
