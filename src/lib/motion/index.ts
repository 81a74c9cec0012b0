// Placeholder until the motion settings are built: the door's names and types stand.
export const NAV_ANIMATIONS = ["classic", "slide", "depth", "lift", "sheet", "off"] as const;
export type NavAnimation = (typeof NAV_ANIMATIONS)[number];
export const isMotionEnabled = (): boolean => true;
export const setMotionEnabled = (_on: boolean): void => {};
export const prefersReducedMotion = (): boolean => false;
export const isMotionReduced = (): boolean => false;
export const getNavAnimation = (): NavAnimation => "classic";
export const setNavAnimation = (_mode: NavAnimation): void => {};
export const effectiveNavAnimation = (): NavAnimation => "classic";
export const applyNavAnimationAttribute = (): void => {};
