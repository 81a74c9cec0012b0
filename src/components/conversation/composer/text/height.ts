/**
 * As high as its text; the style sheet sets the least and the most. The element around it has a size of its own, so
 * that measuring lays out the field alone and not the messages above it.
 */
export function fitHeight(field: HTMLTextAreaElement, mayShrink = true): void {
  if (!field.value) {
    // as it came: whoever sends waits for no layout but that of the message
    field.style.height = "";
    field.parentElement!.style.height = "";
    return;
  }
  // most keys only add a letter: then nothing need be laid out anew to know that it still fits
  if (!mayShrink && field.scrollHeight <= field.clientHeight) return;
  field.style.height = "0";
  field.style.height = `${field.scrollHeight}px`;
  field.parentElement!.style.height = `${field.offsetHeight}px`;
}

/** Fits it again whenever its lines have another width, until undone. */
export function followWidth(field: HTMLTextAreaElement): () => void {
  let width = 0;
  const observer = new ResizeObserver(() => {
    if (field.clientWidth === width) return;
    width = field.clientWidth;
    // empty as it came, it has its height from the style sheet
    if (field.value || field.style.height) fitHeight(field);
  });
  observer.observe(field);
  return () => observer.disconnect();
}
