import { type RefObject, useLayoutEffect, useState } from "react";

/**
 * Publishes a header's height as --glass-h on its parent, so that what scrolls under the glass can start below it
 * ("under-header"). Takes the element or a ref to it.
 */
export function useGlassHeaderHeight(
  header: HTMLElement | RefObject<HTMLElement | null> | null,
  isEnabled = true,
): void {
  const [element, setElement] = useState<HTMLElement | null>(null);
  // after every render: a ref doesn't tell when it gets another element
  useLayoutEffect(() => setElement(header && "current" in header ? header.current : header));

  useLayoutEffect(() => {
    const parent = element?.parentElement;
    if (!isEnabled || !element || !parent) return;
    let published = -1;
    const publish = () => {
      const height = element.offsetHeight;
      if (height === published) return;
      published = height;
      parent.style.setProperty("--glass-h", `${height}px`);
    };
    publish();
    const observer = new ResizeObserver(publish);
    observer.observe(element);
    return () => {
      observer.disconnect();
      parent.style.removeProperty("--glass-h");
    };
  }, [element, isEnabled]);
}
