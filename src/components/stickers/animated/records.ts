/** An animation's document, of which nothing is known. */
export type Fields = Record<string, unknown>;

export const isRecord = (value: unknown): value is Fields => typeof value === "object" && value !== null;

export const listIn = (value: unknown): Fields[] => (Array.isArray(value) ? value.filter(isRecord) : []);
