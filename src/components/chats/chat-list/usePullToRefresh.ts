/*
 * Turns a one-finger downward drag on a scroller that stands at its top into a pull distance, and
 * calls the refresh callback when the finger lifts after a pull of at least 70 px. The touch
 * handlers keep the current pull in plain variables of the effect, since they are attached once
 * and would otherwise see old React state. `show` writes those variables and the state together,
 * and the component draws from the returned state.
 */
import { type RefObject, useEffect, useEffectEvent, useState } from "react";
import { Cleanup, listen } from "@/platform/cleanup";

const TRIGGER_PX = 70;
const MAX_PULL_PX = 110;
/** The list follows the finger more slowly than it moves: that is felt as weight. */
const WEIGHT = 2.2;

/**
 * Upward travel gives 0, 110 px of travel give about 50, and 300 px give 136 before the cap brings
 * them to 110.
 */
export const pullFor = (travel: number): number => Math.min(Math.max(0, travel) / WEIGHT, MAX_PULL_PX);
export const isEnoughToRefresh = (pull: number): boolean => pull >= TRIGGER_PX;

export interface Pull {
  /** How far the list is pulled down, in pixels. */
  pull: number;
  refreshing: boolean;
}

const REST: Pull = { pull: 0, refreshing: false };

/** Pulling a list down at its very top refreshes it. Never blocks scrolling. */
export function usePullToRefresh(
  area: RefObject<HTMLElement | null>,
  onRefresh: (() => Promise<unknown> | undefined) | undefined,
  enabled = true,
): Pull {
  const [state, setState] = useState(REST);
  const refresh = useEffectEvent(async () => onRefresh?.());

  useEffect(() => {
    const scroller = area.current;
    if (!enabled || !scroller) return;
    const cleanup = new Cleanup();
    let startY: number | null = null;
    let pull = 0;
    let isRefreshing = false;
    let isShown = true;

    const show = (next: Pull) => {
      pull = next.pull;
      isRefreshing = next.refreshing;
      if (isShown) setState(next);
    };
    const onStart = ({ touches }: TouchEvent) => {
      const isAtTop = scroller.scrollTop <= 0;
      startY = isAtTop && touches.length === 1 ? touches[0]!.clientY : null;
    };
    const onMove = ({ touches }: TouchEvent) => {
      if (startY === null || isRefreshing || !touches[0]) return;
      const next = pullFor(touches[0].clientY - startY);
      if (next !== pull) show({ pull: next, refreshing: false });
    };
    // A pull of 40 springs straight back. One of 90 settles at 70 while the refresh runs and goes
    // to rest when it ends, failed or not.
    const onEnd = async () => {
      if (startY === null) return;
      startY = null;
      if (isRefreshing) return;
      if (isEnoughToRefresh(pull)) {
        show({ pull: TRIGGER_PX, refreshing: true });
        await refresh().catch(() => {}); // `refresh` reports its own failures
      }
      if (pull > 0) show(REST);
    };

    cleanup.add(listen(scroller, "touchstart", onStart, { passive: true }));
    cleanup.add(listen(scroller, "touchmove", onMove, { passive: true }));
    cleanup.add(listen(scroller, "touchend", onEnd));
    cleanup.add(listen(scroller, "touchcancel", onEnd));
    // A refresh can outlive the effect; its last `show` must then leave the state alone.
    cleanup.add(() => {
      isShown = false;
    });
    return () => cleanup.run();
  }, [area, enabled]);

  return state;
}
