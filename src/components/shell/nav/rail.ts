import { readStored, writeStored } from "@/platform/storage";
import { createStore, useStore } from "@/platform/store";

export const RAIL_POSITIONS = ["top", "middle", "bottom"] as const;
export type RailPosition = (typeof RAIL_POSITIONS)[number];

/** Translated when shown. */
export const RAIL_POSITION_LABELS: Readonly<Record<RailPosition, string>> = {
  top: "Сверху",
  middle: "По центру",
  bottom: "Снизу",
};

const POSITION_KEY = "velk:setting:rail_pos";

const isPosition = (text: string | null): text is RailPosition =>
  (RAIL_POSITIONS as readonly (string | null)[]).includes(text);

function storedPosition(): RailPosition {
  const stored = readStored(POSITION_KEY);
  return isPosition(stored) ? stored : "middle";
}

const position = createStore(storedPosition());

/** Where the rail's tabs sit. */
export const useRailPosition = (): RailPosition => useStore(position);

export function setRailPosition(next: RailPosition): void {
  writeStored(POSITION_KEY, next, "device");
  position.set(next);
}

const slotElement = createStore<HTMLElement | null>(null);
const hasCall = createStore(false);

/** The rail hands in the place that it keeps for a minimised call, and null when it goes. */
export const setRailSlotElement = (element: HTMLElement | null): void => slotElement.set(element);
/** The place for the minimised call; null while no rail is shown. */
export const useRailSlotElement = (): HTMLElement | null => useStore(slotElement);

/** The call host says whether its widget sits in the rail; the player makes room for it. */
export const setRailCallSlot = (on: boolean): void => hasCall.set(on);
export const useRailCallSlot = (): boolean => useStore(hasCall);
