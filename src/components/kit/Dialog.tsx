import { Dialog as Toolkit } from "radix-ui";
import { type ComponentProps, type ReactNode, type RefObject, useRef, useState } from "react";
import { standing } from "@/platform/edges";
import { useT } from "@/platform/i18n";
import { useBackAction, useKeyboardInset } from "@/platform/viewport";
import { IconButton } from "./Button";
import { classes } from "./classes";
import { MaskIcon } from "./MaskIcon";

interface DialogProps {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  children: ReactNode;
}

/** The modal dialog: `<Dialog open onOpenChange><DialogContent>…`. Escape and the back action close it. */
export function Dialog({ open, onOpenChange, children }: DialogProps) {
  useBackAction(open, () => onOpenChange(false));
  return (
    <Toolkit.Root open={open} onOpenChange={onOpenChange}>
      {children}
    </Toolkit.Root>
  );
}

export interface DialogContentProps extends ComponentProps<typeof Toolkit.Content> {
  /** The cross in the corner; on unless the dialog has its own way out. */
  withClose?: boolean;
  /** Classes of what lies between the dialog and the page, to lift both to another layer. */
  scrimClassName?: string;
}

/** Notes what had the focus, before anything of the dialog can take it. */
function OpenerNote({ opener }: { opener: RefObject<Element | null> }) {
  useState(() => {
    opener.current = document.activeElement;
  });
  return null;
}

/** A sheet at the bottom on narrow screens, a panel in the middle on wide ones. */
export function DialogContent({
  withClose = true,
  scrimClassName,
  className,
  children,
  style,
  ...props
}: DialogContentProps) {
  const t = useT();
  const keyboardInset = useKeyboardInset();
  const focusedBefore = useRef<Element | null>(null);
  return (
    <Toolkit.Portal>
      {/* "data-keep-panel": a press here doesn't close the panel below the dialog, such as the composer's */}
      <Toolkit.Overlay
        data-keep-panel
        className={classes("dialog-scrim fixed inset-0 z-sheet", scrimClassName)}
      />
      <Toolkit.Content
        aria-describedby={undefined}
        data-keep-panel
        {...props}
        onCloseAutoFocus={(event) => {
          props.onCloseAutoFocus?.(event);
          if (event.defaultPrevented) return;
          // the toolkit knows only triggers of its own; ours are opened from anywhere
          event.preventDefault();
          const opener = focusedBefore.current;
          // what took the focus meanwhile keeps it, such as the field of a chat that the dialog opened
          if (!document.activeElement?.contains(opener)) return;
          if (opener instanceof HTMLElement) opener.focus({ preventScroll: true });
        }}
        style={{
          maxHeight: `min(var(--sheet-most, 100dvh), calc(var(--app-height, 100dvh) - var(--sat) - 12px - ${keyboardInset}px))`,
          ...style,
        }}
        className={classes(
          "dialog-panel plate-raised kb-lift fixed inset-x-0 bottom-0 z-sheet mx-auto grid w-full max-w-120 grid-cols-[minmax(0,1fr)] gap-5 overflow-y-auto overscroll-contain rounded-b-none p-edge pb-[calc(var(--sab)+20px)]",
          "wide:inset-y-0 wide:my-auto wide:h-fit wide:max-w-105 wide:rounded-card wide:p-6",
          className,
        )}
      >
        <OpenerNote opener={focusedBefore} />
        {children}
        {withClose && (
          <Toolkit.Close asChild>
            <IconButton
              label={t("Закрыть")}
              className="absolute top-[12px] right-[12px] size-[40px] text-muted-foreground"
            >
              <MaskIcon name="close" size={20} />
            </IconButton>
          </Toolkit.Close>
        )}
      </Toolkit.Content>
    </Toolkit.Portal>
  );
}

export function DialogHeader({ className, ...props }: ComponentProps<"div">) {
  return (
    <div
      {...props}
      className={classes("flex flex-col gap-1.5 px-[36px] text-center wide:pl-0 wide:text-left", className)}
    />
  );
}
/** Tells toasts where the title and the cross are, so that they don't cover them. */
const keepHeadClear = (title: HTMLElement | null) =>
  standing.sheet(title?.closest<HTMLElement>(".dialog-panel") ?? null);

export function DialogTitle({ className, ...props }: ComponentProps<typeof Toolkit.Title>) {
  return (
    <Toolkit.Title
      ref={keepHeadClear}
      {...props}
      className={classes("text-title font-semibold text-balance", className)}
    />
  );
}
export function DialogDescription({ className, ...props }: ComponentProps<typeof Toolkit.Description>) {
  return (
    <Toolkit.Description {...props} className={classes("text-small text-muted-foreground", className)} />
  );
}
/** The dialog's buttons: one under another for thumbs, in a row at the right on wide screens. */
export function DialogFooter({ className, ...props }: ComponentProps<"div">) {
  return (
    <div
      {...props}
      className={classes(
        "flex flex-col-reverse gap-2 [&>*]:text-body wide:flex-row wide:justify-end",
        className,
      )}
    />
  );
}
