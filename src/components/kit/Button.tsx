import type { ComponentProps } from "react";
import { classes } from "./classes";
import { Spinner } from "./Spinner";

type ButtonVariant = "primary" | "secondary" | "ghost" | "destructive";
type ButtonSize = "normal" | "small";

const BASE =
  "press relative inline-flex shrink-0 items-center justify-center gap-2 rounded-control text-center text-row font-semibold wrap-break-word select-none disabled:opacity-50";
const VARIANTS: Record<ButtonVariant, string> = {
  primary: "bg-primary text-primary-foreground hover:bg-primary/90",
  secondary: "bg-surface-4 text-foreground hover:bg-surface-4/75",
  ghost: "text-primary hover:bg-primary/8 active:bg-primary/8",
  // larger text: small white letters on this red are hard to read
  destructive: "bg-destructive text-body text-destructive-foreground hover:bg-destructive/90",
};
const SIZES: Record<ButtonSize, string> = {
  normal: "min-h-11 px-5 py-2",
  small: "touch-area min-h-8 px-3.5 py-1 text-small",
};

/** A button's classes, for links that look like one. */
export const buttonLook = (variant: ButtonVariant = "primary", size: ButtonSize = "normal"): string =>
  classes(BASE, VARIANTS[variant], SIZES[size]);

export interface ButtonProps extends ComponentProps<"button"> {
  /** "primary" fills, "secondary" sits on the surface, "ghost" is bare, "destructive" warns. */
  variant?: ButtonVariant;
  size?: ButtonSize;
  /** Its work runs: it takes no taps and turns a ring in place of its label, at the same width. */
  busy?: boolean;
}

export function Button({
  variant,
  size,
  busy = false,
  disabled,
  className,
  children,
  ...props
}: ButtonProps) {
  return (
    <button
      type="button"
      {...props}
      disabled={disabled || busy}
      aria-busy={busy || undefined}
      className={classes(buttonLook(variant, size), busy && "disabled:opacity-80", className)}
    >
      {busy ? (
        <>
          <span className="invisible inline-flex items-center gap-2">{children}</span>
          <span className="absolute inset-0 grid place-items-center">
            <Spinner />
          </span>
        </>
      ) : (
        children
      )}
    </button>
  );
}

interface IconButtonProps extends Omit<ComponentProps<"button">, "aria-label"> {
  /** What it does, in words; also shown where a pointer rests. */
  label: string;
  variant?: "plain" | "pill" | "primary";
}

const ICON_VARIANTS = {
  plain: "hover:bg-ink/6 active:bg-ink/10",
  pill: "lift-1 bg-card text-ink hover:bg-surface-3",
  primary: "bg-primary text-primary-foreground hover:bg-primary/90",
};

/** A button that is only an icon; the finger gets at least 44 px whatever the drawn size. */
export function IconButton({ label, variant = "plain", className, children, ...props }: IconButtonProps) {
  return (
    <button
      type="button"
      title={label}
      {...props}
      aria-label={label}
      className={classes(
        "press touch-area inline-grid size-10 shrink-0 place-items-center rounded-pill disabled:opacity-50",
        ICON_VARIANTS[variant],
        className,
      )}
    >
      {children}
    </button>
  );
}
