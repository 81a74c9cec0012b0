import { useEffect, useLayoutEffect, useRef } from "react";
import { listen } from "@/platform/cleanup";
import type { NativeVideoRect } from "@/platform/host";
import { createStore, useStore } from "@/platform/store";
import { layOutFilms } from "@/stores/calls";

/** Whose film the phone draws here, and how; without `peerId` it is the own camera's. */
export type HoleProps = Pick<NativeVideoRect, "peerId" | "r" | "fit" | "over">;

const holes = new Map<HTMLElement, HoleProps>();
const shown = createStore<readonly NativeVideoRect[]>([]);

function measure(): void {
  const films = [...holes].map(([element, props]): NativeVideoRect => {
    const { x, y, width: w, height: h } = element.getBoundingClientRect();
    return { ...props, x, y, w, h };
  });
  if (JSON.stringify(films) === JSON.stringify(shown.get())) return;
  shown.set(films);
  // makes the page transparent: it would hide the films, which are drawn below it
  document.documentElement.classList.toggle("native-video", films.length > 0);
  const remotes = films.filter(({ peerId }) => peerId).sort((a, b) => Number(a.over) - Number(b.over));
  layOutFilms(remotes, films.find(({ peerId }) => !peerId) ?? null);
}

let isDue = false;
/** Measures once for all films that change together. */
function measureSoon(): void {
  if (isDue) return;
  isDue = true;
  queueMicrotask(() => {
    isDue = false;
    measure();
  });
}

/** Room for a film that the phone draws under the page: it fills its place. */
export function FilmHole({ peerId, r, fit, over }: HoleProps) {
  const place = useRef<HTMLSpanElement>(null);
  // after every drawing: the tile may have moved without a change of size
  useLayoutEffect(() => {
    holes.set(place.current!, { peerId, r, fit, over });
    measureSoon();
  });
  useEffect(() => {
    const element = place.current!;
    const observer = new ResizeObserver(measureSoon);
    observer.observe(element);
    const stop = listen(window, "resize", measureSoon);
    return () => {
      observer.disconnect();
      stop();
      holes.delete(element);
      measureSoon();
    };
  }, []);
  return <span ref={place} className="block size-full" />;
}

function outline({ x, y, w, h, r = 0 }: NativeVideoRect): string {
  const radius = Math.min(r, w / 2, h / 2);
  const corner = (dx: number, dy: number) => `a${radius} ${radius} 0 0 1 ${dx * radius} ${dy * radius}`;
  const across = w - 2 * radius;
  const down = h - 2 * radius;
  return `M${x + radius} ${y}h${across}${corner(1, 1)}v${down}${corner(-1, 1)}h${-across}${corner(-1, -1)}v${-down}${corner(1, -1)}z`;
}

/** The call's own ground, everywhere but where films are drawn. */
export function VideoHoles() {
  const films = useStore(shown);
  if (films.length === 0) return null;
  return (
    <svg aria-hidden className="pointer-events-none fixed inset-0 -z-10 size-full">
      <path
        fillRule="evenodd"
        d={`M-10 -10H100000V100000H-10z${films.map(outline).join("")}`}
        className="fill-background"
      />
    </svg>
  );
}
