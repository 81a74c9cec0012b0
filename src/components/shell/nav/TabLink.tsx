import { type ReactNode, useLayoutEffect, useRef } from "react";
import { Link } from "react-router";
import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { NavTab } from "./tabs";

/** The tab whose link was pressed. Each screen mounts its own bar: there, the same tab's link takes the focus over. */
let pressed: string | null = null;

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
  const link = useRef<HTMLAnchorElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new bar takes the focus over
  useLayoutEffect(() => {
    if (!isActive || pressed !== tab.id) return;
    pressed = null;
    if (document.activeElement === document.body) link.current?.focus({ preventScroll: true });
  }, []);
  return (
    <Link
      ref={link}
      to={tab.to}
      aria-label={label}
      title={label}
      aria-current={isActive ? "page" : undefined}
      data-tab={tab.id}
      draggable={false}
      onContextMenu={(event) => event.preventDefault()}
      onDragStart={(event) => event.preventDefault()}
      onClick={() => {
        pressed = isActive ? null : tab.id;
        onTap?.();
      }}
      className={classes("relative select-none", className)}
    >
      {children}
    </Link>
  );
}
