import { Check } from "lucide-react";
import type { ReactNode } from "react";
import { classes } from "@/components/kit";

export interface CardProps {
  /** The share link, as it stands in the text. */
  url: string;
  /** The card stands in one of the user's own bubbles. */
  own?: boolean;
}

interface CardShellProps {
  own?: boolean;
  children: ReactNode;
}

/** Takes its colours from the text around it. Its taps don't reach the bubble. */
export function CardShell({ own, children }: CardShellProps) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: keeps taps from the bubble
    <div
      data-own-taps
      className={classes(
        "relative my-1.5 flex w-[min(72vw,20rem)] max-w-full flex-col gap-2 rounded-[12px] p-2 text-left font-normal",
        own ? "tint-12" : "tint-10",
      )}
      onClick={(event) => event.stopPropagation()}
    >
      {children}
    </div>
  );
}

interface CardHeadProps {
  picture: ReactNode;
  title: string;
  subtitle: string;
}

export function CardHead({ picture, title, subtitle }: CardHeadProps) {
  return (
    <span className="pointer-events-none relative flex flex-wrap items-center gap-2.5">
      {picture}
      <span className="min-w-[min(100%,6.5rem)] flex-1 basis-0">
        <span className="line-clamp-2 text-row font-semibold wrap-anywhere">{title}</span>
        <span className="line-clamp-2 text-small">{subtitle || "\u00A0"}</span>
      </span>
    </span>
  );
}

interface CardBoxProps extends CardHeadProps {
  own?: boolean;
  /** Opens what the card is about; without it the card does nothing. */
  onOpen?: () => void;
  children?: ReactNode;
}

/**
 * A card that is one button as a whole. Its content lies above that button and not inside it: keyboards and screen
 * readers can't reach a button within a button.
 */
export function CardBox({ own, onOpen, children, ...head }: CardBoxProps) {
  return (
    <CardShell own={own}>
      {onOpen && (
        <button
          type="button"
          aria-label={head.title}
          className="press absolute inset-0 rounded-[12px] hover:tint-6"
          onClick={onOpen}
        />
      )}
      <CardHead {...head} />
      {children}
    </CardShell>
  );
}

/** The square at the left edge. */
export const PICTURE_BOX = "size-12 shrink-0 rounded-[10px]";

/** A sign in place of a picture. */
export function CardSign({ children }: { children: ReactNode }) {
  return <span className={classes("grid place-items-center tint-15", PICTURE_BOX)}>{children}</span>;
}

interface CardActionProps {
  onTap: () => void;
  disabled?: boolean;
  /** For an action that opens and closes something. */
  isOpen?: boolean;
  children: ReactNode;
}

export function CardAction({ onTap, disabled, isOpen, children }: CardActionProps) {
  return (
    <button
      type="button"
      disabled={disabled}
      aria-expanded={isOpen}
      onClick={onTap}
      className="press relative flex min-h-9 flex-auto items-center justify-center gap-1.5 rounded-pill tint-15 px-2.5 text-small font-semibold hover:tint-20 disabled:opacity-50"
    >
      {children}
    </button>
  );
}

/** Stands in an action's place and says why there is nothing to do. */
export function CardLabel({ isDone = false, children }: { isDone?: boolean; children: ReactNode }) {
  return (
    <span className="relative flex min-h-9 flex-auto items-center justify-center gap-1 text-small">
      {isDone && <Check aria-hidden size={15} />}
      {children}
    </span>
  );
}
