/*
 * Gets the text, then tries two players in turn in one box far left of the page; the second runs
 * only when the first yields nothing. Once the promise resolves, the box stays in the document
 * until the caller runs `destroy`.
 */
import { loadLottiePlayer } from "@/platform/lottie";
import { firstFrame, giveUpCanvasPlayer, readyToStart, usesCanvasPlayer } from "./choice";
import { type Playing, playWithLottie } from "./players";
import { loadTgs } from "./tgs";

const PATIENCE_MS = 4000;

export interface OffscreenLottie {
  el: HTMLElement;
  canvas: HTMLCanvasElement;
  destroy(): void;
}

/** Plays an animation out of sight, to copy its frames or to move its box into view later. */
export async function renderLottieOffscreen(url: string, size: number): Promise<OffscreenLottie> {
  // Comes before the box exists, so a failed load leaves nothing to remove.
  const text = await loadTgs(url);
  const el = document.createElement("div");
  el.style.cssText = `position:fixed;left:-10000px;top:0;width:${size}px;height:${size}px;pointer-events:none`;
  document.body.append(el);
  try {
    const playing = (await playFast(el, text)) ?? (await playSlow(el, text));
    return {
      el,
      canvas: el.querySelector("canvas")!,
      destroy() {
        playing.destroy();
        el.remove();
      },
    };
  } catch (error) {
    el.remove();
    throw error;
  }
}

const LOOP = { loop: true, autoplay: true };

async function playFast(el: HTMLElement, text: string): Promise<Playing | undefined> {
  if (!usesCanvasPlayer("canvas")) return;
  try {
    const start = await readyToStart("canvas");
    const { isShown, playing } = await firstFrame(PATIENCE_MS, (heard) =>
      start(el, text, { ...LOOP, ...heard }),
    );
    if (isShown) return playing;
    // Without a replacement its canvas goes at once, and `querySelector` finds the next player's.
    playing.destroy();
  } catch {
    // the other player may draw it
  }
  // Reached when no first frame showed or something threw.
  giveUpCanvasPlayer();
}

async function playSlow(el: HTMLElement, text: string): Promise<Playing> {
  const lottie = await loadLottiePlayer("canvas");
  // Doesn't wait for a first frame: the canvas may still be blank.
  return playWithLottie(lottie, "canvas", el, text, { ...LOOP, onFrame: () => {}, onFailed: () => {} });
}
