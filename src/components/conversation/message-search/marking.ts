interface TextPart {
  text: string;
  isMarked: boolean;
}

/**
 * Cuts a text where the query occurs in it, in whatever case. Lower-casing can change a letter's length ("İ"), so each
 * lower-cased place remembers which letter it came from.
 */
export function markQuery(text: string, query: string): TextPart[] {
  const wanted = Array.from(query.trim(), (letter) => letter.toLowerCase()).join("");
  if (!wanted) return [{ text, isMarked: false }];
  const starts: number[] = [];
  const ends: number[] = [];
  let lowered = "";
  let place = 0;
  for (const letter of text) {
    const small = letter.toLowerCase();
    for (let i = 0; i < small.length; i++) {
      starts.push(place);
      ends.push(place + letter.length);
    }
    lowered += small;
    place += letter.length;
  }

  const parts: TextPart[] = [];
  const add = (from: number, to: number, isMarked: boolean) => {
    if (to > from) parts.push({ text: text.slice(from, to), isMarked });
  };
  let done = 0;
  for (let at = lowered.indexOf(wanted); at >= 0; at = lowered.indexOf(wanted, at + wanted.length)) {
    const end = ends[at + wanted.length - 1]!;
    add(done, starts[at]!, false);
    add(Math.max(done, starts[at]!), end, true);
    done = end;
  }
  add(done, text.length, false);
  return parts;
}
