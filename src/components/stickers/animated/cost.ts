import { type Fields, isRecord, listIn } from "./records";

/** A layer that is seen through another takes as long as so many shapes. */
const MASK_COST = 200;

/** What a property is, at one time or another. */
function valuesOf(property: unknown): unknown[] {
  const value = isRecord(property) && "k" in property ? property.k : property;
  return [value, ...listIn(value).flatMap(({ s, e }) => [s, e])].flat();
}
const numbersIn = (values: unknown[]): number[] => values.filter((value) => typeof value === "number");
const mostOf = (...properties: unknown[]): number => Math.max(0, ...numbersIn(properties.flatMap(valuesOf)));

/** A star can have any number of points. */
const pointsOf = ({ ty, pt }: Fields): number => (ty === "sr" ? Math.max(1, mostOf(pt)) : 1);

/** How long the line around a shape is, at its most and roughly. */
function lengthOf(shape: Fields): number {
  if (shape.ty !== "sh") return 4 * pointsOf(shape) * mostOf(shape.s, shape.or, shape.ir);
  const paths = listIn(valuesOf(shape.ks)).map(({ v, i, o }) => numbersIn([v, i, o].flat(3)));
  return Math.max(0, ...paths.map((path) => 2 * path.reduce((sum, number) => sum + Math.abs(number), 0)));
}

/** How many dashes a line has on each pixel of its way. */
function dashesOf({ d }: Fields): number {
  const steps = listIn(d).filter(({ n }) => n !== "o");
  const length = steps.reduce((sum, { v }) => sum + Math.min(...numbersIn(valuesOf(v))), 0);
  return length > 0 ? 1 / length : 0;
}

interface Extent {
  /** In shapes. */
  cost: number;
  /** Of all lines. */
  length: number;
}

function measure(shapes: Fields[]): Extent {
  const own: Extent = { cost: 0, length: 0 };
  let [copies, scale, dashes] = [1, 1, 0];
  for (const shape of shapes) {
    if (shape.ty === "rp") copies *= Math.max(1, mostOf(shape.c));
    if (shape.ty === "tr") scale = Math.max(scale, mostOf(shape.s) / 100);
    else own.length += lengthOf(shape);
    const inner = measure(listIn(shape.it));
    own.cost += pointsOf(shape) + inner.cost;
    own.length += inner.length;
    dashes += dashesOf(shape);
  }
  const length = own.length * copies * scale;
  return { cost: own.cost * copies + dashes * length, length };
}

/**
 * How much a frame has to draw, in shapes. Repeaters, dashes and layers that hold layers multiply: some hundred
 * characters are enough for billions, and the page would never come back from drawing them.
 */
export function costOf(animation: Fields): number {
  const known = new Map<unknown, number>();
  const costOfLayers = (layers: Fields[]): number =>
    layers.reduce((sum, { refId, shapes, masksProperties, tt }) => {
      const masks = listIn(masksProperties).length + (tt ? 1 : 0);
      const held = known.get(refId) ?? costOfAsset(refId);
      return sum + 1 + measure(listIn(shapes)).cost + MASK_COST * masks + held;
    }, 0);
  const costOfAsset = (id: unknown): number => {
    const asset = id === undefined ? undefined : listIn(animation.assets).find((entry) => entry.id === id);
    known.set(id, Number.POSITIVE_INFINITY); // what holds itself never ends
    const cost = costOfLayers(listIn(asset?.layers));
    known.set(id, cost);
    return cost;
  };
  return costOfLayers(listIn(animation.layers));
}
