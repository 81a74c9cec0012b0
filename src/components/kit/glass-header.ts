import { type RefObject, useLayoutEffect, useState } from "react";

/** The last header's height. Most are the same: a page that begins with it needn't be laid out twice. */
let usualHeight = 0;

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
    const publish = (height: number) => {
      if (height === published) return;
      published = height;
      parent.style.setProperty("--glass-h", `${height}px`);
    };
    const measure = () => {
      usualHeight = element.offsetHeight;
      publish(usualHeight);
    };
    if (usualHeight) publish(usualHeight);
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => {
      observer.disconnect();
      parent.style.removeProperty("--glass-h");
    };
  }, [element, isEnabled]);
}
