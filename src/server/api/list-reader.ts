import { after, whenIdle } from "@/platform/cleanup";

/** So long a turn of the work may keep the page from answering. */
const TURN_MS = 8;
/** So much text is decoded at a time. */
const PIECE_BYTES = 2 ** 16;

/** After the first list there is much to draw. */
const LOOKED_THROUGH_WITHIN_MS = 2000;

/** Breaks long work into turns. Nobody waits for a hidden page, and its timers hardly run. */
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

/** Stands for a text that would take more room than the record it says; two different ones hardly ever share it. */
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
 * Reads a long list that is asked for again and again and hardly changes. What says the same as in the last reply
 * is the same record as then and isn't read again; the page answers between the turns of the work.
 */
export class ListReader<T extends { id: string | number }> {
  /** The last reply's records by the fingerprints of their texts; null until the first one has been looked through. */
  #known: ReadonlyMap<number, T> | null = null;

  /** Fails when the text is no list. */
  async read(bytes: ArrayBuffer): Promise<T[]> {
    if (this.#known) return this.#readAgain(bytes, this.#known);
    // whoever waits for the first list has nothing else to do with the page: it is read in one go
    const text = new TextDecoder().decode(bytes);
    const list: unknown = JSON.parse(text);
    if (!Array.isArray(list)) throw new SyntaxError("No list");
    whenIdle(LOOKED_THROUGH_WITHIN_MS, LOOKED_THROUGH_WITHIN_MS, () => {
      void this.#take(text, (_said, _print, at) => list[at] as T);
    });
    return list as T[];
  }

  async #readAgain(bytes: ArrayBuffer, held: ReadonlyMap<number, T>): Promise<T[]> {
    const pause = createPauses();
    const decoder = new TextDecoder();
    let text = "";
    for (let at = 0; at < bytes.byteLength; at += PIECE_BYTES) {
      const piece = new Uint8Array(bytes, at, Math.min(PIECE_BYTES, bytes.byteLength - at));
      text += decoder.decode(piece, { stream: true });
      await pause();
    }
    return this.#take(text, (said, print) => {
      const record = held.get(print);
      // in any case never another one's record
      return record && said.includes(String(record.id)) ? record : (JSON.parse(said) as T);
    });
  }

  /** Goes from element to element, and remembers what each of them says. */
  async #take(reply: string, recordOf: (said: string, print: number, at: number) => T): Promise<T[]> {
    const pause = createPauses();
    const text = reply.trim();
    if (!text.startsWith("[")) throw new SyntaxError("No list");
    if (/^\[\s*\]$/.test(text)) return [];

    const list: T[] = [];
    const known = new Map<number, T>();
    let sign = 0; // the bracket or comma before an element
    do {
      const end = endOfElement(text, sign + 1);
      const said = text.slice(sign + 1, end);
      const print = fingerprint(said);
      const record = recordOf(said, print, list.length);
      known.set(print, record);
      list.push(record);
      sign = end;
      await pause();
    } while (text[sign] === ",");
    if (sign !== text.length - 1 || text[sign] !== "]") throw new SyntaxError("The list doesn't end");
    this.#known = known;
    return list;
  }
}
