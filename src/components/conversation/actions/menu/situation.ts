import type { WindowState } from "@/components/conversation/state";
import { findChat, groupRightsOf } from "@/stores/chats";
import { ownProfile } from "@/stores/profile";
import { isPinned } from "../doing/pinning";
import { albumOf, readRow } from "../doing/reading";
import type { Situation } from "./entries";

export const ownRights = ({ chatId, conversation }: WindowState): readonly string[] =>
  groupRightsOf(findChat(chatId) ?? conversation.record.get(), ownProfile.get()?.id ?? "");

/** null once the message has gone. */
export function situationOf(state: WindowState, key: string, isAtPointer: boolean): Situation | null {
  const message = readRow(state, key);
  if (!message) return null;
  return {
    message,
    album: albumOf(state, key),
    ownId: ownProfile.get()?.id ?? "",
    // a chat of unknown kind may be secret: nothing is offered that a secret chat forbids
    kind: state.conversation.kind.get() ?? "secret",
    rights: ownRights(state),
    isPinned: isPinned(state, key),
    untranslatedShown: state.marks.get().untranslatedShown,
    mayWrite: state.field.current !== null,
    isAtPointer,
  };
}
