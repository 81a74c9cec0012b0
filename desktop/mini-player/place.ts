import type { Area, WindowOptions } from "../host";
import type { ShellSettings } from "../shell";

export const SIZE = { width: 360, height: 74 };
const CORNER_GAP = 16;
/** At least this much of the window must lie on a screen, so that it can be moved back. */
const REACHABLE = { x: 40, y: 30 };

/** Where the user left the window. If that screen is gone: the upper right of the primary one, the first of `areas`. */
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
