/*
 * Blacks out a message on a copy of its bubble and then lets that copy shrink and fade. The
 * letters and emoji are measured on the copy, each gets a hidden bar, and the real bubble is
 * hidden before timers on the stage show the bars group by group. Without text, or without a
 * measurable letter, the stage goes to dissolve instead.
 */
import { dissolve } from "./dissolve";
import { DELETE_ANIMATION_MS } from "./playing";
import type { Box, Stage } from "./Stage";

const MOST_BARS = 500;
const MOST_GROUPS = 22;
/**
 * The last group is due at 0.6 of the time, while the copy keeps full opacity until 0.76, so the
 * bars are complete before the fading begins.
 */
const COVERED_AFTER_MS = 0.6 * DELETE_ANIMATION_MS;

interface Item {
  box: Pick<DOMRect, "left" | "top" | "width" | "height">;
  colour: string;
}

function hasText(bubble: HTMLElement): boolean {
  return [...bubble.querySelectorAll(".text-body")].some(
    (text) => text.textContent?.trim() || text.querySelector(".noto-inline"),
  );
}

/** Every letter and emoji with its place, in reading order. */
function readItems(copy: HTMLElement): Item[] {
  const items: Item[] = [];
  const range = document.createRange();
  const colourOf = (element: Element | null) => (element ? getComputedStyle(element).color : "currentcolor");

  const visit = (node: Node): void => {
    if (items.length >= MOST_BARS) return;
    if (node instanceof Element) {
      if (node.matches(".noto-inline, .noto-emoji")) {
        items.push({ box: node.getBoundingClientRect(), colour: colourOf(node) });
      } else for (const child of node.childNodes) visit(child);
      return;
    }
    if (!(node instanceof Text)) return;
    const colour = colourOf(node.parentElement);
    let at = 0;
    // The loop steps by code points, but a Range counts UTF-16 units. Adding letter.length keeps
    // `at` right after a character that takes two units.
    for (const letter of node.data) {
      range.setStart(node, at);
      at += letter.length;
      if (!letter.trim()) continue;
      range.setEnd(node, at);
      const box = range.getClientRects()[0];
      if (box && box.width > 0) items.push({ box, colour });
    }
  };
  for (const child of copy.childNodes) visit(child);
  return items;
}

function addBar(copy: HTMLElement, { box, colour }: Item, around: DOMRect): HTMLElement {
  const bar = document.createElement("span");
  const place: Box = {
    x: box.left - around.left,
    y: box.top - around.top + 0.1 * box.height,
    w: box.width + 0.5,
    h: 0.8 * box.height,
  };
  Object.assign(bar.style, {
    position: "absolute",
    left: `${place.x}px`,
    top: `${place.y}px`,
    width: `${place.w}px`,
    height: `${place.h}px`,
    background: colour,
    visibility: "hidden",
  });
  copy.append(bar);
  return bar;
}

/** A marker covers letter after letter. A message without text dissolves. */
export function redact(stage: Stage): void {
  const copy = hasText(stage.bubble) ? stage.addCopy({ overflow: "hidden" }) : null;
  // all places first: a bar put in between would make the page measure itself anew for each letter
  const items = copy ? readItems(copy) : [];
  if (!copy || items.length === 0) {
    // Text may be present and still yield no box, so the unused copy has to go before dissolve
    // takes over the stage.
    copy?.remove();
    dissolve(stage);
    return;
  }
  const around = copy.getBoundingClientRect();
  const bars = items.map((item) => addBar(copy, item, around));
  stage.hideBubble();

  const groups = Math.min(bars.length, MOST_GROUPS);
  // Rounding up leaves no bar out, but late groups may be empty: 50 bars in 22 groups give a size
  // of 3, so group 16 shows the last two and groups 17 to 21 show nothing.
  const size = Math.ceil(bars.length / groups);
  for (let group = 0; group < groups; group++) {
    stage.after(((group + 1) * COVERED_AFTER_MS) / groups, () => {
      for (const bar of bars.slice(group * size, (group + 1) * size)) bar.style.visibility = "visible";
    });
  }
  const frames = [
    { opacity: 1, transform: "none" },
    { offset: 0.76, opacity: 1, transform: "none" },
    { opacity: 0, transform: "scale(0.96)" },
  ];
  stage.animateAway(copy, frames, DELETE_ANIMATION_MS, "ease-in");
}
