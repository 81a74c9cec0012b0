import type { MenuEntry } from "../host";

/** What other modules bring into the menus. */
export interface MenuParts {
  reportWindow: { open(): unknown; reloadMain(): unknown };
  /** Called for each new menu, since the entry's tick changes. */
  miniPlayer: { menuItem(): MenuEntry };
  translateClipboard(): unknown;
}
