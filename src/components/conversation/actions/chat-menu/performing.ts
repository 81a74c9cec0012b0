/*
 * Carries out the picked entry of a chat's menu: it opens another overlay in the same window,
 * starts a call or navigates to a page. The pet is excluded from the table's type, so callers have
 * to deal with it before they come here.
 */
import type { WindowState } from "@/components/conversation/state";
import { navigate } from "@/platform/links";
import { startCall } from "@/stores/calls";
import { findChat, peerOf } from "@/stores/chats";
import { ownProfile } from "@/stores/profile";
import { openUserProfile } from "../doing/people";
import type { ChatAction } from "./entries";

/**
 * Does nothing in a chat without a peer, and openUserProfile opens nothing for the user's own id.
 */
function openPeer(state: WindowState): void {
  const peer = peerOf(findChat(state.chatId), ownProfile.get()?.id ?? "");
  if (peer) openUserProfile(state, peer.id);
}

/** What each entry of a chat's menu does. */
const DEEDS: Record<Exclude<ChatAction, "pet">, (state: WindowState) => void> = {
  profile: openPeer,
  groupSettings: (state) => state.open({ kind: "group-settings" }),
  search: (state) => state.open({ kind: "search" }),
  call: ({ chatId }) => startCall(chatId),
  addPeople: (state) => state.open({ kind: "add-people" }),
  media: (state) => state.open({ kind: "media" }),
  wallpaper: (state) => state.open({ kind: "wallpaper" }),
  key: (state) => state.open({ kind: "encryption-key" }),
  translation: (state) => state.open({ kind: "translation" }),
  // The id is encoded so that a character such as & can't cut the query short.
  moveKey: ({ chatId }) => navigate(`/profile/secret-transfer?give=1&chat=${encodeURIComponent(chatId)}`),
  secretChat: (state) => state.open({ kind: "create-secret-chat" }),
};

export const performOnChat = (state: WindowState, action: keyof typeof DEEDS): void => DEEDS[action](state);
