/** What of an element's text is selected: a triple click, or a hasty finger, selects beyond it. Emoji are pictures there. */
export function selectedTextIn(element: Element): string {
  const selection = document.getSelection();
  if (!selection || selection.rangeCount === 0 || selection.isCollapsed) return "";
  const cut = selection.getRangeAt(0).cloneRange();
  if (!cut.intersectsNode(element)) return "";
  const whole = document.createRange();
  whole.selectNodeContents(element);
  if (cut.compareBoundaryPoints(Range.START_TO_START, whole) < 0) cut.setStart(element, 0);
  if (cut.compareBoundaryPoints(Range.END_TO_END, whole) > 0) cut.setEnd(whole.endContainer, whole.endOffset);
  const words = cut.cloneContents();
  for (const picture of words.querySelectorAll("img")) picture.replaceWith(picture.alt);
  return words.textContent?.trim() ?? "";
}
