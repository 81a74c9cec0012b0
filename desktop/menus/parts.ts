import type { MenuEntry } from "../host";

/** What other modules bring into the menus. */
export interface MenuParts {
  report: { open(): void; reloadMain(): void };
  /** The mini player's entry, asked for with each new menu. */
  playerEntry(): MenuEntry;
  translateClipboard(): void;
}
