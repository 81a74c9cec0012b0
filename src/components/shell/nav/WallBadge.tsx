/*
 * Supplies the number of new Wall posts, first from the cache and then from events, and draws it
 * as a small badge.
 */
import { useEffect, useState } from "react";
import { classes } from "@/components/kit";
import { on } from "@/platform/events";
import { useT } from "@/platform/i18n";
import { readCache } from "@/server/cache";

/** New posts on the Wall since the user last looked. */
export function useWallNewCount(): number {
  const [count, setCount] = useState(() => readCache("wall")?.new_count ?? 0);
  // What `on` returns unsubscribes, and so serves as the effect's cleanup. An event without a Wall
  // sets the count to 0.
  useEffect(() => on("velk:wall", (wall) => setCount(wall?.new_count ?? 0)), []);
  return count;
}

export function WallBadge({ n, className }: { n: number; className?: string }) {
  const t = useT();
  // Nothing is drawn for 0. For 100 the badge shows "99+", while its label still tells the full
  // number.
  if (n <= 0) return null;
  return (
    <span
      role="img"
      aria-label={t("Новых постов: {n}", { n })}
      className={classes(
        "text-first figures grid h-4.5 w-max min-w-4.5 place-items-center rounded-pill bg-accent px-[5px] text-[length:min(0.6875rem,14px)] leading-none font-semibold whitespace-nowrap text-accent-foreground ring-2 ring-card",
        className,
      )}
    >
      {n > 99 ? "99+" : n}
    </span>
  );
}
