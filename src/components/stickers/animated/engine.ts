/** Everything that plays: comes with the first animation. */
import { LottieSlot, type SlotOptions } from "./slot";

export { holdAnimatedStickers, renderLottieOffscreen } from "./slot";

export function attach(element: HTMLElement, url: string, options: SlotOptions): () => void {
  const slot = new LottieSlot(element, url, options);
  return () => slot.dispose();
}
