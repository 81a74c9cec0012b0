import { Tooltip as Toolkit } from "radix-ui";
import type { ReactNode } from "react";

interface TooltipProps {
  text: ReactNode;
  side?: "top" | "right" | "bottom" | "left";
  /** The one element it belongs to. */
  children: ReactNode;
}

/** A short explanation where a pointer rests or the focus stands; fingers don't get it, so nothing may depend on it. */
export function Tooltip({ text, side = "top", children }: TooltipProps) {
  return (
    <Toolkit.Provider delayDuration={400}>
      <Toolkit.Root>
        {/* without the browser's own tooltip beside ours */}
        <Toolkit.Trigger asChild title="">
          {children}
        </Toolkit.Trigger>
        <Toolkit.Portal>
          <Toolkit.Content
            side={side}
            sideOffset={6}
            collisionPadding={8}
            className="popover-panel lift-2 z-popover max-w-60 rounded-[10px] bg-foreground px-2.5 py-1.5 text-small font-medium text-background [--popover-origin:var(--radix-tooltip-content-transform-origin)]"
          >
            {text}
          </Toolkit.Content>
        </Toolkit.Portal>
      </Toolkit.Root>
    </Toolkit.Provider>
  );
}
