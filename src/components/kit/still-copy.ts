const OWN_MARKS = ["id", "data-bubble"];

/**
 * A piece of the page without anything that acts: found by no id or marker, out of reach for focus and speech, and
 * silent. A copied video would play with sound and a copied drawing surface is blank, so both become their picture of
 * now.
 */
export function copyStill(piece: HTMLElement): HTMLElement {
  const copy = piece.cloneNode(true) as HTMLElement;
  copy.inert = true;
  for (const element of [copy, ...copy.querySelectorAll("[id]")]) {
    for (const mark of OWN_MARKS) element.removeAttribute(mark);
  }
  for (const picture of copy.querySelectorAll("img")) {
    // decoded at once: the copy shows so briefly that it might stay blank
    picture.loading = "eager";
    picture.decoding = "sync";
  }
  const originals = piece.querySelectorAll("canvas, video, audio");
  for (const [at, element] of [...copy.querySelectorAll("canvas, video, audio")].entries()) {
    const picture = pictureOf(originals[at]);
    if (picture) {
      picture.className = element.className;
      picture.style.cssText = (element as HTMLElement).style.cssText;
      element.replaceWith(picture);
    } else element.remove();
  }
  return copy;
}

function pictureOf(original: Element | undefined): HTMLCanvasElement | null {
  const isVideo = original instanceof HTMLVideoElement;
  if (!isVideo && !(original instanceof HTMLCanvasElement)) return null;
  const picture = document.createElement("canvas");
  picture.width = isVideo ? original.videoWidth : original.width;
  picture.height = isVideo ? original.videoHeight : original.height;
  if (picture.width > 0 && picture.height > 0) picture.getContext("2d")?.drawImage(original, 0, 0);
  return picture;
}
