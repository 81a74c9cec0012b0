/*
 * Tells a component whether to animate auras: the setting must allow it and motion must not be
 * reduced, which is read again at each "velk:motion".
 */
import { useSyncExternalStore } from "react";
import { on } from "@/platform/events";
import { isMotionReduced } from "@/platform/motion";
import { useSetting } from "@/stores/settings";

const onMotion = (redraw: () => void) => on("velk:motion", redraw);

/** Whether auras burn here or stand still. */
export function useBurning(): boolean {
  const isWanted = useSetting("aura_anim");
  const isReduced = useSyncExternalStore(onMotion, isMotionReduced);
  return isWanted && !isReduced;
}
