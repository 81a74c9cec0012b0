import { expectedOf, isInTurn, UNWANTED } from "./plot";

/** What one of the two sees in the end. */
export interface View {
  /** Begins each of their texts; a number follows. */
  name: string;
  written: number;
  /** What the chat shows, by name. */
  texts: readonly string[];
  /** Sent once more by hand: such a text may come after later ones. */
  again: readonly string[];
  /** Stood there twice at some moment. */
  doubled: readonly string[];
  /** Had arrived, and was gone for a moment at least. */
  vanished: readonly string[];
}

export interface Outcome {
  lost: string[];
  doubled: string[];
  outOfOrder: string[];
}

/** The texts that stand behind a later one of the same person. */
function findLate({ name, again }: View, texts: readonly string[]): string[] {
  let last = 0;
  return texts.filter((text) => {
    if (!text.startsWith(`${name} `) || again.includes(text) || !isInTurn(text)) return false;
    const number = Number(text.slice(name.length + 1));
    last = Math.max(last, number);
    return number < last;
  });
}

/**
 * Everything must stand once on both sides, in the same order, and each one's texts as they were sent; nothing that was
 * deleted may stand there.
 */
export function judge(views: readonly View[]): Outcome {
  const texts = views.map((view) => view.texts);
  const seen = texts.map((all) => new Set(all));
  const written = views.flatMap(({ name, written: count }) =>
    Array.from({ length: count }, (_, at) => expectedOf(name, at + 1)).flat(),
  );
  const lost = new Set(views.flatMap(({ vanished }) => vanished));
  for (const text of written) if (seen.some((all) => !all.has(text))) lost.add(text);
  const doubled = new Set(views.flatMap((view) => view.doubled));
  for (const text of texts.flat()) if (text.endsWith(UNWANTED)) doubled.add(text);
  for (const all of texts) {
    const met = new Set<string>();
    for (const text of all) if (met.size === met.add(text).size) doubled.add(text);
  }
  // compared without what one of them lacks: that is said above
  const [first = [], second = []] = texts.map((all) =>
    all.filter((text) => seen.every((set) => set.has(text))),
  );
  const late = new Set(views.flatMap((view) => texts.flatMap((all) => findLate(view, all))));
  for (const [at, text] of first.entries()) if (text !== second[at]) late.add(text);
  return { lost: [...lost], doubled: [...doubled], outOfOrder: [...late] };
}
