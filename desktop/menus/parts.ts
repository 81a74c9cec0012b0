import type { MenuEntry } from "../host";

/** What other modules bring into the menus. */
export interface MenuParts {
  reportWindow: { open(): unknown; reloadMain(): unknown };
  /** Its entry is asked for with each new menu. */
  miniPlayer: { menuItem(): MenuEntry };
  translateClipboard(): unknown;
}
