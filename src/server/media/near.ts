import { type RefCallback, useCallback, useEffect, useRef, useState } from "react";

/** Media that a scroll only passes by are not fetched. */
const DWELL_MS = 120;
/** A container's height above and below. */
const MARGIN = "100% 0%";

type Report = (isInside: boolean) => void;

interface Watcher {
  observer: IntersectionObserver;
  reports: Map<Element, Report>;
}

/** One observer for each scroll container; null stands for the viewport. */
const watchers = new Map<Element | null, Watcher>();

/** The nearest area around the element that scrolls up and down; null for the page itself. */
export function scrollContainerOf(element: Element): Element | null {
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    if (/auto|scroll|overlay/.test(getComputedStyle(parent).overflowY)) return parent;
  }
  return null;
}

function createWatcher(container: Element | null): Watcher {
  const reports = new Map<Element, Report>();
  const observer = new IntersectionObserver(
    (entries) => {
      for (const { target, isIntersecting, boundingClientRect: box } of entries) {
        reports.get(target)?.(isIntersecting && (box.width > 0 || box.height > 0));
      }
    },
    { root: container, rootMargin: MARGIN },
  );
  return { observer, reports };
}

/** Tells whether the element is near, now and with each change; a new watch of an element ends its last one. */
function watch(element: Element, report: Report): () => void {
  const container = scrollContainerOf(element);
  const watcher = watchers.get(container) ?? createWatcher(container);
  watchers.set(container, watcher);
  const { observer, reports } = watcher;
  // an observer reports at once only what it didn't observe yet
  observer.unobserve(element);
  reports.set(element, report);
  observer.observe(element);
  return () => {
    if (reports.get(element) !== report) return;
    reports.delete(element);
    observer.unobserve(element);
    if (reports.size > 0) return;
    observer.disconnect();
    watchers.delete(container);
  };
}

/** Calls back once when the element has come near the visible part of its scroll container. Gives the way out. */
export function observeNearViewport(element: Element, callback: () => void): () => void {
  if (typeof IntersectionObserver === "undefined") {
    callback();
    return () => {};
  }
  let isNear = false;
  let dwell: ReturnType<typeof setTimeout> | undefined;
  const cancel = () => {
    clearTimeout(dwell);
    stop();
  };
  const stop = watch(element, (isInside) => {
    isNear = isInside;
    if (!isInside) return;
    dwell ??= setTimeout(() => {
      dwell = undefined;
      if (!isNear) return;
      cancel();
      callback();
    }, DWELL_MS);
  });
  return cancel;
}

/** The element's ref, and whether it has ever been near: what was fetched once stays. */
export function useNearViewport(): [attach: RefCallback<Element>, near: boolean] {
  const [near, setNear] = useState(false);
  const cancel = useRef(() => {});
  const attach = useCallback((element: Element | null) => {
    cancel.current();
    cancel.current = element ? observeNearViewport(element, () => setNear(true)) : () => {};
  }, []);
  useEffect(() => () => cancel.current(), []);
  return [attach, near];
}

/** The same for what is too dear to keep, such as players: false again when the element is far away. */
export function useWhileNear(): [attach: RefCallback<Element>, near: boolean] {
  const [element, attach] = useState<Element | null>(null);
  const [near, setNear] = useState(false);
  useEffect(() => {
    if (!element) return;
    if (!near) return observeNearViewport(element, () => setNear(true));
    if (typeof IntersectionObserver === "undefined") return;
    return watch(element, (isInside) => {
      if (!isInside) setNear(false);
    });
  }, [element, near]);
  return [attach, near];
}
