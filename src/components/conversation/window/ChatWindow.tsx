/*
 * Puts one chat's window together and ties it to the stores while it is open. `OpenChat` creates
 * the window state once and hands it to the header, the feed, the bottom line and the overlays,
 * which work together through it. Its effects follow the conversation and, while the window is
 * active, report the open chat and the playing voice. `Room` is kept apart so that changes which
 * concern only the header don't reach the feed.
 */
import { memo, useEffect, useMemo, useRef, useState } from "react";
import { createRowActions, Deletions, SelectionFrame } from "@/components/conversation/actions";
import { Feed } from "@/components/conversation/feed";
import { FilmStage, RovContext } from "@/components/conversation/recording";
import { RowContext } from "@/components/conversation/row";
import { AcceptCard, RequestCard } from "@/components/conversation/secret";
import { createWindowState, type WindowState } from "@/components/conversation/state";
import { usePlayerTop } from "@/components/kit";
import { ChatWallpaper } from "@/components/media/wallpaper";
import { startAfterPaint } from "@/platform/after-paint";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { useBackAction, useNarrowScreen } from "@/platform/viewport";
import { sendActivity } from "@/stores/activity";
import { titleOf } from "@/stores/chats";
import {
  askAtOpening,
  followConversation,
  openSecretMessages,
  secretAccessOf,
  useChat,
  useFreshChat,
  useOwnId,
} from "@/stores/conversation";
import { useSoftStyle } from "@/stores/theme";
import type { ChatWindowProps } from ".";
import { BottomLine } from "./BottomLine";
import { EffectStage } from "./effects/EffectStage";
import { Header } from "./header/Header";
import { MediaMiniPlayer } from "./MediaMiniPlayer";
import { OverlayHost } from "./OverlayHost";
import { usePartsInTurn } from "./parts-in-turn";
import { followPlayingVoice, tellOpenChat } from "./playing-voice";
import { useKnownKind, useTriggers } from "./refreshing";
import { useSwipeBack } from "./swipe-back";

// Runs once, when this module is loaded, and thus before any window is drawn.
askAtOpening();

/** One chat, whole. Another chat is another window: nothing of the last one stays. */
export default function ChatWindow(props: ChatWindowProps) {
  // The key makes React discard the whole tree when the chat changes. The state in `OpenChat`
  // depends on that: it is created for the first `chatId` and doesn't follow a later one.
  return <OpenChat key={props.chatId} {...props} />;
}

/** A memo: the screen around it is drawn anew with each message. */
const OpenChat = memo(function OpenChat({
  chatId,
  title,
  active = true,
  onBack,
  onRov,
  ...triggers
}: ChatWindowProps) {
  const t = useT();
  const [state] = useState(() => createWindowState(chatId));
  const room = useRef<HTMLElement>(null);
  const name = t(titleOf(useChat(chatId), useOwnId(), title));
  const isNarrow = useNarrowScreen();
  const isSoft = useSoftStyle() && isNarrow;
  // Counts up how much may be drawn: from 1 the header, from 2 also the bottom line, from 3 also
  // the feed. The feed comes last although it stands between the other two.
  const parts = usePartsInTurn(active);

  useEffect(() => startAfterPaint(() => followConversation(chatId, active)), [chatId, active]);
  const isSecret = useStore(state.conversation.kind, (kind) => kind === "secret");
  // A chat whose kind is still unknown isn't treated as secret; the effect runs again once the
  // kind is known.
  useEffect(() => (isSecret ? openSecretMessages(chatId) : undefined), [chatId, isSecret]);
  useKnownKind(state, active);
  useInnerBack(state, active);
  useTriggers(state, active, triggers);
  useSwipeBack(onBack, active);
  usePlayerTop(room, active);
  useEffect(() => (active ? tellOpenChat(chatId) : undefined), [chatId, active]);
  useEffect(() => (active ? followPlayingVoice(chatId) : undefined), [chatId, active]);
  // There is nothing to do at the start, only at the end: "stop" goes out when the window becomes
  // inactive or is closed, so that a reported activity doesn't outlast it.
  useEffect(() => (active ? () => sendActivity(chatId, "stop") : undefined), [chatId, active]);

  // `BottomLine` looks for the nearest `section` around it to set the feed's room, so this element
  // can't simply become a `div`. Overlays and effects are mounted only while the window is active,
  // but the list of open overlays stays in the state and shows again afterwards.
  return (
    <section
      ref={room}
      aria-label={name}
      className="text-first relative isolate flex h-full flex-col bg-chat-canvas"
    >
      {parts > 0 && <Header state={state} title={name} isSoft={isSoft} onBack={onBack} />}
      {parts > 2 && <Room state={state} isActive={active} isSoft={isSoft} onBack={onBack} />}
      {parts > 1 && (
        <RovContext value={onRov}>
          <SelectionFrame state={state}>
            <BottomLine state={state} isActive={active} />
          </SelectionFrame>
        </RovContext>
      )}
      {active && <OverlayHost state={state} />}
      {active && <EffectStage state={state} />}
    </section>
  );
});

interface RoomProps {
  state: WindowState;
  isActive: boolean;
  isSoft: boolean;
  onBack?: () => void;
}

/** The feed with what lies behind it and over it. A memo: going online or offline redraws only the header. */
const Room = memo(function Room({ state, isActive, isSoft, onBack }: RoomProps) {
  const { chatId, conversation, marks } = state;
  const ownId = useOwnId();
  // Rows need some kind at once, so an unknown one is drawn as "direct". `BottomLine` passes the
  // unknown kind on to `lineFor` instead.
  const kind = useStore(conversation.kind) ?? "direct";
  // while the key is being looked up the messages count as readable: they open in a moment
  const hasKey = useStore(secretAccessOf(chatId).state, (access) => !access || access.key !== null);
  const hasPinned = useStore(conversation.record, (record) => Boolean(record?.pinned_message));
  const actions = useMemo(() => createRowActions(state), [state]);
  // Every row that reads this context is drawn again when the object's identity changes, memo or
  // not. It must therefore be replaced only when one of its values differs.
  const surroundings = useMemo(
    () => ({ actions, marks, ownId, kind, isSoft, hasKey }),
    [actions, marks, ownId, kind, isSoft, hasKey],
  );
  return (
    <div className="relative isolate flex min-h-0 flex-1 flex-col">
      <Wallpaper chatId={chatId} isActive={isActive} />
      <RowContext value={surroundings}>
        <Feed state={state} isActive={isActive} />
      </RowContext>
      <Deletions state={state} isActive={isActive} />
      <MediaMiniPlayer chatId={chatId} mint={isSoft} offset={hasPinned ? 48 : 0} />
      <RequestCard state={state} onBack={onBack} />
      {kind === "secret" && <AcceptCard state={state} />}
      <FilmStage state={state} />
    </div>
  );
});

/**
 * A component of its own, so that news about the chat's record redraws the wallpaper and not the
 * feed beside it.
 */
function Wallpaper({ chatId, isActive }: { chatId: string; isActive: boolean }) {
  return <ChatWallpaper info={useFreshChat(chatId)} isActive={isActive} />;
}

/** What doesn't lie over the chat closes in this order: the selection, the edit, the reply. */
function useInnerBack({ marks, composer, overlays }: WindowState, isActive: boolean): void {
  const isSelecting = useStore(marks, ({ selection }) => selection !== null);
  const isEditing = useStore(composer, ({ editing }) => editing !== null);
  const isReplying = useStore(composer, ({ replyTo }) => replyTo !== null);
  const isCovered = useStore(overlays, ({ length }) => length > 0);
  // Each step back closes one thing: with a selection and a reply both present, the first clears
  // the selection and the second the reply. While an overlay is open this action is off, so a step
  // back can't change something hidden beneath it.
  useBackAction(isActive && !isCovered && (isSelecting || isEditing || isReplying), () => {
    if (isSelecting) marks.set((held) => ({ ...held, selection: null }));
    else if (isEditing) composer.set((held) => ({ ...held, editing: null }));
    else composer.set((held) => ({ ...held, replyTo: null }));
  });
}
