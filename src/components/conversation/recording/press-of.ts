import { createContext } from "react";
import type { WindowState } from "@/components/conversation/state";
import { useStore } from "@/platform/store";
import { RecordPress } from "./RecordPress";
import { keepUnfinished } from "./unfinished";

/** Shakes the other person's phone while on; the window says whether there is one. */
export const RovContext = createContext<((on: boolean) => void) | undefined>(undefined);

const presses = new WeakMap<WindowState, RecordPress>();

/** One a window: its buttons, its strip and its camera picture show the same. */
export function pressOf(state: WindowState): RecordPress {
  const known = presses.get(state);
  if (known) return known;
  const press = new RecordPress();
  presses.set(state, press);
  keepUnfinished(state, press.recorder);
  return press;
}

/** The record buttons stand where one writes otherwise. */
export const useIsRecordPanelOpen = (state: WindowState): boolean =>
  useStore(pressOf(state).state, ({ panelOpen }) => panelOpen);

/** Whatever is written meanwhile, the button under the finger stays. */
export const useIsRecordPressed = (state: WindowState): boolean =>
  useStore(pressOf(state).state, ({ pressed }) => pressed);

/** For the send button: true when it had a locked recording to send. */
export const finishLockedRecording = (state: WindowState): boolean => pressOf(state).finishLockedRecording();
