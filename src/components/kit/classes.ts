const SIDES: Record<string, string[]> = {
  "": ["t", "r", "b", "l"],
  x: ["l", "r"],
  y: ["t", "b"],
  t: ["t"],
  r: ["r"],
  b: ["b"],
  l: ["l"],
};
const CORNERS: Record<string, string[]> = {
  "": ["tl", "tr", "bl", "br"],
  t: ["tl", "tr"],
  b: ["bl", "br"],
  l: ["tl", "bl"],
  r: ["tr", "br"],
};
const of = (what: string, parts: string[]) => parts.map((part) => `${what}-${part}`);

/** Which settings a class name decides; the first match counts. */
const SETTINGS: ReadonlyArray<[RegExp, (match: RegExpMatchArray) => string[]]> = [
  [/^-?([pm])([xytrbl]?)-/, ([, what = "", side = ""]) => of(what, SIDES[side] ?? [])],
  [/^size-/, () => ["w", "h"]],
  [/^((?:min-|max-)?[wh])-/, ([, what = ""]) => [what]],
  [/^-?inset(?:-([xy]))?-/, ([, side = ""]) => of("inset", SIDES[side] ?? [])],
  [/^-?(top|right|bottom|left)-/, ([, side = ""]) => [`inset-${side[0]}`]],
  [/^rounded(?:-([tblr]|[tb][lr]))?(?:-|$)/, ([, at = ""]) => of("corner", CORNERS[at] ?? [at])],
  [/^text-(?:left|center|right|start|end|justify)$/, () => ["align"]],
  [/^text-(?:tiny|small|row|body|title|large|\[(?:length:|[\d.]))/, () => ["font-size", "leading"]],
  [/^text-(?:wrap|nowrap|balance|pretty|ellipsis|clip)$/, ([name]) => [name]],
  [/^text-/, () => ["colour"]],
  [
    /^(leading|tracking|opacity|z|cursor|order|justify|items|self|object|aspect|columns)-/,
    ([, what = ""]) => [what],
  ],
  [/^font-(?:thin|light|normal|medium|semibold|bold|black)$/, () => ["weight"]],
  [/^bg-/, () => ["ground"]],
  [/^border(?:-([xytrbl]))?(?:-\d+)?$/, ([, side = ""]) => of("border", SIDES[side] ?? [])],
  [/^border-(?:solid|dashed|dotted|none)$/, () => ["border-style"]],
  [/^border-/, () => ["border-colour"]],
  [/^gap-([xy])-/, ([, axis = ""]) => [`gap-${axis}`]],
  [/^gap-/, () => ["gap-x", "gap-y"]],
  [/^(?:flex|grid|block|hidden|contents|inline(?:-(?:flex|grid|block))?)$/, () => ["display"]],
  [/^flex-(?:row|col)/, () => ["direction"]],
  [/^flex-(?:wrap|nowrap)/, () => ["wrap"]],
  [/^flex-/, () => ["grow", "shrink", "basis"]],
  [/^(grow|shrink|basis)\b/, ([, what = ""]) => [what]],
  [/^(?:static|fixed|absolute|relative|sticky)$/, () => ["position"]],
  [/^overflow-([xy])-/, ([, axis = ""]) => [`overflow-${axis}`]],
  [/^overflow-/, () => ["overflow-x", "overflow-y"]],
  [/^pointer-events-/, () => ["pointer"]],
  [/^lift-/, () => ["lift"]],
];

/** A name's settings, each with the variants before it ("wide:", "hover:"); none for a name of unknown meaning. */
function settingsOf(name: string): string[] {
  // colons inside brackets belong to a value
  const end = name.replace(/\[[^\]]*\]/g, (value) => "_".repeat(value.length)).lastIndexOf(":") + 1;
  const variants = name.slice(0, end);
  const bare = name.slice(end).replace(/^!|!$/g, "");
  for (const [pattern, settings] of SETTINGS) {
    const match = bare.match(pattern);
    if (match) return settings(match).map((setting) => variants + setting);
  }
  return [];
}

const joined = new Map<string, string>();

/**
 * Joins class names; later ones win where they set the same thing. The order of names alone decides nothing in CSS,
 * so a name is left out when everything it sets is set again after it.
 */
export function classes(...names: Array<string | false | null | undefined>): string {
  const given = names.filter(Boolean).join(" ");
  const known = joined.get(given);
  if (known !== undefined) return known;
  const decided = new Set<string>();
  const kept: string[] = [];
  for (const name of given.split(/\s+/).reverse()) {
    const settings = settingsOf(name);
    if (settings.length > 0 && settings.every((setting) => decided.has(setting))) continue;
    for (const setting of settings) decided.add(setting);
    kept.unshift(name);
  }
  const result = kept.join(" ");
  joined.set(given, result);
  return result;
}
