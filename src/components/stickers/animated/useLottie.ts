import { type RefObject, useEffect, useRef, useState } from "react";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { attachLottie } from "./attach";
import type { SlotOptions } from "./slot";

/** Between two tries, doubled each time. */
const PAUSE_MS = { first: 3000, longest: 60_000 };

interface Failure {
  url: string;
  /** The file couldn't be fetched, which may work later. */
  mayCome: boolean;
}

/** Plays an animation in the element with this ref, and tells whether it can't be shown now. */
export function useLottie<T extends HTMLElement>(
  url: string,
  { loop, renderer }: Pick<SlotOptions, "loop" | "renderer">,
): [element: RefObject<T | null>, hasFailed: boolean] {
  const element = useRef<T>(null);
  const pauseMs = useRef(PAUSE_MS.first);
  const [failure, setFailure] = useState<Failure | null>(null);
  const hasFailed = failure?.url === url;
  const mayCome = hasFailed && failure.mayCome;
  useEffect(() => {
    if (!element.current || hasFailed) return;
    const onError = (isOnTheWay: boolean) => setFailure({ url, mayCome: isOnTheWay });
    return attachLottie(element.current, url, { loop, renderer, onError });
  }, [url, loop, renderer, hasFailed]);
  useEffect(() => {
    if (!mayCome) return;
    const cleanup = new Cleanup();
    const tryAgain = () => setFailure(null);
    cleanup.add(after(pauseMs.current, tryAgain));
    cleanup.add(listen(window, "online", tryAgain));
    cleanup.add(on("velk:socket-open", tryAgain));
    pauseMs.current = Math.min(2 * pauseMs.current, PAUSE_MS.longest);
    return () => cleanup.run();
  }, [mayCome]);
  return [element, hasFailed];
}
