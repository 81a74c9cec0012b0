/** The marks that people type, in the order in which they are tried: three grave accents win over one. */
export const MARKS = [
  ["```", "pre"],
  ["**", "bold"],
  ["__", "italic"],
  ["++", "underline"],
  ["~~", "strike"],
  ["||", "spoiler"],
  ["%%", "zalgo"],
  ["^^", "scramble"],
  ["`", "code"],
] as const;

/** A kind of formatting that people can write by a mark on both sides of a text. */
export type MarkType = (typeof MARKS)[number][1];

const MARK_BY_TYPE = new Map<string, string>(MARKS.map(([mark, type]) => [type, mark]));

export const isMarkType = (type: string): type is MarkType => MARK_BY_TYPE.has(type);

export const markOf = (type: MarkType): string => MARK_BY_TYPE.get(type)!;
