import type { OffscreenLottie } from "./offscreen";
import type { SlotOptions } from "./slot";

type Engine = typeof import("./engine");
let engine: Engine | undefined;

/** The players and all that goes with them are no part of the first download. */
async function loadEngine(): Promise<Engine> {
  engine ??= await import("./engine");
  return engine;
}

/** Plays an animated sticker in an element that nobody else fills; ends with what it gives. */
export function attachLottie(element: HTMLElement, url: string, options: SlotOptions): () => void {
  if (engine) return engine.attach(element, url, options);
  let isWanted = true;
  let detach = () => {};
  void loadEngine().then(
    ({ attach }) => {
      if (isWanted) detach = attach(element, url, options);
    },
    () => {
      if (isWanted) options.onError(true);
    },
  );
  return () => {
    isWanted = false;
    detach();
  };
}

/** Stops every animation of the client where it is, or lets them go on. */
export function holdAnimatedStickers(isHeld: boolean): void {
  engine?.holdAnimatedStickers(isHeld);
}

/** Plays an animation outside the view. It can arrive after its caller has left: then destroy it. */
export async function renderLottieOffscreen(url: string, size: number): Promise<OffscreenLottie> {
  return (await loadEngine()).renderLottieOffscreen(url, size);
}
