/** Whether a touch lies on something that follows the finger itself: a canvas, a crop frame, a slider, a picture. */
export function isOnDragged({ target }: Event): boolean {
  for (let element = target instanceof Element ? target : null; element; element = element.parentElement) {
    if (getComputedStyle(element).touchAction === "none") return true;
  }
  return false;
}
