import { createContext } from "react";
import type { WindowState } from "@/components/conversation/state";
import { useStore } from "@/platform/store";
import { RecordPress } from "./RecordPress";
import { keepUnfinished } from "./unfinished";

/** Shakes the other person's phone while on; the window says whether there is one. */
export const RovContext = createContext<((on: boolean) => void) | undefined>(undefined);

const presses = new WeakMap<WindowState, RecordPress>();

/** One for each window, shared by its buttons, its strip and its camera picture. */
export function pressOf(state: WindowState): RecordPress {
  const known = presses.get(state);
  if (known) return known;
  const press = new RecordPress();
  presses.set(state, press);
  keepUnfinished(state, press.recorder);
  return press;
}

/** The panel with the record buttons stands in the field's place. */
export const useIsRecordPanelOpen = (state: WindowState): boolean =>
  useStore(pressOf(state).state, ({ panelOpen }) => panelOpen);

/** True while a record button is held: it must stay under the finger, whatever is written meanwhile. */
export const useIsRecordPressed = (state: WindowState): boolean =>
  useStore(pressOf(state).state, ({ pressed }) => pressed);

/** Sends a locked recording; false when there is none. */
export const finishLockedRecording = (state: WindowState): boolean => pressOf(state).finishLockedRecording();
