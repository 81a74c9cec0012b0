import type { SyntheticEvent } from "react";

export const keepPress = (event: SyntheticEvent): void => event.stopPropagation();

/** For a control that is pressed in ways of its own: React brings presses in its menu along to the message as well. */
export const OWN_PRESSES = {
  onPointerDown: keepPress,
  onPointerMove: keepPress,
  onPointerUp: keepPress,
  onClick: keepPress,
  onDoubleClick: keepPress,
  onContextMenu: keepPress,
};
