/** Shown in place of a picture that lies elsewhere. */
const NOTHING =
  "data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYPhfDwAChwGA60e6kgAAAABJRU5ErkJggg==";

/**
 * Program code ("expressions") stands as text under a name that otherwise holds numbers; the other two would become
 * the class and the id of an element in our page.
 */
const TEXTS_TO_DROP = ["x", "cl", "ln"];

type Fields = Record<string, unknown>;
const isRecord = (value: unknown): value is Fields => typeof value === "object" && value !== null;

function dropTexts(value: unknown): void {
  if (!isRecord(value)) return;
  for (const name of TEXTS_TO_DROP) if (typeof value[name] === "string") delete value[name];
  for (const inner of Object.values(value)) dropTexts(inner);
}

/** Rich stickers have some thousand. */
const MOST_SHAPES = 50_000;

const listIn = (value: unknown): Fields[] => (Array.isArray(value) ? value.filter(isRecord) : []);

/** How often a repeater draws what stands beside it, at its most. */
function copiesOf({ ty, c }: Fields): number {
  const copies = isRecord(c) ? c.k : c;
  const steps = listIn(copies).flatMap(({ s, e }) => [s, e].flat());
  return ty === "rp" ? Math.max(1, ...[copies, ...steps].filter((count) => typeof count === "number")) : 1;
}

/**
 * How many shapes a frame has. Repeaters and layers that hold layers multiply: some hundred characters are enough
 * for billions, and the page would never come back from drawing them.
 */
function countShapes(animation: Fields): number {
  const countList = (shapes: Fields[]): number =>
    shapes.reduce((sum, shape) => sum + 1 + countList(listIn(shape.it)), 0) *
    shapes.reduce((product, shape) => product * copiesOf(shape), 1);
  const known = new Map<unknown, number>();
  const countLayers = (layers: Fields[]): number =>
    layers.reduce(
      (sum, { refId, shapes }) =>
        sum + 1 + countList(listIn(shapes)) + (known.get(refId) ?? countAsset(refId)),
      0,
    );
  const countAsset = (id: unknown): number => {
    const asset = id === undefined ? undefined : listIn(animation.assets).find((entry) => entry.id === id);
    known.set(id, Number.POSITIVE_INFINITY); // what holds itself never ends
    const count = countLayers(listIn(asset?.layers));
    known.set(id, count);
    return count;
  };
  return countLayers(listIn(animation.layers));
}

/**
 * Anybody can send an animation, and the players run and fetch what stands in it: what remains draws shapes and
 * nothing else. Fails for what is no animation or one without end.
 */
export function cleanLottie(text: string): string {
  const animation: unknown = JSON.parse(text);
  if (!isRecord(animation) || !Array.isArray(animation.layers)) throw new Error("no animation");
  dropTexts(animation);
  if (!(countShapes(animation) < MOST_SHAPES)) throw new Error("too many shapes");
  // a font's address becomes a style sheet or a script of the page
  if (isRecord(animation.fonts)) for (const font of listIn(animation.fonts.list)) delete font.fPath;
  for (const asset of listIn(animation.assets)) {
    if (!("p" in asset)) continue;
    const isInside = typeof asset.p === "string" && /^data:image\//i.test(asset.p);
    Object.assign(asset, { p: isInside ? asset.p : NOTHING, u: "", e: 1 });
  }
  return JSON.stringify(animation);
}
