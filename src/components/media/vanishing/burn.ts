/*
 * Moves a wavy line of flame up the bubble and clips away what lies below it. Each frame computes
 * one row of points and uses it twice: for the three strokes of the overlay and for the lower edge
 * of the bubble's clip path, so flame and edge stay together. Sparks, smoke and small flames are
 * thrown off at intervals while the line is inside the bubble.
 */
import { DELETE_ANIMATION_MS } from "./playing";
import type { Stage } from "./Stage";

const SVG = "http://www.w3.org/2000/svg";
const SPARKS_EVERY_MS = 55;

/** Soot a little above the flame, the flame, its bright core. */
const LINES = [
  { stroke: "rgba(45, 20, 5, 0.6)", "stroke-width": "10", transform: "translate(0 -5)" },
  { stroke: "#ff7a1a", "stroke-width": "4.5" },
  { stroke: "#ffe48a", "stroke-width": "1.6" },
];

/**
 * Slow at both ends: 0.25 gives 0.125, 0.5 gives 0.5 and 0.75 gives 0.875.
 */
const easeInOut = (p: number): number => (p < 0.5 ? 2 * p * p : 1 - (2 - 2 * p) ** 2 / 2);

/** A line of flame rises through it and leaves nothing below. */
export function burn(stage: Stage): void {
  const { w, h, box, bubble } = stage;
  const phase = Math.random() * 6;
  const segments = Math.max(10, Math.round(w / 7));

  const overlay = document.createElementNS(SVG, "svg");
  overlay.setAttribute("viewBox", `0 0 ${w} ${h}`);
  const lines = LINES.map((look) => {
    const line = document.createElementNS(SVG, "polyline");
    const style = { fill: "none", "stroke-linecap": "round", "stroke-linejoin": "round", ...look };
    for (const [name, value] of Object.entries(style)) line.setAttribute(name, value);
    return line;
  });
  overlay.append(...lines);
  // One unit of the view box is one pixel here, so the points serve the overlay and the clip path
  // without conversion.
  stage.add(overlay, 6, {
    left: `${box.x}px`,
    top: `${box.y}px`,
    width: `${w}px`,
    height: `${h}px`,
    overflow: "hidden",
    borderRadius: getComputedStyle(bubble).borderRadius || "16px",
    filter: "drop-shadow(0 0 3px rgba(255, 110, 0, 0.9))",
  });
  stage.animate(
    bubble,
    { filter: ["sepia(0) brightness(1)", "sepia(0.55) brightness(0.8)"] },
    DELETE_ANIMATION_MS,
  );

  let nextSparks = 0;
  const draw = (progress: number, time: number) => {
    // Runs from 1.15 h, below the bubble, to -0.27 h, above it. At 40 px high that is from 46 to
    // -10.8, which leaves room for the waves of up to 4.7 px at both ends.
    const base = h * (1.15 - 1.42 * easeInOut(progress));
    const heights: number[] = [];
    const points = Array.from({ length: segments + 1 }, (_, j) => {
      const x = (w * j) / segments;
      const y =
        base +
        3 * Math.sin(x / 10 + phase + 9 * progress) +
        1.7 * Math.sin(x / 4.3 + 1.7 * phase - 14 * progress);
      heights.push(y);
      return { x: x.toFixed(1), y: y.toFixed(1) };
    });
    const path = points.map(({ x, y }) => `${x},${y}`).join(" ");
    for (const line of lines) line.setAttribute("points", path);
    // points above the bubble are moved to its edge: else a thin line of it would stay
    const rest = points.toReversed().map(({ x, y }) => `${x}px max(0px, ${y}px)`);
    // Keeps the part above the flame: along the top edge to the right, then back to the left along
    // the line, hence the reversed points.
    bubble.style.clipPath = `polygon(0 0, ${w}px 0, ${rest.join(", ")})`;

    const middle = heights.reduce((sum, y) => sum + y, 0) / heights.length;
    if (time > nextSparks && middle > 2 && middle < h - 2) {
      nextSparks = time + SPARKS_EVERY_MS;
      addSparks(stage, middle);
    }
  };
  // Ends at 864 ms. In a bubble lower than about 17 px, wave troughs can still reach inside at the
  // end, so the opacity hides what is left.
  stage.eachFrame(0.96 * DELETE_ANIMATION_MS, draw, () => {
    overlay.remove();
    bubble.style.opacity = "0";
  });
}

function addSparks(stage: Stage, height: number): void {
  const { w, box } = stage;
  // The height counts from the bubble's top, crumbs are placed in the row, so the box is added.
  // Sparks keep 6 px from the sides where the width allows it.
  const spark = { x: box.x + 6 + Math.random() * Math.max(4, w - 12), y: box.y + height };
  stage.addCrumbs(spark, Math.random() < 0.5 ? "#ffb02e" : "#ff5a00", { count: 2, isRising: true });
  if (Math.random() < 0.45) {
    const smoke = { x: box.x + Math.random() * w, y: box.y + height - 6 };
    stage.addCrumbs(smoke, "rgba(110, 110, 110, 0.45)", { count: 1, isRising: true });
  }
  if (Math.random() < 0.5) {
    stage.addPuff("🔥", spark, 12 + Math.random() * 6, 12 + Math.random() * 10, 380);
  }
}
