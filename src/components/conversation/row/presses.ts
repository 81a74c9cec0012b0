import type { SyntheticEvent } from "react";

export const keepPress = (event: SyntheticEvent): void => event.stopPropagation();

/** For a control with a menu of its own: React passes presses in that menu on to the message, too. */
export const OWN_PRESSES = {
  onPointerDown: keepPress,
  onPointerMove: keepPress,
  onPointerUp: keepPress,
  onClick: keepPress,
  onDoubleClick: keepPress,
  onContextMenu: keepPress,
};

/** For a small control that one may well press twice: that is no double tap on the message. */
export const OWN_TAPS = { onPointerDown: keepPress, onDoubleClick: keepPress };

/** `.cursor-pointer` stands for names and the like, which can be pressed but are no buttons. */
const CONTROLS = "button, a, input, label, [role=button], [role=slider], [data-own-taps], .cursor-pointer";

/**
 * Whether a press is meant for something inside a message: two of them there are no double tap on the message, which
 * can still be held and drawn aside by it.
 */
export const isOnControl = ({ target }: Pick<SyntheticEvent, "target">): boolean =>
  (target as Element).closest(CONTROLS) !== null;

const keepMenuPress = (event: SyntheticEvent): void => {
  if (!event.currentTarget.contains(event.target as Node)) event.stopPropagation();
};

/** For a large part with a menu: a tap is its own, but the message can be held, drawn aside and asked for its menu. */
export const OWN_MENU = {
  onPointerDown: keepMenuPress,
  onPointerMove: keepMenuPress,
  onPointerUp: keepMenuPress,
  onClick: keepPress,
  onDoubleClick: keepPress,
  onContextMenu: keepMenuPress,
};
