/** The longest message that people can send, parsed and drawn again and again, each time from nothing. */
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { RichText } from "@/components/content/text";
import { parseMarkup } from "@/platform/markup";

const LENGTH = 4096;
const MARKS = 200;
const ROUNDS = 40;

const marks = ["**", "__", "++", "~~", "||", "`", "%%", "^^"];
const pieces = Array.from({ length: MARKS }, (_, i) => {
  const mark = marks[i % marks.length];
  return i % 20 === 0 ? `https://ovk.example/${i} ${mark}слово${mark} ` : `${mark}слово${mark} и ещё `;
});
const source = pieces.join("").padEnd(LENGTH, "текст ").slice(0, LENGTH);

function timeOnce(round: number): number {
  const box = document.body.appendChild(document.createElement("div"));
  const root = createRoot(box);
  const startedAt = performance.now();
  const { text, entities } = parseMarkup(source);
  flushSync(() => root.render(<RichText text={text} entities={entities} seed={`${round}`} />));
  const ms = performance.now() - startedAt;
  root.unmount();
  box.remove();
  return ms;
}

/** Milliseconds of each round; the first ones warm the code up. */
export const timeLongestText = (): number[] => Array.from({ length: ROUNDS }, (_, round) => timeOnce(round));
