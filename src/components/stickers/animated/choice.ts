/** Which of the two players draws here, and how one begins. */
import { after } from "@/platform/cleanup";
import { type LottieRenderer, loadLottiePlayer } from "@/platform/lottie";
import { loadCanvasPlayer, type Playing, type PlayOptions, playInCanvas, playWithLottie } from "./players";

/** Whether the fast player draws on this machine: known after its first frame or its first failure. */
let canvasPlayerState: "untested" | "works" | "unavailable" =
  typeof WebAssembly === "object" ? "untested" : "unavailable";

export const usesCanvasPlayer = (renderer: LottieRenderer): boolean =>
  renderer === "canvas" && canvasPlayerState !== "unavailable";

/** Call it when the fast player fails: true if the other one replaces it from now on. */
export function giveUpCanvasPlayer(): boolean {
  if (canvasPlayerState !== "untested") return false;
  canvasPlayerState = "unavailable";
  return true;
}

export async function loadPlayer(renderer: LottieRenderer): Promise<void> {
  if (usesCanvasPlayer(renderer)) {
    try {
      await loadCanvasPlayer();
      return;
    } catch {
      canvasPlayerState = "unavailable";
    }
  }
  await loadLottiePlayer(renderer);
}

/** Starts a player. Not async: while it waited, something else might begin to use the element. */
export type Start = (element: HTMLElement, text: string, options: PlayOptions) => Playing;

export async function readyToStart(renderer: LottieRenderer): Promise<Start> {
  if (usesCanvasPlayer(renderer)) {
    const Player = await loadCanvasPlayer();
    return (element, text, options) =>
      playInCanvas(Player, element, text, {
        ...options,
        onFrame: () => {
          canvasPlayerState = "works";
          options.onFrame();
        },
      });
  }
  const lottie = await loadLottiePlayer(renderer);
  return (element, text, options) => playWithLottie(lottie, renderer, element, text, options);
}

/** Starts a player and waits for its first frame, its failure, or until `patienceMs` is over. */
export async function firstFrame(
  patienceMs: number,
  start: (heard: Pick<PlayOptions, "onFrame" | "onFailed">) => Playing,
): Promise<{ isShown: boolean; playing: Playing }> {
  let settle = (_isShown: boolean) => {};
  const settled = new Promise<boolean>((resolve) => {
    settle = resolve;
  });
  const playing = start({ onFrame: () => settle(true), onFailed: () => settle(false) });
  const stopWaiting = after(patienceMs, () => settle(false));
  const isShown = await settled;
  stopWaiting();
  return { isShown, playing };
}
