import { useEffect, useState } from "react";

const NEAR_PX = 100;

/** Whether the element is on the screen or close to it: animations farther away needn't run. */
export function useIsNear(element: HTMLElement | null): boolean {
  const [isNear, setNear] = useState(typeof IntersectionObserver === "undefined");
  useEffect(() => {
    if (!element || typeof IntersectionObserver === "undefined") return;
    const observer = new IntersectionObserver((entries) => setNear(entries.at(-1)?.isIntersecting ?? false), {
      rootMargin: `${NEAR_PX}px`,
    });
    observer.observe(element);
    return () => observer.disconnect();
  }, [element]);
  return isNear;
}
