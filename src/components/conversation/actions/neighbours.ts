import { secretOverlays } from "@/components/conversation/secret";
import { sheetOverlays } from "@/components/conversation/sheets";
import type { Overlay, WindowState } from "@/components/conversation/window";

/** What other folders open over the chat, by the names that it has there. */
export type Elsewhere =
  | { kind: "profile"; userId: string }
  | { kind: "report"; key: string }
  | {
      kind:
        | "add-people"
        | "create-secret-chat"
        | "encryption-key"
        | "group-settings"
        | "media"
        | "search"
        | "translation"
        | "wallpaper";
    };

const PARTS = { ...secretOverlays, ...sheetOverlays };

/** Nothing is offered that leads nowhere. */
export const existsElsewhere = (kind: Elsewhere["kind"]): boolean => Object.hasOwn(PARTS, kind);

export function openElsewhere(state: WindowState, overlay: Elsewhere): void {
  // the window's own list of kinds has those that exist
  if (existsElsewhere(overlay.kind)) state.open(overlay as unknown as Overlay);
}
