/**
 * Emoji that are younger than the set, put together from its pictures. A part is another emoji by its code, with what
 * to do with it, or a piece of drawing on the same 128 × 128 grid.
 */
type Part = string | { code: string; change?: string; colors?: Record<string, string> };

const INK = "#422b0d";
const line = (d: string, width = 5) =>
  `<path d="${d}" fill="none" stroke="${INK}" stroke-width="${width}" stroke-linecap="round"/>`;
/** A hand laid over a face: where its middle comes, how large and how turned. */
const hand = (code: string, x: number, y: number, size: number, turn = 0): Part => ({
  code,
  change: `translate(${x} ${y}) rotate(${turn}) scale(${size}) translate(-64 -64)`,
});

const PALE = "1f636";

export const LATER: Record<string, readonly Part[]> = {
  // melting
  "1fae0": [
    `<ellipse cx="64" cy="113" rx="58" ry="11" fill="#f4a223"/><ellipse cx="62" cy="111" rx="54" ry="9" fill="#fdd835"/>`,
    { code: "1f642", change: "translate(8 14) scale(.88 .8) rotate(6 64 64)" },
    `<path d="M22 84c-2 10-6 14-5 22 1 7 11 7 12-1 1-6-3-10-2-18zM100 88c0 9 5 12 4 19-1 7-11 6-11-1 0-6 3-9 2-16z" fill="#fbc52c"/>`,
  ],
  // saluting
  "1fae1": [PALE, line("M48 88h32"), hand("1f91a", 95, 32, 0.46, -62)],
  // a hand over the mouth
  "1fae2": [PALE, hand("1f91a", 62, 93, 0.56, -78)],
  // peeking between the fingers
  "1fae3": [PALE, line("M50 91c8-5 20-5 28 0"), hand("270b", 40, 70, 0.66, 12)],
  // undecided
  "1fae4": [PALE, line("M45 95c10-2 26-8 38-12")],
  // holding back tears
  "1f979": [
    "1f97a",
    `<path d="M26 74c5 5 19 6 25 0 1 6-5 10-12 10s-13-4-13-10zM76 74c6 6 20 5 25 0 0 6-6 10-13 10s-13-4-12-10z" fill="#81d4fa"/>`,
  ],
  "1fa77": [{ code: "2764", colors: { "#f44336": "#f78fb3", "#c33": "#e0668f", "#ff8a80": "#ffd3e0" } }],
  "1fa75": [{ code: "2764", colors: { "#f44336": "#6ec6f5", "#c33": "#3f9fd6", "#ff8a80": "#d3f0ff" } }],
  // a heart between two hands
  "1faf6": [
    hand("1f450", 64, 80, 0.74),
    { code: "2764", change: "translate(64 30) scale(.4) translate(-64 -64)" },
  ],
};

/** Draws one of them with `read`, which gives the set's own pictures. */
export function assemble(parts: readonly Part[], read: (code: string) => string | null): string {
  const drawn = parts.map((part) => {
    const { code, change = "", colors = {} } = typeof part === "string" ? { code: part } : part;
    if (code.startsWith("<")) return code;
    let picture = (read(code) ?? "").replace("<svg ", '<svg width="128" height="128" ');
    for (const [from, to] of Object.entries(colors)) picture = picture.replaceAll(from, to);
    return `<g transform="${change}">${picture}</g>`;
  });
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 128 128">${drawn.join("")}</svg>`;
}
