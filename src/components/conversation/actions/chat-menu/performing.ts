import type { WindowState } from "@/components/conversation/window";
import { navigate } from "@/platform/links";
import { findChat, ownProfile, peerOf } from "@/stores/chats";
import { openUserProfile } from "../doing/people";
import { type Elsewhere, existsElsewhere, openElsewhere } from "../neighbours";
import type { ChatAction } from "./entries";

/** What each entry of a chat's menu opens; null for what comes with the calls. */
const OPENS: Record<Exclude<ChatAction, "moveKey">, Elsewhere["kind"] | null> = {
  profile: "profile",
  groupSettings: "group-settings",
  search: "search",
  call: null,
  addPeople: "add-people",
  media: "media",
  wallpaper: "wallpaper",
  key: "encryption-key",
  translation: "translation",
  secretChat: "create-secret-chat",
};

/** Entries whose Parts aren't there yet: they aren't offered. */
export const MISSING: ReadonlySet<ChatAction> = new Set(
  (Object.keys(OPENS) as Array<keyof typeof OPENS>).filter((action) => {
    const kind = OPENS[action];
    return !kind || !existsElsewhere(kind);
  }),
);

export function performOnChat(state: WindowState, action: ChatAction): void {
  const { chatId } = state;
  if (action === "moveKey") {
    navigate(`/profile/secret-transfer?give=1&chat=${encodeURIComponent(chatId)}`);
  } else if (action === "profile") {
    const peer = peerOf(findChat(chatId), ownProfile.get()?.id ?? "");
    if (peer) openUserProfile(state, peer.id);
  } else {
    const kind = OPENS[action];
    if (kind) openElsewhere(state, { kind } as Elsewhere);
  }
}
