/**
 * As high as its text; the style sheet sets the least and the most. The element around it has a size of its own, so
 * that measuring lays out the field alone and not the messages above it.
 */
export function fitHeight(field: HTMLTextAreaElement): void {
  const box = field.parentElement!;
  const before = field.style.height;
  field.style.height = "0";
  const height = `${field.scrollHeight}px`;
  field.style.height = height;
  if (height !== before) box.style.height = `${field.offsetHeight}px`;
}
