/*
 * Wraps the Radix dropdown so that a finger opens it by a finished tap and not by the first touch.
 * Menu owns the open state, which the toolkit, the back action and the trigger's click all change.
 * It passes its other props on to MenuContent, which draws the plate in a portal; MenuItem draws
 * one row on it.
 */
import { DropdownMenu as Toolkit } from "radix-ui";
import { type ComponentProps, type ReactNode, useRef, useState } from "react";
import { standing } from "@/platform/edges";
import { useBackAction } from "@/platform/viewport";
import { classes } from "./classes";

/** A menu at the button that opens it: `<Menu trigger={<IconButton …/>}><MenuItem …/></Menu>`. */
export function Menu({
  trigger,
  children,
  className,
  ...props
}: { trigger: ReactNode } & ComponentProps<typeof Toolkit.Content>) {
  const [isOpen, setOpen] = useState(false);
  useBackAction(isOpen, () => setOpen(false));
  // Written on pointer down and read by the click that follows; nothing drawn depends on it, so a
  // ref will do. A pen counts as touch here, as everything but a mouse does.
  const isTouched = useRef(false);
  return (
    <Toolkit.Root open={isOpen} onOpenChange={setOpen}>
      <Toolkit.Trigger
        asChild
        onPointerDown={(event) => {
          // the toolkit would open it now, but a finger may be about to scroll: only its tap counts
          isTouched.current = event.pointerType !== "mouse";
          // Radix skips its own pointer down handler once the default is prevented. A mouse press
          // goes through to it, so the click below has nothing to do then.
          if (isTouched.current) event.preventDefault();
        }}
        onClick={() => {
          if (isTouched.current) setOpen(true);
        }}
      >
        {trigger}
      </Toolkit.Trigger>
      <MenuContent align="end" {...props} className={classes("min-w-52 max-w-75", className)}>
        {children}
      </MenuContent>
    </Toolkit.Root>
  );
}

/** The plate that a menu's entries stand on. */
export function MenuContent({ className, ...props }: ComponentProps<typeof Toolkit.Content>) {
  // What stands before the spread is a default that callers may replace: a ref of their own would
  // take the place of standing.menu. Classes are merged in after it.
  return (
    <Toolkit.Portal>
      <Toolkit.Content
        sideOffset={6}
        collisionPadding={12}
        ref={standing.menu}
        data-keep-panel
        {...props}
        className={classes(
          "popover-panel plate-raised focus-inside z-popover max-h-(--radix-dropdown-menu-content-available-height) overflow-y-auto p-1.5 [--popover-origin:var(--radix-dropdown-menu-content-transform-origin)]",
          className,
        )}
      />
    </Toolkit.Portal>
  );
}

/**
 * The icon's column has a fixed width, so labels line up among rows that have icons; without one
 * the label starts at the row's edge.
 */
export function MenuItem({
  icon,
  danger = false,
  className,
  children,
  ...props
}: { icon?: ReactNode; danger?: boolean } & ComponentProps<typeof Toolkit.Item>) {
  return (
    <Toolkit.Item
      {...props}
      className={classes(
        "flex min-h-11 cursor-pointer items-center gap-3 rounded-[calc(var(--radius)-6px)] px-3 py-2 text-row outline-none select-none data-disabled:cursor-default data-disabled:opacity-50 data-highlighted:bg-surface-3",
        danger && "font-medium text-destructive",
        className,
      )}
    >
      {icon && <span className="grid w-5 shrink-0 place-items-center">{icon}</span>}
      {children}
    </Toolkit.Item>
  );
}
