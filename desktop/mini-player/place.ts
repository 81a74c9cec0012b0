import type { Area, WindowOptions } from "../host";
import type { ShellSettings } from "../shell";

export const SIZE = { width: 360, height: 74 };
const CORNER_GAP = 16;
/** So much of the window can still be taken hold of. */
const REACHABLE = { x: 40, y: 30 };

/** Where it was left, unless that screen is gone: then at the upper right of the primary one, the first of `areas`. */
export function findPlace(saved: ShellSettings["playerWidgetPos"], areas: Area[]): WindowOptions["position"] {
  const holds = (area: Area, { x, y }: NonNullable<typeof saved>) =>
    x >= area.x - SIZE.width + REACHABLE.x &&
    x <= area.x + area.width - REACHABLE.x &&
    y >= area.y &&
    y <= area.y + area.height - REACHABLE.y;
  if (saved && areas.some((area) => holds(area, saved))) return saved;
  const [primary] = areas;
  if (!primary) return undefined;
  return { x: primary.x + primary.width - SIZE.width - CORNER_GAP, y: primary.y + CORNER_GAP };
}
