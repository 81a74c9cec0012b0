import type { DotLottie } from "@lottiefiles/dotlottie-web";
import { loadLottiePlayer as loadCanvasBuild } from "@/components/kit";
import { Cleanup } from "@/platform/cleanup";

/** An animation that plays in an element. */
export interface Playing {
  pause(): void;
  resume(): void;
  /** Leaves nothing behind; the last frame stands until what takes its place is there. */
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
  /** It can't be shown. */
  onFailed(): void;
}

export type Renderer = "canvas" | "svg";
type LottiePlayer = Awaited<ReturnType<typeof loadCanvasBuild>>;

let svgPlayer: Promise<LottiePlayer> | undefined;

/** The second player, in the build that draws as wanted. */
export function loadLottiePlayer(renderer: Renderer): Promise<LottiePlayer> {
  if (renderer === "canvas") return loadCanvasBuild();
  svgPlayer ??= import("lottie-web/build/player/lottie_light").then(
    (module) => module.default,
    (error: unknown) => {
      svgPlayer = undefined;
      throw error;
    },
  );
  return svgPlayer;
}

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

/** Sharper than this nobody sees, and it costs. */
export const pixelRatio = (): number => Math.min(2, globalThis.devicePixelRatio || 1);

export function playInCanvas(
  Player: typeof DotLottie,
  element: HTMLElement,
  text: string,
  { loop, autoplay, onFrame, onEnd, onFailed }: PlayOptions,
): Playing {
  const canvas = document.createElement("canvas");
  canvas.style.cssText = "display:block;width:100%;height:100%";
  element.append(canvas);
  // frames come from memory and go back there as posters: a canvas in the graphics card is slower at both
  canvas.getContext("2d", { willReadFrequently: true });
  const player = new Player({
    canvas,
    data: text,
    loop,
    autoplay,
    renderConfig: { devicePixelRatio: pixelRatio(), autoResize: false, freezeOnOffscreen: false },
  });
  let isReady = false;
  let isOver = false;
  let isShown = false;
  const show = () => {
    if (isShown || isOver) return;
    isShown = true;
    onFrame();
  };
  player.addEventListener("ready", () => {
    isReady = true;
    // destroyed before it was there, it would come to life afterwards
    if (isOver) player.destroy();
  });
  // without autoplay no frame is ever called rendered; it stands when these come
  for (const type of autoplay ? (["render"] as const) : (["load", "frame"] as const)) {
    player.addEventListener(type, show);
  }
  player.addEventListener(loop ? "loop" : "complete", () => isOver || onEnd?.());
  player.addEventListener("loadError", () => isOver || onFailed());
  return {
    pause: () => player.pause(),
    resume: () => player.play(),
    destroy(replacement) {
      isOver = true;
      if (isReady) player.destroy();
      if (!replacement) {
        canvas.remove();
        return;
      }
      // out of the way of the next one, without moving
      const { clientWidth, clientHeight } = canvas;
      canvas.style.cssText = `position:absolute;width:${clientWidth}px;height:${clientHeight}px`;
      void replacement.finally(() => canvas.remove());
    },
  };
}

export function playWithLottie(
  lottie: LottiePlayer,
  renderer: Renderer,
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
