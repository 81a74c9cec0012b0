import type { ReactNode } from "react";
import { classes, IconButton } from "@/components/kit";

interface PlayerButtonProps {
  label: string;
  onClick: () => void;
  /** The button that plays and pauses. */
  isMain?: boolean;
  /** For buttons that switch something on and off. */
  isPressed?: boolean;
  className?: string;
  children: ReactNode;
}

/** Its size is in pixels: with large text a player must not push its last button off a phone's screen. */
export const PlayerButton = ({
  label,
  onClick,
  isMain = false,
  isPressed,
  className,
  children,
}: PlayerButtonProps) => (
  <IconButton
    label={label}
    variant={isMain ? "primary" : "plain"}
    aria-pressed={isPressed}
    onClick={onClick}
    className={classes(isMain ? "mx-0.5 size-[36px]" : "size-[32px]", className)}
  >
    {children}
  </IconButton>
);
