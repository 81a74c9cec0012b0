import { useEffect, useState } from "react";

const NEAR_PX = 100;

/** Whether the element can be seen, or soon will be: nothing else need move. */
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
