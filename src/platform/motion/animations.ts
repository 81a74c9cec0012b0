/** How an opening chat enters over the chat list on narrow screens; in the order of the settings page. */
export const NAV_ANIMATIONS = ["classic", "slide", "depth", "lift", "sheet", "off"] as const;
export type NavAnimation = (typeof NAV_ANIMATIONS)[number];

/** Source texts: translated when shown. */
export const NAV_ANIMATION_LABELS: Readonly<Record<NavAnimation, string>> = {
  classic: "Обычные",
  slide: "Сдвиг",
  depth: "Глубина",
  lift: "Подъём",
  sheet: "Шторка",
  off: "Без анимации",
};

type TrialNavAnimation = "slide" | "depth" | "lift" | "sheet";

/** Offered to administrators only, or while one of them is chosen already. */
export const TRIAL_NAV_ANIMATIONS: ReadonlySet<NavAnimation> = new Set<TrialNavAnimation>([
  "slide",
  "depth",
  "lift",
  "sheet",
]);

/** The animated properties of a pane; a missing one keeps its resting value. */
export interface PaneState {
  transform?: string;
  opacity?: number;
}

export const RESTING_PANE: Readonly<Required<PaneState>> = { transform: "none", opacity: 1 };

export interface NavAnimationParams {
  ms: number;
  ease: string;
  /** Where the chat's pane comes from. */
  chat: PaneState;
  /** Where the list behind it ends. */
  list: PaneState;
  /** Opacity that the dimming layer over the list reaches. */
  dim: number;
  /** Closing runs the opening backwards, in this time and curve where they differ. */
  close?: { ms: number; ease: string };
  /** Whether a swipe from the left edge closes the chat. */
  swipe?: boolean;
}

export const NAV_ANIMATION_PARAMS: Readonly<Record<TrialNavAnimation, NavAnimationParams>> = {
  slide: {
    ms: 380,
    ease: "cubic-bezier(0.32, 0.72, 0, 1)",
    chat: { transform: "translateX(100%)" },
    list: { transform: "translateX(-30%)" },
    dim: 0.12,
    swipe: true,
  },
  depth: {
    ms: 300,
    ease: "cubic-bezier(0.2, 0, 0, 1)",
    chat: { opacity: 0 },
    list: { transform: "scale(0.92)", opacity: 0 },
    dim: 0,
  },
  lift: {
    ms: 320,
    ease: "cubic-bezier(0.05, 0.7, 0.1, 1)",
    chat: { transform: "translateY(12%)", opacity: 0 },
    list: {},
    dim: 0.15,
    close: { ms: 220, ease: "cubic-bezier(0.3, 0, 0.8, 0.15)" },
  },
  sheet: {
    ms: 420,
    ease: "cubic-bezier(0.32, 0.72, 0, 1)",
    chat: { transform: "translateY(100%)" },
    list: { transform: "scale(0.94)" },
    dim: 0.3,
  },
};

/** A swipe back starts this close to the left edge. */
export const SWIPE_EDGE_PX = 24;
/** How long an opening chat may take to fill before its animation starts anyway. */
export const FEED_READY_WAIT_MS = 450;
