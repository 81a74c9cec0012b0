export {
  FEED_READY_WAIT_MS,
  NAV_ANIMATION_LABELS,
  NAV_ANIMATION_PARAMS,
  NAV_ANIMATIONS,
  type NavAnimation,
  type NavAnimationParams,
  type PaneState,
  RESTING_PANE,
  SWIPE_EDGE_PX,
  TRIAL_NAV_ANIMATIONS,
} from "./animations";
export { useMotionEnabled, useMotionReduced, usePrefersReducedMotion } from "./hooks";
export {
  applyNavAnimationAttribute,
  effectiveNavAnimation,
  getNavAnimation,
  isMotionEnabled,
  isMotionReduced,
  prefersReducedMotion,
  setMotionEnabled,
  setNavAnimation,
} from "./settings";
