const MAX_JSON_LENGTH = 300;

/** Each secret with what stands in its place. Values cut off by the end of the text are masked too. */
const SECRETS: ReadonlyArray<[RegExp, string]> = [
  [/Bearer\s+[A-Za-z0-9._-]+/g, "Bearer ***"],
  [/eyJ[\w-]{10,}\.[\w-]{10,}\.[\w-]{10,}/g, "***jwt***"],
  [/("(?:password|token|refresh|secret|bot_token)"\s*:\s*")(?:[^"\\]|\\[\s\S])*\\?("|$)/gi, "$1***$2"],
  // the same secrets inside a text that is JSON within JSON: its quotes have backslashes, as many as the first one
  [
    /((?<!\\)(\\+)"(?:password|token|refresh|secret|bot_token)\2"\s*:\s*\2")[\s\S]*?((?<!\\)\2"|$)/gi,
    "$1***$3",
  ],
  [/([?&](?:token|secret|sig|signature)=)[^&\s]*/gi, "$1***"],
];

export function redactLogText(text: string): string {
  return SECRETS.reduce((masked, [pattern, mask]) => masked.replace(pattern, mask), text);
}

/** Masks texts before JSON escapes their quotes: otherwise a request body in a field would keep its secrets. */
function describeAsJson(value: unknown): string | undefined {
  const text = JSON.stringify(value, (_key, inner) =>
    typeof inner === "string" ? redactLogText(inner) : inner,
  );
  return text && redactLogText(text).slice(0, MAX_JSON_LENGTH);
}

/** Any value as one line for the log; never fails. */
export function describeLogValue(value: unknown): string {
  if (typeof value === "string") return value;
  try {
    if (value instanceof Error) {
      // a refusal may have no words of its own
      const status = "status" in value && !value.message ? value.status : "";
      return `${value.name}: ${value.message || status}`;
    }
    const json = describeAsJson(value);
    if (json !== undefined) return json;
  } catch {
    // a circle, or a getter that throws
  }
  try {
    return String(value);
  } catch {
    return Object.prototype.toString.call(value);
  }
}
