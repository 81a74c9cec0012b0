/** Everything that plays: comes with the first animation. */
import { LottieSlot, type SlotOptions } from "./slot";

export { renderLottieOffscreen } from "./offscreen";
export { holdAnimatedStickers } from "./queue";

export function attach(element: HTMLElement, url: string, options: SlotOptions): () => void {
  const slot = new LottieSlot(element, url, options);
  return () => slot.dispose();
}
