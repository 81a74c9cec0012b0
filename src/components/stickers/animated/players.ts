import type { DotLottie } from "@lottiefiles/dotlottie-web";
import { Cleanup } from "@/platform/cleanup";
import type { LottiePlayer, LottieRenderer } from "@/platform/lottie";
import { joinClock } from "./clock";

/** An animation that plays in an element. */
export interface Playing {
  pause(): void;
  resume(): void;
  /** Removes the player; its last frame stays until `replacement` is there. */
  destroy(replacement?: Promise<unknown>): void;
}

export interface PlayOptions {
  loop: boolean;
  /** Without it the first frame stands. */
  autoplay: boolean;
  /** The first frame is to be seen. */
  onFrame(): void;
  /** A loop has ended, or the play of what doesn't loop. */
  onEnd?(): void;
  /** Its frames take so long that the page can do nothing else. */
  onSlow?(): void;
  /** It can't be shown. */
  onFailed(): void;
}

/** A busy machine has such frames now and then, but not one after the other. */
const SLOW_FRAME_MS = 100;
const MOST_SLOW_FRAMES = 5;

let canvasPlayer: Promise<typeof DotLottie> | undefined;

/** The fast one. When it can't be had once, nobody waits for it again. */
export function loadCanvasPlayer(): Promise<typeof DotLottie> {
  canvasPlayer ??= Promise.all([
    import("@lottiefiles/dotlottie-web"),
    import("@lottiefiles/dotlottie-web/dotlottie-player.wasm?url"),
  ]).then(async ([{ DotLottie }, { default: program }]) => {
    DotLottie.setWasmUrl(program); // else it comes from a public host
    await DotLottie.preload();
    return DotLottie;
  });
  return canvasPlayer;
}

/** More pixels nobody sees, but they cost time. */
export const pixelRatio = (): number => Math.min(2, globalThis.devicePixelRatio || 1);

/** Plays with the fast player. It only draws: when is for the one clock that all of them share. */
export function playInCanvas(
  Player: typeof DotLottie,
  element: HTMLElement,
  text: string,
  { loop, autoplay, onFrame, onEnd, onSlow, onFailed }: PlayOptions,
): Playing {
  const canvas = document.createElement("canvas");
  canvas.style.cssText = "display:block;width:100%;height:100%";
  element.append(canvas);
  // frames come from memory and go back there as posters: a canvas in the graphics card is slower at both
  canvas.getContext("2d", { willReadFrequently: true });
  const player = new Player({
    canvas,
    data: text,
    renderConfig: { devicePixelRatio: pixelRatio(), autoResize: false, freezeOnOffscreen: false },
  });
  let state: "starting" | "loading" | "shown" | "over" = "starting";
  let stop = () => {};
  /** Milliseconds played before the last pause. */
  let played = 0;
  let slowFrames = 0;

  const play = () => {
    const before = played;
    let begin: number | undefined;
    stop();
    stop = joinClock((now) => {
      begin ??= now;
      const length = Math.max(1, player.duration * 1000);
      const loops = Math.floor(played / length);
      played = before + now - begin;
      const isAtEnd = !loop && played >= length;
      const startedAt = performance.now();
      player.setFrame(isAtEnd ? player.totalFrames - 1 : ((played % length) / length) * player.totalFrames);
      slowFrames = performance.now() - startedAt > SLOW_FRAME_MS ? slowFrames + 1 : 0;
      if (slowFrames === MOST_SLOW_FRAMES) {
        stop();
        onSlow?.();
        return;
      }
      if (isAtEnd) stop();
      if (isAtEnd || Math.floor(played / length) > loops) onEnd?.();
    });
  };
  const show = () => {
    if (state !== "loading") return;
    state = "shown";
    onFrame();
    if (autoplay) play();
  };
  player.addEventListener("ready", () => {
    if (state === "over") player.destroy();
    else state = "loading";
  });
  // either event means that the first frame is drawn
  player.addEventListener("load", show);
  player.addEventListener("frame", show);
  player.addEventListener("loadError", () => state === "over" || onFailed());
  return {
    pause: () => stop(),
    resume: play,
    destroy(replacement) {
      // destroyed while it starts, the player would come to life afterwards: then "ready" does it
      if (state !== "starting") player.destroy();
      state = "over";
      stop();
      if (!replacement) {
        canvas.remove();
        return;
      }
      // takes no room any more, so that the next player can stand in the same place
      const { clientWidth, clientHeight } = canvas;
      canvas.style.cssText = `position:absolute;width:${clientWidth}px;height:${clientHeight}px`;
      void replacement.finally(() => canvas.remove());
    },
  };
}

export function playWithLottie(
  lottie: LottiePlayer,
  renderer: LottieRenderer,
  container: HTMLElement,
  text: string,
  { loop, autoplay, onFrame, onEnd }: PlayOptions,
): Playing {
  const animation = lottie.loadAnimation({
    container,
    renderer,
    loop,
    autoplay,
    animationData: JSON.parse(text),
  });
  const cleanup = new Cleanup();
  cleanup.add(() => animation.destroy());
  const show = () => {
    if (!autoplay) animation.goToAndStop(0, true);
    onFrame();
  };
  if (animation.isLoaded) show();
  else cleanup.add(animation.addEventListener("DOMLoaded", show));
  if (onEnd) cleanup.add(animation.addEventListener(loop ? "loopComplete" : "complete", onEnd));
  return {
    pause: () => animation.pause(),
    resume: () => animation.play(),
    destroy: () => cleanup.run(),
  };
}
