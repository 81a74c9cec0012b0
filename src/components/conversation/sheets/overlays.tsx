/*
 * Maps each kind of sheet that can open over a chat to the component that draws it. Small adapters
 * here take what a screen needs from the conversation state; the other sheets are loaded through
 * dynamic imports. The parts share that state, so one can open another, as the profile card opens
 * the search, or move the message feed.
 */
import { ChatSearchScreen } from "@/components/conversation/message-search";
import type { OverlayParts, OverlayProps, SheetOverlay } from "@/components/conversation/state";
import { ChatMediaGallery } from "@/components/media/gallery";
import { ChatWallpaperSheet } from "@/components/media/wallpaper";
import { UserProfileModal } from "@/components/people/card";
import { ReportSheet } from "@/components/people/report";
import { useT } from "@/platform/i18n";
import { lazySheet } from "@/platform/lazy";
import { startCall } from "@/stores/calls";
import { peerOf, titleOf } from "@/stores/chats";
import { refreshChat, useChat, useFreshChat, useOwnId } from "@/stores/conversation";

/** The peer's card knows the chat that one shares with them. */
function Profile({ state, overlay: { userId }, onClose }: OverlayProps<"profile">) {
  // Calling, jumping and searching concern this chat, so they are offered only for its other
  // person. Anybody else's card, such as that of a group member, gets just the user id and
  // onClose.
  const isPeer = peerOf(useChat(state.chatId), useOwnId())?.id === userId;
  // In a secret chat the peer's card still offers a call and jumps, but gets neither the chat id
  // nor the search.
  const isSecret = state.conversation.kind.get() === "secret";
  return (
    <UserProfileModal
      userId={userId}
      onClose={onClose}
      {...(isPeer && { onCall: () => startCall(state.chatId) })}
      {...(isPeer && { onJump: (messageId: string) => state.feed.current?.jumpToMessage(messageId) })}
      {...(isPeer && !isSecret && { chatId: state.chatId, onSearch: () => state.open({ kind: "search" }) })}
    />
  );
}

function Search({ state, onClose }: OverlayProps<"search">) {
  return (
    <ChatSearchScreen
      chatId={state.chatId}
      onClose={onClose}
      onPick={(messageId) => {
        // The feed is reached through a ref that may be empty; then the screen closes and no jump
        // follows.
        onClose();
        state.feed.current?.jumpToMessage(messageId);
      }}
    />
  );
}

function Media({ state, onClose }: OverlayProps<"media">) {
  const t = useT();
  const title = t(titleOf(useChat(state.chatId), useOwnId()));
  return (
    <ChatMediaGallery
      chatId={state.chatId}
      title={title}
      onClose={onClose}
      onJump={(messageId) => {
        onClose();
        state.feed.current?.jumpToMessage(messageId);
      }}
    />
  );
}

function Wallpaper({ state, onClose }: OverlayProps<"wallpaper">) {
  const chat = useFreshChat(state.chatId);
  // The wallpaper sheet needs a chat record, so nothing is drawn until there is one.
  if (!chat) return null;
  return (
    <ChatWallpaperSheet
      chat={chat}
      onClose={onClose}
      onChanged={() => void refreshChat(state.conversation)}
    />
  );
}

function ReportMessage({ state, overlay: { key }, onClose }: OverlayProps<"report">) {
  const t = useT();
  // The overlay names the message by its key in the list, while a report needs its id. Nothing is
  // shown if the list isn't there, the key is no longer in it or the message has no id.
  const id = state.conversation.list.get()?.byKey.get(key)?.id;
  if (!id) return null;
  return <ReportSheet target={{ type: "message", id }} title={t("Жалоба на сообщение")} onClose={onClose} />;
}

/**
 * The keys are the kinds passed to state.open. An import under lazySheet sits inside a function,
 * so loading this table doesn't load those sheets.
 */
export const sheetOverlays: OverlayParts<SheetOverlay> = {
  "group-settings": lazySheet(() => import("./group/GroupSettingsModal")),
  "add-people": lazySheet(() => import("./AddPeople")),
  profile: Profile,
  search: Search,
  media: Media,
  wallpaper: Wallpaper,
  translation: lazySheet(() => import("./Translation")),
  location: lazySheet(() => import("./GeoSheet")),
  schedule: lazySheet(() => import("./schedule/ScheduleText")),
  scheduled: lazySheet(() => import("./schedule/ScheduledMessagesSheet")),
  reschedule: lazySheet(() => import("./schedule/MoveScheduled")),
  report: ReportMessage,
};
