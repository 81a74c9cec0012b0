/**
 * Makes the field as high as its text; the style sheet sets the limits. Its parent has a fixed size, so that measuring
 * lays out the field alone and not the messages above it.
 */
export function fitHeight(field: HTMLTextAreaElement, mayShrink = true): void {
  if (!field.value) {
    // an empty field has the style sheet's height: measuring it would delay the message just sent
    field.style.height = "";
    field.parentElement!.style.height = "";
    return;
  }
  // most keys only add a letter: if the text still fits, no new layout is needed
  if (!mayShrink && field.scrollHeight <= field.clientHeight) return;
  field.style.height = "0";
  field.style.height = `${field.scrollHeight}px`;
  field.parentElement!.style.height = `${field.offsetHeight}px`;
}

/** Fits the height again whenever the field's width changes, until undone. */
export function followWidth(field: HTMLTextAreaElement): () => void {
  let width = 0;
  const observer = new ResizeObserver(() => {
    if (field.clientWidth === width) return;
    width = field.clientWidth;
    // an empty field has the style sheet's height already
    if (field.value || field.style.height) fitHeight(field);
  });
  observer.observe(field);
  return () => observer.disconnect();
}
