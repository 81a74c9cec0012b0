type Value = string | number | null | undefined;

/** Half of a character that needs two: no text that could be encoded. */
const LONE_SURROGATE = /\p{Surrogate}/gu;

/**
 * Builds an API path from fixed words and values: safePath`/chats/${id}/`. Each value stays one piece of the
 * path, whatever it holds. Null when a value is missing, is no proper text, or would climb to another
 * endpoint ("..", which servers resolve even when it is encoded): nothing can be there, so treat it as a 404
 * and send nothing.
 */
export function safePath(words: TemplateStringsArray, ...values: Value[]): string | null {
  const texts = values.map((value) => String(value ?? ""));
  const isSafe = texts.every(
    (text) =>
      text !== "" &&
      text.search(LONE_SURROGATE) < 0 &&
      !text.split(/[/\\]/).some((piece) => piece === "." || piece === ".."),
  );
  return isSafe ? String.raw({ raw: words }, ...texts.map(encodeURIComponent)) : null;
}

/** "?" and the given values in their order, or nothing when none is given; missing ones are left out. */
export function safeQuery(values: Record<string, Value>): string {
  const pairs = Object.entries(values)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => `${name}=${encodeURIComponent(String(value).replace(LONE_SURROGATE, "\uFFFD"))}`);
  return pairs.length > 0 ? `?${pairs.join("&")}` : "";
}
