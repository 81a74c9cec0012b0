import { useSyncExternalStore } from "react";
import { listen } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { isMotionEnabled, prefersReducedMotion } from "./settings";

const watchSwitch = (redraw: () => void) => on("velk:motion", redraw);

/** The client's own switch. */
export const useMotionEnabled = (): boolean =>
  useSyncExternalStore(watchSwitch, isMotionEnabled, isMotionEnabled);

const watchSystem = (redraw: () => void) =>
  listen(window.matchMedia("(prefers-reduced-motion: reduce)"), "change", redraw);

/** The system's preference alone, which may change while somebody looks at it. */
export const usePrefersReducedMotion = (): boolean =>
  useSyncExternalStore(watchSystem, prefersReducedMotion, prefersReducedMotion);

/** Either the system or the user of this client wants things to hold still, also when they change their mind. */
export function useMotionReduced(): boolean {
  const isSystemStill = usePrefersReducedMotion();
  return !useMotionEnabled() || isSystemStill;
}
