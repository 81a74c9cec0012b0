/** The lower edge has the player's own controls: a drag can't begin there. */
const CONTROLS_PX = 72;
const ENGAGE_PX = 12;
const FAR_PX = 110;
const QUICK = { px: 40, pxPerMs: 0.6 };

interface Press {
  pointerType: string;
  clientY: number;
}

/** Whether this press can drag the video away; a mouse never does. */
export const mayDrag = ({ pointerType, clientY }: Press, windowHeight: number): boolean =>
  (pointerType === "touch" || pointerType === "pen") && clientY < windowHeight - CONTROLS_PX;

/** How far the video follows the finger; null until it is clear that the finger means it. */
export const followDrag = (offset: number | null, moved: number): number | null =>
  offset === null && moved <= ENGAGE_PX ? null : Math.max(0, moved);

export const isThrownAway = (offset: number | null, elapsedMs: number): boolean =>
  offset !== null &&
  (offset > FAR_PX || (offset > QUICK.px && offset / Math.max(1, elapsedMs) > QUICK.pxPerMs));

/** The look while it is being dragged. */
export const dragLook = (offset: number) => ({
  video: `translateY(${offset}px) scale(${1 - Math.min(offset / 1600, 0.15)})`,
  backdrop: 1 - Math.min(offset / 450, 0.7),
  close: Math.max(0, 1 - offset / 120),
});
