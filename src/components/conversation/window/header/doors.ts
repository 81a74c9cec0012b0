import type { MouseEvent } from "react";
import type { ChatParticipant } from "@/server/api/records";
import { hasOverlay } from "../OverlayHost";
import type { Overlay, WindowState } from "../state";

/** What the header leads to. Missing while there is nothing to open: then it has no control for it. */
export interface HeaderDoors {
  /** Hangs under the control that was pressed. */
  menu?: (event: MouseEvent) => void;
  profile?: () => void;
  group?: () => void;
  addPeople?: () => void;
}

export function doorsOf(state: WindowState, peer: ChatParticipant | null): HeaderDoors {
  const to = (kind: string, fields: object = {}) =>
    hasOverlay(kind) ? () => state.open({ kind, ...fields } as Overlay) : undefined;
  return {
    menu: hasOverlay("chat-menu")
      ? ({ currentTarget }) => {
          const { right, bottom } = currentTarget.getBoundingClientRect();
          to("chat-menu", { at: { x: right, y: bottom + 6 } })?.();
        }
      : undefined,
    profile: peer ? to("profile", { userId: peer.id }) : undefined,
    group: to("group-settings"),
    addPeople: to("add-people"),
  };
}
