import type { WindowState } from "../state";

/** What the header leads to. Missing while there is nothing to open: then it has no control for it. */
export interface HeaderDoors {
  menu?: () => void;
  profile?: () => void;
  group?: () => void;
  addPeople?: () => void;
}

export const doorsOf = (_: WindowState): HeaderDoors => ({});
