/** A colour that somebody chose, as text: nearer to the text's own, so that pale and dark ones can be read too. */
export const asTextColor = (color: string): string =>
  `color-mix(in srgb, ${color}, hsl(var(--foreground)) 45%)`;
