/*
 * Draws one or more curves over shared places with uPlot, while React draws the note and the
 * tooltip above the canvas. One effect builds the graph and a second one hands new data to the
 * existing graph, so the build effect must come first. The graph's cursor hook reports the hovered
 * index into state, and the tooltip uses that index to read the curves. The legend is separate,
 * for callers to place where they like.
 */
import "uplot/dist/uPlot.min.css";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import uPlot from "uplot";
import { classes } from "@/components/kit";
import { formatCount } from "./formats";
import { type ChartPalette, usePalette } from "./palette";

/**
 * The color is a name in the palette, not a CSS color, so a curve follows a change of palette.
 * Values belong to the places by index and need the same length as xs.
 */
export interface Curve {
  name: string;
  color: keyof Pick<ChartPalette, "first" | "second">;
  kind: "line" | "area" | "bars";
  /** Null leaves a gap. */
  values: ReadonlyArray<number | null>;
}

interface ChartProps {
  /** Describes the graph for screen readers. */
  label: string;
  /** Places from left to right: times in ms, or plain numbers. */
  xs: readonly number[];
  /**
   * True when left out: plain numbers such as hours of a day need an explicit false.
   */
  isTime?: boolean;
  curves: readonly Curve[];
  formatTick: (x: number) => string;
  /** What the tooltip says above the values; the tick unless told otherwise. */
  formatPlace?: (x: number) => string;
  /** How much room a tick's text needs. */
  tickPx?: number;
  /** Labels every n-th point, never a place between points; 0: as many as fit. */
  tickEvery?: number;
  /**
   * Fixes the y axis at 0 to 100 and puts the sign on ticks and tooltip values; the values
   * themselves must already be percentages.
   */
  isPercent?: boolean;
  /** Marks the points themselves. */
  hasDots?: boolean;
  /** Why there is little or nothing to see. */
  note?: string;
}

const HEIGHT_PX = 190;
const AXIS_PX = 12;

/** 1, 2, 5, 10 and so on: half a message can't be sent. */
const WHOLE_STEPS = Array.from({ length: 27 }, (_, i) => [1, 2, 5][i % 3]! * 10 ** Math.floor(i / 3));

function yOptions(isPercent: boolean): { scale: uPlot.Scale; axis: uPlot.Axis } {
  if (isPercent) {
    return {
      scale: { range: [0, 100] },
      axis: { splits: () => [0, 25, 50, 75, 100], values: (_, ys) => ys.map((y) => `${y}%`) },
    };
  }
  // Leaves 8% of room above the highest value, so 50 gives an axis up to 54. The lower limit of 1
  // covers a graph of zeros or gaps, whose axis would otherwise run from 0 to 0.
  return {
    scale: { range: (_, __, max) => [0, Math.max(1, (max ?? 0) * 1.08)] },
    axis: { incrs: WHOLE_STEPS, values: (_, ys) => ys.map((y) => formatCount(y)) },
  };
}

/** Half a step of room at both ends, or the first and last bars are cut. */
function barRange(xs: ArrayLike<number>, min: number, max: number): [number, number] {
  // The first step stands for all of them: hours 0 to 23 give a range from -0.5 to 23.5. A single
  // place has no step and gets 0.5 on both sides.
  const half = xs.length > 1 ? (xs[1]! - xs[0]!) / 2 : 0.5;
  return [min - half, max + half];
}

/**
 * Returns places taken from the data itself, so a label always stands under a point.
 */
function everyNth(plot: uPlot, every: number, tickPx: number): number[] {
  const xs = [...(plot.data[0] ?? [])];
  // With 30 points, 50 px a label and a plot 650 px wide this is 1500 / 600 = 2.5, rounded up to
  // every third point. Both limits of 1 keep a very narrow plot or an empty one from giving a
  // useless step.
  const fitting = Math.max(1, Math.ceil((xs.length * tickPx) / Math.max(1, plot.width - 50)));
  return xs.filter((_, i) => i % (every || fitting) === 0);
}

/**
 * Pass the same xs and curves arrays while their content is the same: a new array sets the data
 * again.
 */
export function Chart(props: ChartProps) {
  const {
    label,
    xs,
    curves,
    isTime = true,
    tickPx = 50,
    tickEvery,
    isPercent = false,
    hasDots = false,
  } = props;
  const { note } = props;
  const palette = usePalette();
  // State instead of a ref, because the build effect has to run again once the element is there.
  const [box, setBox] = useState<HTMLElement | null>(null);
  const plot = useRef<uPlot | null>(null);
  // The index counts places in xs; left is the pointer's distance in pixels, negative when it has
  // gone, which clears this.
  const [hovered, setHovered] = useState<{ index: number; left: number } | null>(null);
  // Reads the newest formatter without being a dependency, so a caller may pass an inline function
  // and the graph isn't rebuilt on every render.
  const tick = useEffectEvent((x: number) => props.formatTick(x));
  // uPlot wants the row of places first and then one row for each curve, so curve 0 is series 1.
  const readData = useEffectEvent(() => [xs, ...curves.map(({ values }) => values)] as uPlot.AlignedData);
  // The first curve speaks for the whole graph: it decides on room at the ends and on hiding the
  // cursor's points.
  const isBars = curves[0]?.kind === "bars";
  /** What the library can't change in an existing graph: a change of this builds a new one. */
  const shape = JSON.stringify([curves.map(({ color, kind }) => [color, kind]), isTime, tickPx, tickEvery]);

  useEffect(() => {
    if (!box) return;
    // Read back from the string, so the effect depends on the content of the curves' look and not
    // on the identity of the array.
    const [lines, ...rest] = JSON.parse(shape) as [Array<[Curve["color"], Curve["kind"]]>, boolean];
    const [inTime] = rest;
    const y = yOptions(isPercent);
    // Canvas text doesn't inherit styles, so the font family is taken from the box.
    const font = `${AXIS_PX}px ${getComputedStyle(box).fontFamily}`;
    const look = { stroke: palette.axis, font, ticks: { show: false } };
    // With ms: 1 one unit of x is a millisecond, where uPlot would otherwise assume seconds.
    // Dragging is off, so a pointer moved with the button down doesn't zoom.
    const made = new uPlot(
      {
        width: box.clientWidth,
        height: HEIGHT_PX,
        ms: 1,
        legend: { show: false },
        padding: [8, 12, 0, 0],
        cursor: {
          y: false,
          drag: { x: false, y: false },
          points: {
            show: !isBars,
            size: 8,
            width: 2,
            stroke: palette.surface,
            // Series 0 is the row of places, hence the shift by one to find the curve.
            fill: (_, i) => palette[lines[i - 1]?.[0] ?? "first"],
          },
        },
        scales: {
          x: {
            time: inTime,
            ...(isBars && { range: (u: uPlot, min: number, max: number) => barRange(u.data[0], min, max) }),
          },
          y: y.scale,
        },
        axes: [
          {
            ...look,
            grid: { show: false },
            size: 28,
            space: tickPx,
            values: (_, places) => places.map((x) => tick(x)),
            ...(tickEvery !== undefined && { splits: (u: uPlot) => everyNth(u, tickEvery, tickPx) }),
          },
          { ...look, size: 44, grid: { stroke: palette.grid, width: 1 }, ...y.axis },
        ],
        series: [
          {},
          ...lines.map(([color, kind]): uPlot.Series => {
            const stroke = palette[color];
            if (kind === "bars") {
              // A bar takes 60% of its place, but at most 22 px.
              const paths = uPlot.paths.bars?.({ size: [0.6, 22], radius: 0.2 });
              return { fill: stroke, width: 0, paths, points: { show: false } };
            }
            // The area's fill appends two hex digits of opacity to the line's color, about 18%, so
            // the palette has to hold colors written as # and six digits.
            return {
              stroke,
              width: 2,
              points: { show: hasDots, size: 6, fill: stroke, width: 0 },
              ...(kind === "area" && { fill: `${stroke}2e` }),
            };
          }),
        ],
        hooks: {
          setCursor: [
            ({ cursor: { idx, left = -1 } }) =>
              setHovered(idx === null || idx === undefined || left < 0 ? null : { index: idx, left }),
          ],
        },
      },
      readData(),
      box,
    );
    // On the first render the box is still null and the data effect finds no graph to fill; that
    // is why the graph is given its data when it is built.
    plot.current = made;
    const observer = new ResizeObserver(() => made.setSize({ width: box.clientWidth, height: HEIGHT_PX }));
    observer.observe(box);
    // Also runs before each rebuild. Without destroy the old canvas would stay in the box beside
    // the new one, and clearing the ref keeps the data effect away from a destroyed graph.
    return () => {
      observer.disconnect();
      made.destroy();
      plot.current = null;
    };
  }, [box, palette, shape, isPercent, isBars, hasDots, tickPx, tickEvery]);

  // sets the data without a new graph, which would close the tooltip under the pointer
  // biome-ignore lint/correctness/useExhaustiveDependencies: read from the event above
  useEffect(() => plot.current?.setData(readData()), [xs, curves]);

  // New data can be shorter than the remembered index, say 7 places after 30 with index 20, so the
  // place is checked before the tooltip is drawn. In a box 600 px wide, a pointer at 400 is past
  // the middle and sends the tooltip to the left.
  return (
    <div className="relative" role="img" aria-label={label}>
      <div ref={setBox} className="overflow-hidden" style={{ height: HEIGHT_PX }} />
      {note && <ChartNote>{note}</ChartNote>}
      {hovered && xs[hovered.index] !== undefined && (
        <ChartTooltip
          place={(props.formatPlace ?? props.formatTick)(xs[hovered.index]!)}
          curves={curves}
          index={hovered.index}
          unit={isPercent ? "%" : ""}
          isLeft={hovered.left > (box?.clientWidth ?? 0) / 2}
        />
      )}
    </div>
  );
}

const ChartNote = ({ children }: { children: string }) => (
  <p className="pointer-events-none absolute inset-0 m-auto h-fit max-w-72 px-4 text-center text-small text-muted-foreground">
    {children}
  </p>
);

interface ChartTooltipProps {
  place: string;
  curves: readonly Curve[];
  index: number;
  unit: string;
  /** Stands at the side where the pointer isn't. */
  isLeft: boolean;
}

function ChartTooltip({ place, curves, index, unit, isLeft }: ChartTooltipProps) {
  const palette = usePalette();
  return (
    <div
      className={classes(
        "popover-panel lift-2 pointer-events-none absolute top-1 z-10 grid gap-0.5 rounded-[10px] bg-popover px-3 py-2 text-small text-popover-foreground",
        isLeft ? "left-12" : "right-1",
      )}
    >
      <span className="text-muted-foreground">{place}</span>
      {curves.map(({ name, color, values }) => {
        // A gap gets no unit, while a real 0 keeps it.
        const value = values[index];
        return (
          <span key={name} className="figures flex items-center gap-1.5">
            <span className="size-2 rounded-pill" style={{ background: palette[color] }} />
            {name}
            <b className="ml-auto pl-2 font-semibold">
              {formatCount(value)}
              {value !== null && value !== undefined && unit}
            </b>
          </span>
        );
      })}
    </div>
  );
}

/**
 * Names serve as React keys here and in the tooltip, so they must differ within one graph.
 */
export function ChartLegend({ curves }: { curves: readonly Curve[] }) {
  const palette = usePalette();
  return (
    <p className="flex flex-wrap gap-x-4 gap-y-1 text-small text-muted-foreground">
      {curves.map(({ name, color }) => (
        <span key={name} className="flex items-center gap-1.5">
          <span className="h-0.5 w-3.5 rounded-pill" style={{ background: palette[color] }} />
          {name}
        </span>
      ))}
    </p>
  );
}
