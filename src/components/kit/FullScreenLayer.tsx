import { Dialog as Toolkit } from "radix-ui";
import { type ComponentProps, useState } from "react";
import { useBackAction } from "@/platform/viewport";
import { classes } from "./classes";

/** From the lowest to the highest. Questions lie between "popover" and "call". */
const LEVELS = { sheet: "z-sheet", viewer: "z-viewer", popover: "z-popover", call: "z-call" };

interface FullScreenLayerProps extends ComponentProps<typeof Toolkit.Content> {
  /** The layer's name for screen readers. */
  label: string;
  /** Escape or the back action: the layer's own way out, which may leave one of its modes first. */
  onCancel: () => void;
  /** Of two layers on one level the one opened later lies on top. */
  level?: keyof typeof LEVELS;
}

/**
 * Covers the whole window for as long as it is mounted: viewers, croppers, editors. It belongs to the same stack as
 * the dialogs, so it takes presses over an open sheet, and only the topmost of all hears Escape and the back action.
 * Its content keeps clear of the safe areas itself.
 */
export function FullScreenLayer({
  label,
  onCancel,
  level = "sheet",
  className,
  children,
  ...props
}: FullScreenLayerProps) {
  const [focusedBefore] = useState(() => document.activeElement);
  useBackAction(true, onCancel);
  return (
    <Toolkit.Root open onOpenChange={onCancel}>
      <Toolkit.Portal>
        <Toolkit.Content
          aria-describedby={undefined}
          data-keep-panel
          onInteractOutside={(event) => event.preventDefault()}
          onOpenAutoFocus={(event) => {
            // focuses the layer itself: a focused button would be pressed by the next Enter or space
            event.preventDefault();
            (event.currentTarget as HTMLElement).focus({ preventScroll: true });
          }}
          onCloseAutoFocus={(event) => {
            event.preventDefault();
            if (focusedBefore instanceof HTMLElement) focusedBefore.focus({ preventScroll: true });
          }}
          {...props}
          className={classes(
            "clear-of-bars fixed inset-0 flex animate-[appear_var(--transition-duration-normal)_ease-out] flex-col bg-background outline-none select-none",
            LEVELS[level],
            className,
          )}
        >
          <Toolkit.Title className="sr-only">{label}</Toolkit.Title>
          {children}
        </Toolkit.Content>
      </Toolkit.Portal>
    </Toolkit.Root>
  );
}
