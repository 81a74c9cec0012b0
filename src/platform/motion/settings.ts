import { raise } from "@/platform/events";
import { readStored, writeStored } from "@/platform/storage";
import { NAV_ANIMATIONS, type NavAnimation } from "./animations";

const MOTION_KEY = "velk:motion";
const ANIMATION_KEY = "velk:navanim";
/** Written by older versions: "1" meant "slide". */
const OLD_SLIDE_KEY = "velk:navslide";

/** The client's own switch; the boot splash reads the same key. */
export function isMotionEnabled(): boolean {
  return readStored(MOTION_KEY) !== "off";
}

export function setMotionEnabled(on: boolean): void {
  writeStored(MOTION_KEY, on ? "on" : "off", "device");
  applyNavAnimationAttribute();
  raise("velk:motion");
  raise("velk:navanim");
}

let reducedMotion: MediaQueryList | undefined;

/** The system's preference alone. */
export function prefersReducedMotion(): boolean {
  try {
    reducedMotion ??= window.matchMedia("(prefers-reduced-motion: reduce)");
    return reducedMotion.matches;
  } catch {
    return false;
  }
}

/** Either the system or the user of this client wants things to hold still. */
export function isMotionReduced(): boolean {
  return prefersReducedMotion() || !isMotionEnabled();
}

export function getNavAnimation(): NavAnimation {
  const stored = readStored(ANIMATION_KEY);
  const known = NAV_ANIMATIONS.find((mode) => mode === stored);
  return known ?? (readStored(OLD_SLIDE_KEY) === "1" ? "slide" : "classic");
}

export function setNavAnimation(mode: NavAnimation): void {
  writeStored(OLD_SLIDE_KEY, null);
  writeStored(ANIMATION_KEY, mode === "classic" ? null : mode, "device");
  applyNavAnimationAttribute();
  raise("velk:navanim");
}

export function effectiveNavAnimation(): NavAnimation {
  return isMotionReduced() ? "off" : getNavAnimation();
}

/**
 * Writes the switch into `data-motion` and `data-nav`. Themes write `data-nav` as well, so no style may depend on it:
 * styles with motion ask `data-motion` and the system's media query, those that move screens `data-screens` too.
 */
export function applyNavAnimationAttribute(): void {
  const isOn = isMotionEnabled();
  const root = document.documentElement;
  root.setAttribute("data-nav", isOn ? getNavAnimation() : "off");
  root.setAttribute("data-motion", isOn ? "on" : "off");
  root.setAttribute("data-screens", getNavAnimation());
}
