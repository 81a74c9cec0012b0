import { listen } from "@/platform/cleanup";

/** A ref: a mouse wheel, which only turns one way, moves this strip sideways. */
export const turnSideways = (strip: HTMLElement | null): (() => void) | undefined =>
  strip
    ? listen(
        strip,
        "wheel",
        (event: WheelEvent) => {
          if (event.deltaX || event.ctrlKey || strip.scrollWidth <= strip.clientWidth) return;
          event.preventDefault();
          strip.scrollLeft += event.deltaY;
        },
        { passive: false },
      )
    : undefined;
