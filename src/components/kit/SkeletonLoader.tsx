import { type CSSProperties, useEffect, useRef, useState } from "react";
import { after, Cleanup } from "@/platform/cleanup";
import { type LottiePlayer, loadLottiePlayer } from "@/platform/lottie";
import { prefersReducedMotion } from "@/platform/motion";
import { classes } from "./classes";
import { recolorSkeleton } from "./skeleton-animation";

const MIN_SIDE_PX = 40;
const MAX_ANIMATION_PX = 120;
/** Most pictures come out of the cache sooner than this: for them neither player nor canvas is worth starting. */
const PATIENCE_MS = 120;

/** What stands where something is loading; any size. */
export function SkeletonLoader({ className, style }: { className?: string; style?: CSSProperties }) {
  const box = useRef<HTMLDivElement>(null);
  const [side, setSide] = useState(0);

  useEffect(() => {
    // an observer, since measuring here would lay out the chat once for each of its pictures
    const observer = new ResizeObserver(([entry]) => {
      if (entry) setSide(Math.min(entry.contentRect.width, entry.contentRect.height));
    });
    if (box.current) observer.observe(box.current);
    return () => observer.disconnect();
  }, []);

  return (
    <div ref={box} aria-hidden className={classes("shimmer", className)} style={style}>
      {side >= MIN_SIDE_PX && <SkeletonAnimation size={Math.min(MAX_ANIMATION_PX, Math.round(side * 0.8))} />}
    </div>
  );
}

function SkeletonAnimation({ size }: { size: number }) {
  const square = useRef<HTMLDivElement>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the canvas takes its size when the animation starts
  useEffect(() => {
    const container = square.current;
    if (!container) return;
    const cleanup = new Cleanup();
    let isWanted = true;
    const start = (lottie: LottiePlayer) => {
      if (!isWanted) return;
      const animation = lottie.loadAnimation({
        container,
        renderer: "canvas",
        loop: true,
        autoplay: false,
        animationData: recolorSkeleton(),
        rendererSettings: { clearCanvas: true },
      });
      animation.setSubframe(false);
      cleanup.add(() => animation.destroy());
      if (prefersReducedMotion()) return;
      if (typeof IntersectionObserver === "undefined") {
        animation.play();
        return;
      }
      const observer = new IntersectionObserver((entries) => {
        if (entries.at(-1)?.isIntersecting) animation.play();
        else animation.pause();
      });
      observer.observe(container);
      cleanup.add(() => observer.disconnect());
    };
    // without a player the shimmer alone stays
    cleanup.add(after(PATIENCE_MS, () => void loadLottiePlayer("canvas").then(start, () => {})));
    return () => {
      isWanted = false;
      cleanup.run();
    };
  }, [size]);

  return (
    <div className="absolute inset-0 grid place-items-center">
      <div ref={square} data-skeleton-animation style={{ width: size, height: size }} />
    </div>
  );
}
