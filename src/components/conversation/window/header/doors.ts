import type { MouseEvent } from "react";
import type { WindowState } from "@/components/conversation/state";
import type { ChatParticipant } from "@/server/api/records";
import { startCall } from "@/stores/calls";

/** What the header leads to. Missing while there is nothing to open: then it has no control for it. */
export interface HeaderDoors {
  /** Hangs under the control that was pressed. */
  menu: (event: MouseEvent) => void;
  profile?: () => void;
  group: () => void;
  addPeople: () => void;
  call: () => void;
}

export const doorsOf = (state: WindowState, peer: ChatParticipant | null): HeaderDoors => ({
  menu({ currentTarget }) {
    const { right, bottom } = currentTarget.getBoundingClientRect();
    state.open({ kind: "chat-menu", at: { x: right, y: bottom + 6 } });
  },
  profile: peer ? () => state.open({ kind: "profile", userId: peer.id }) : undefined,
  group: () => state.open({ kind: "group-settings" }),
  addPeople: () => state.open({ kind: "add-people" }),
  call: () => startCall(state.chatId),
});
