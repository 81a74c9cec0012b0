import type { WindowState } from "@/components/conversation/state";
import { navigate } from "@/platform/links";
import { ownProfile } from "@/stores/profile";
import { readRow } from "./reading";

/** Opens a person's card, except the user's own. */
export function openUserProfile(state: WindowState, userId: string): void {
  if (userId !== ownProfile.get()?.id) state.open({ kind: "profile", userId });
}

/** Where a message was forwarded from: its channel, else the person who wrote it. */
export function openForwardOrigin(state: WindowState, key: string): void {
  const { forwarded_chat: channel, forwarded_from: person } = readRow(state, key) ?? {};
  if (channel) {
    navigate("/chat", { state: { chatId: channel.id, kind: "channel", title: channel.name } });
  } else if (person) openUserProfile(state, person.id);
}
