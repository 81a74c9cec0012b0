import { listen } from "@/platform/cleanup";

/**
 * Browsers draw a sign and a frame for a picture that doesn't load, even for one without a name. Such a picture leaves
 * only its ground, until it loads after all. Listens until undone.
 */
export function hideBrokenPictures(): () => void {
  const hide = ({ target }: Event) => {
    if (!(target instanceof HTMLImageElement) || target.alt) return;
    target.style.visibility = "hidden";
    const show = () => target.style.removeProperty("visibility");
    target.addEventListener("load", show, { once: true });
  };
  // it doesn't bubble
  return listen(document, "error", hide, { capture: true });
}
