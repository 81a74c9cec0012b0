import { type RefCallback, useCallback, useEffect, useRef, useState } from "react";

/** Media that a scroll only passes by are not fetched. */
const DWELL_MS = 120;
/** A container's height above and below. */
const MARGIN = "100% 0%";

interface Watch {
  callback: () => void;
  isInside: boolean;
  timer?: ReturnType<typeof setTimeout>;
}

interface Watcher {
  observer: IntersectionObserver;
  watches: Map<Element, Watch>;
}

/** One observer for each scroll container; null stands for the viewport. */
const watchers = new Map<Element | null, Watcher>();

function scrollContainerOf(element: Element): Element | null {
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    if (/auto|scroll|overlay/.test(getComputedStyle(parent).overflowY)) return parent;
  }
  return null;
}

function forget(container: Element | null, element: Element): void {
  const watcher = watchers.get(container);
  const watch = watcher?.watches.get(element);
  if (!watcher || !watch) return;
  clearTimeout(watch.timer);
  watcher.watches.delete(element);
  watcher.observer.unobserve(element);
  if (watcher.watches.size > 0) return;
  watcher.observer.disconnect();
  watchers.delete(container);
}

function createWatcher(container: Element | null): Watcher {
  const watches = new Map<Element, Watch>();
  const observer = new IntersectionObserver(
    (reports) => {
      for (const { target, isIntersecting, boundingClientRect: box } of reports) {
        const watch = watches.get(target);
        if (!watch) continue;
        watch.isInside = isIntersecting && (box.width > 0 || box.height > 0);
        if (!watch.isInside || watch.timer !== undefined) continue;
        watch.timer = setTimeout(() => {
          watch.timer = undefined;
          if (!watch.isInside || watches.get(target) !== watch) return;
          forget(container, target);
          watch.callback();
        }, DWELL_MS);
      }
    },
    { root: container, rootMargin: MARGIN },
  );
  return { observer, watches };
}

/** Calls back once when the element has come near the visible part of its scroll container. Gives the way out. */
export function observeNearViewport(element: Element, callback: () => void): () => void {
  if (typeof IntersectionObserver === "undefined") {
    callback();
    return () => {};
  }
  const container = scrollContainerOf(element);
  forget(container, element);
  const watcher = watchers.get(container) ?? createWatcher(container);
  watchers.set(container, watcher);
  const watch: Watch = { callback, isInside: false };
  watcher.watches.set(element, watch);
  watcher.observer.observe(element);
  return () => {
    // the element may be watched for somebody else by now
    if (watchers.get(container)?.watches.get(element) === watch) forget(container, element);
  };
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
