type PathValue = string | number | null | undefined;

/**
 * Builds a path from its fixed words and encoded values. A value that is missing, isn't text or could climb
 * out of its place ("..", also when encoded) gives null: such a request must not leave the client.
 */
export function safePath(words: TemplateStringsArray, ...values: PathValue[]): string | null {
  let path = words[0]!;
  for (const [i, value] of values.entries()) {
    const text = String(value ?? "");
    if (!text || text.split(/[/\\]/).some((piece) => piece === "." || piece === "..")) return null;
    try {
      path += encodeURIComponent(text) + words[i + 1];
    } catch {
      return null;
    }
  }
  return path;
}

/** "?" and the encoded values, or nothing when none is given; missing values are left out. */
export function safeQuery(values: Record<string, PathValue>): string {
  const given = Object.entries(values).filter(([, value]) => value !== undefined && value !== null);
  const text = new URLSearchParams(given.map(([name, value]) => [name, String(value)])).toString();
  return text && `?${text.replaceAll("+", "%20")}`;
}
