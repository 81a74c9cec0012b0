/** Dresses and paints a pose as the client does, for the sheets. */

/** @param {any} animation @param {any} pack @param {{ coat?: string, sex?: string, acc?: string[] }} look */
export function dressed(animation, pack, { coat = "", sex = "m", acc }) {
  const worn =
    acc?.filter((id) => !pack.accessories[id].sex || pack.accessories[id].sex.includes(sex)) ??
    Object.keys(pack.accessories).filter(
      (id) => pack.accessories[id].default && (pack.accessories[id].sex ?? [sex]).includes(sex),
    );
  const bytes = (/** @type {string} */ hex) =>
    [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16) / 255);
  const paints = Object.entries(pack.coats[coat]?.colors ?? {}).map(([key, hex]) => [
    bytes(pack.palette[key]),
    bytes(String(hex)),
  ]);
  const isShown = (/** @type {string} */ name = "") =>
    name.startsWith("acc:")
      ? worn.includes(name.slice(4))
      : !name.startsWith("sex:") || name.slice(4) === sex;
  const walk = (/** @type {any} */ node) => {
    if (Array.isArray(node)) return node.filter((one) => isShown(one?.nm)).map(walk);
    if (!node || typeof node !== "object") return node;
    const copy = Object.fromEntries(Object.entries(node).map(([key, value]) => [key, walk(value)]));
    if (copy.ty === "fl" || copy.ty === "st") {
      const paint = paints.find(([from]) => from.every((part, at) => Math.abs(part - copy.c.k[at]) < 0.0015));
      if (paint) copy.c = { k: [...paint[1], 1] };
    }
    return copy;
  };
  return walk(animation);
}
