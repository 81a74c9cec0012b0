import { after, Cleanup, listen } from "@/platform/cleanup";

/** Each kind moves out of the way of the kinds before it; bars never move. */
const ORDER = ["bar", "button", "note", "toast"] as const;

/**
 * "layer" is a menu or a sheet. Only toasts avoid layers: the other kinds lie below them and can't be pressed
 * meanwhile.
 */
type Standing = (typeof ORDER)[number] | "layer";

export interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

interface Thing {
  element: HTMLElement;
  kind: Standing;
  headPx: number;
  /** Size at the last look: a change means that everything has to be placed anew. */
  width: number;
  height: number;
}

const GAP_PX = 8;

const things = new Set<Thing>();
let isWaiting = false;

/** The shortest way up or down to where a box covers none of the others; 0 when there is no room. */
export function wayClear(box: Box, others: readonly Box[], pageHeight: number): number {
  const beside = others.filter(({ left, right }) => left < box.right && right > box.left);
  const isFree = (way: number) =>
    beside.every(({ top, bottom }) => box.bottom + way <= top || box.top + way >= bottom);
  const isInside = (way: number) => box.top + way >= GAP_PX && box.bottom + way <= pageHeight - GAP_PX;
  if (isFree(0)) return 0;
  const ways = beside.flatMap(({ top, bottom }) => [top - GAP_PX - box.bottom, bottom + GAP_PX - box.top]);
  const free = ways.filter((way) => isInside(way) && isFree(way));
  return free.sort((a, b) => Math.abs(a) - Math.abs(b))[0] ?? 0;
}

/** Where the element would stand without the shift that `settle` gave it; null when it isn't visible. */
function homeOf(thing: Thing): Box | null {
  const { element, kind, headPx } = thing;
  if (element.checkVisibility?.({ visibilityProperty: true }) === false) return null;
  const { left, top, right, bottom, width, height } = element.getBoundingClientRect();
  Object.assign(thing, { width, height });
  if (right === left || bottom === top) return null;
  if (kind === "bar" || kind === "layer") {
    return { left, top, right, bottom: Math.min(bottom, top + headPx) };
  }
  const { translate, transform } = getComputedStyle(element);
  const [x = 0, y = 0] = translate === "none" ? [] : translate.split(" ").map(Number.parseFloat);
  const { m41, m42 } = new DOMMatrixReadOnly(transform);
  const [across, down] = [x + m41, y + m42];
  return { left: left - across, top: top - down, right: right - across, bottom: bottom - down };
}

const canMove = ({ kind }: Thing): boolean => kind !== "bar" && kind !== "layer";

function settle(): void {
  isWaiting = false;
  const homes = new Map([...things].map((thing) => [thing, homeOf(thing)]));
  const of = (wanted: Standing) =>
    [...homes].flatMap(([thing, home]) => (thing.kind === wanted && home ? [{ thing, home }] : []));
  const layers = of("layer").map(({ home }) => home);
  const taken: Box[] = [];
  for (const kind of ORDER) {
    for (const { thing, home } of of(kind)) {
      const others = kind === "toast" && layers.length > 0 ? layers : taken;
      const way = kind === "bar" ? 0 : wayClear(home, others, innerHeight);
      if (kind !== "bar") thing.element.style.translate = way === 0 ? "" : `0 ${way}px`;
      taken.push({ ...home, top: home.top + way, bottom: home.bottom + way });
    }
  }
}

/** Places everything before the next frame. Asks for no frame when nothing can move: it would be drawn for nothing. */
export function settleSoon(): void {
  if (isWaiting || ![...things].some(canMove)) return;
  isWaiting = true;
  requestAnimationFrame(settle);
}

/** The same for changes that are noticed while a frame is drawn: another one is drawn only if something has to move. */
function settleAfterFrame(): void {
  if (isWaiting || ![...things].some(canMove)) return;
  isWaiting = true;
  after(0, settle);
}

/**
 * Until undone, the element keeps clear of the kinds before it in `ORDER`, and later kinds keep clear of it. It is
 * moved by its `translate`. `headPx`: only this much of a tall element, from its top, must stay uncovered.
 */
export function standClear(
  element: HTMLElement,
  kind: Standing,
  headPx = Number.POSITIVE_INFINITY,
): () => void {
  const thing: Thing = { element, kind, headPx, width: -1, height: -1 };
  const cleanup = new Cleanup();
  things.add(thing);
  cleanup.add(() => {
    things.delete(thing);
    settleSoon();
  });
  // also called with the first size, which `settle` may have measured by then
  const observer = new ResizeObserver(([entry]) => {
    const [size] = entry!.borderBoxSize;
    if (size?.inlineSize !== thing.width || size.blockSize !== thing.height) settleAfterFrame();
  });
  observer.observe(element);
  cleanup.add(() => observer.disconnect());
  if (canMove(thing)) cleanup.add(listen(window, "resize", settleSoon));
  return () => cleanup.run();
}

const asRef =
  (kind: Standing, headPx?: number) =>
  (element: HTMLElement | null): (() => void) | undefined =>
    element ? standClear(element, kind, headPx) : undefined;

/** `standClear` as a `ref`. */
export const standing = {
  bar: asRef("bar"),
  button: asRef("button"),
  note: asRef("note"),
  toast: asRef("toast"),
  menu: asRef("layer"),
  /** The sheet's title and its close button must stay uncovered. */
  sheet: asRef("layer", 64),
};
