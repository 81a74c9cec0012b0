/** A web address in a text, and what follows it up to the next blank but belongs to the sentence. */
interface FoundAddress {
  /** As written; without a scheme when it begins with "www.". */
  address: string;
  start: number;
  /** After the address, its tail excluded. */
  end: number;
}

/** As far as the next blank; the end may belong to the sentence. */
export const ADDRESS = /(?:https?:\/\/|www\.)[^\s<>"']+/i;
const ALL_ADDRESSES = new RegExp(ADDRESS, "gi");
const SENTENCE_ENDS = new Set(".,;:!?)]}»");
const OPENING: Record<string, string> = { ")": "(", "]": "[" };

const count = (text: string, character: string): number => text.split(character).length - 1;

/** The address without the full stop, bracket or quote that belongs to the sentence. */
function withoutTail(run: string): string {
  let end = run.length;
  // how many more closing than opening brackets the address holds: a closing one with its partner belongs to it
  const surplus: Record<string, number> = {};
  for (const [closing, opening] of Object.entries(OPENING)) {
    surplus[closing] = count(run, closing) - count(run, opening);
  }
  while (end > 1) {
    const last = run[end - 1]!;
    if (!SENTENCE_ENDS.has(last) || surplus[last]! <= 0) break;
    if (last in surplus) surplus[last]!--;
    end--;
  }
  return run.slice(0, end);
}

export function findAddresses(text: string): FoundAddress[] {
  return Array.from(text.matchAll(ALL_ADDRESSES), ({ 0: run, index: start }) => {
    const address = withoutTail(run);
    return { address, start, end: start + address.length };
  });
}

/** Phone keyboards begin a sentence with "Https://". */
export const withScheme = (address: string): string =>
  /^https?:\/\//i.test(address) ? address : `https://${address}`;
