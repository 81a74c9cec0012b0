import type { ReactNode } from "react";
import { Link } from "react-router";
import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { NavTab } from "./tabs";

/** A tab's link. It is a button to the user: no dragging, no link menu. */
export function TabLink({
  tab,
  isActive,
  onTap,
  className,
  children,
}: {
  tab: NavTab;
  isActive: boolean;
  onTap?: () => void;
  className?: string;
  children: ReactNode;
}) {
  const t = useT();
  const label = t(tab.label);
  return (
    <Link
      to={tab.to}
      aria-label={label}
      title={label}
      aria-current={isActive ? "page" : undefined}
      data-tab={tab.id}
      draggable={false}
      onContextMenu={(event) => event.preventDefault()}
      onDragStart={(event) => event.preventDefault()}
      onClick={onTap}
      className={classes("relative select-none", className)}
    >
      {children}
    </Link>
  );
}
