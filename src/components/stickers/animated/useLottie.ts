import { type RefObject, useEffect, useRef, useState } from "react";
import { attachLottie } from "./attach";
import type { SlotOptions } from "./slot";

/** Plays an animation in the element with this ref, and tells whether it can't be shown. */
export function useLottie<T extends HTMLElement>(
  url: string,
  { loop, renderer }: Pick<SlotOptions, "loop" | "renderer">,
): [element: RefObject<T | null>, hasFailed: boolean] {
  const element = useRef<T>(null);
  const [failedUrl, setFailedUrl] = useState<string | null>(null);
  useEffect(() => {
    if (!element.current) return;
    return attachLottie(element.current, url, { loop, renderer, onError: () => setFailedUrl(url) });
  }, [url, loop, renderer]);
  return [element, failedUrl === url];
}
