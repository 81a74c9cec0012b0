import { after } from "@/platform/cleanup";
import { keepIdentity } from "@/platform/identity";

/** Reading pauses after this long, so that the page can answer taps. */
const TURN_MS = 8;
/** Bytes decoded between two looks at the clock. */
const PIECE_BYTES = 2 ** 16;

/** Gives a function that pauses long work now and then. No pauses on a hidden page: its timers hardly run. */
function createPauses(): () => Promise<void> | undefined {
  let startedAt = performance.now();
  return () => {
    if (performance.now() - startedAt < TURN_MS) return;
    if (typeof document !== "undefined" && document.visibilityState === "hidden") return;
    return new Promise((resolve) => {
      after(0, () => {
        startedAt = performance.now();
        resolve();
      });
    });
  };
}

function endOfString(text: string, from: number): number {
  let end = from;
  let slashes = 0;
  do {
    end = text.indexOf('"', end + 1);
    if (end < 0) return text.length;
    slashes = 0;
    while (text[end - 1 - slashes] === "\\") slashes += 1;
  } while (slashes % 2 === 1);
  return end;
}

/** Where the element that begins at `from` ends: at the comma after it, or at the end of its list. */
function endOfElement(text: string, from: number): number {
  let depth = 0;
  for (let at = from; at < text.length; at++) {
    const sign = text[at];
    if (sign === '"') at = endOfString(text, at);
    else if (sign === "{" || sign === "[") depth += 1;
    else if (sign === "," && depth === 0) return at;
    else if ((sign === "}" || sign === "]") && --depth < 0) return at;
  }
  return text.length;
}

/** A hash in place of the element's text, which would take more memory than the record. */
function fingerprint(text: string): number {
  let [high, low] = [0, 0];
  for (let at = 0; at < text.length; at++) {
    const code = text.charCodeAt(at) + 1;
    high = Math.imul(high ^ code, 2654435761);
    low = Math.imul(low ^ code, 1597334677);
  }
  return (high >>> 0) * 2 ** 32 + (low >>> 0);
}

/**
 * Reads a long list that is asked for again and again and hardly changes. An element whose text is the same as in the
 * last reply keeps its record and isn't parsed again; pauses between the elements let the page answer taps.
 */
export class ListReader<T extends { id: string | number }> {
  /** The first reply's records by their ids, until the second one has come. */
  #first: ReadonlyMap<T["id"], T> | null = null;
  /** The last reply's records by the fingerprints of their texts. */
  #known: ReadonlyMap<number, T> = new Map();

  /** What the reply says, whether it is a list or a refusal; fails when that isn't JSON. */
  async read(reply: Response): Promise<unknown> {
    if (this.#first || this.#known.size > 0) return this.#readAgain(await reply.arrayBuffer());
    // the first list is parsed in one go: until it is there the page has nothing else to do
    const list: unknown = await reply.json();
    if (Array.isArray(list)) this.#first = new Map(list.map((record: T) => [record?.id, record]));
    return list;
  }

  async #readAgain(bytes: ArrayBuffer): Promise<unknown> {
    const pause = createPauses();
    const decoder = new TextDecoder();
    let reply = "";
    for (let at = 0; at < bytes.byteLength; at += PIECE_BYTES) {
      const piece = new Uint8Array(bytes, at, Math.min(PIECE_BYTES, bytes.byteLength - at));
      reply += decoder.decode(piece, { stream: true });
      await pause();
    }
    const text = reply.trim();
    if (!text.startsWith("[") || /^\[\s*\]$/.test(text)) return JSON.parse(text);

    const list: T[] = [];
    const known = new Map<number, T>();
    let sign = 0; // the bracket or comma before an element
    do {
      const end = endOfElement(text, sign + 1);
      const said = text.slice(sign + 1, end);
      const print = fingerprint(said);
      const record = this.#recordOf(said, print);
      known.set(print, record);
      list.push(record);
      sign = end;
      await pause();
    } while (text[sign] === ",");
    if (sign !== text.length - 1 || text[sign] !== "]") throw new SyntaxError("The list doesn't end");
    this.#known = known;
    this.#first = null;
    return list;
  }

  #recordOf(said: string, print: number): T {
    const known = this.#known.get(print);
    // two texts may share a hash: without the id one chat could appear as another
    if (known && said.includes(String(known.id))) return known;
    const record = JSON.parse(said) as T;
    return keepIdentity(this.#first?.get(record?.id) ?? record, record);
  }
}
