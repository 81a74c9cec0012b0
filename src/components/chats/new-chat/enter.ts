import type { KeyboardEvent } from "react";

/** Enter in a field does what its form's button does; the one that ends a Korean syllable doesn't. */
export const onEnter = (act: () => void) => (event: KeyboardEvent) => {
  if (event.key !== "Enter" || event.nativeEvent.isComposing) return;
  event.preventDefault();
  act();
};
