import type { ReactNode } from "react";
import { classes, MaskIcon } from "@/components/kit";
import { NAV_TABS } from "@/components/shell/nav";
import type { NavTabId } from "@/server/api/records";
import { useSoftStyle } from "@/stores/theme";

/** A small sign that says something about the chat; its words are for pointers and screen readers. */
export function Mark({
  label,
  className,
  children,
}: {
  label: string;
  className?: string;
  children: ReactNode;
}) {
  return (
    <span
      role="img"
      aria-label={label}
      title={label}
      className={classes("shrink-0 text-muted-foreground", className)}
    >
      {children}
    </span>
  );
}

export function CountBadge({ count, isQuiet = false }: { count: number | string; isQuiet?: boolean }) {
  return (
    <span
      className={classes(
        "figures grid h-5 min-w-5 shrink-0 place-items-center rounded-pill px-1.5 text-tiny font-semibold",
        isQuiet ? "bg-surface-4 text-foreground" : "bg-accent text-accent-foreground",
      )}
    >
      {count}
    </span>
  );
}

export const capCount = (count: number): number | string => (count > 99 ? "99+" : count);

/** A picture for what has none: an icon on a tile of the size of an avatar. */
export function IconTile({ className, children }: { className?: string; children: ReactNode }) {
  return (
    <span
      aria-hidden
      className={classes(
        "grid size-10 shrink-0 place-items-center rounded-avatar bg-surface-4 text-foreground",
        className,
      )}
    >
      {children}
    </span>
  );
}

/** The sign that the navigation bar gives to the same place. */
export function TabTile({ id }: { id: NavTabId }) {
  const { icon: Icon, mint, size } = NAV_TABS[id];
  return (
    <IconTile className="bg-accent-soft">
      {useSoftStyle() ? <MaskIcon name={mint} size={size} /> : <Icon size={20} />}
    </IconTile>
  );
}
