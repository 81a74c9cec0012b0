/**
 * How a deleted message leaves the screen. Works on the row's elements alone, never on the message: the row holds its
 * bubble, marked "data-bubble", and must not clip what falls out of it. The effects' code comes with the first one.
 */
export {
  DELETE_ANIMATION_LABELS,
  DELETE_ANIMATIONS,
  type DeleteAnimation,
  getDeleteAnimation,
  setDeleteAnimation,
} from "./choice";
export {
  DELETE_ANIMATION_MS,
  playDeleteAnimation,
  prefetchDeleteAnimations,
  resetDeleteAnimation,
} from "./playing";
