/*
 * Draws a held message as a lifted copy between a bar of quick reactions and its menu.
 * `LiftedLayer` gets the menu's items and a `measure` function, which turns the bubble's rectangle
 * and the room on the screen into one place through `placeLifted`. That place then positions both
 * the copy and the bar, so the parts stay aligned with each other. Choices are only reported
 * through the callbacks; nothing here changes the message.
 */
import type { CSSProperties } from "react";
import { AnimatedEmoji } from "@/components/content/emoji";
import {
  classes,
  growing,
  LiftedCopy,
  LiftedLayer,
  type LongPressMenuItem,
  MaskIcon,
  readScreenRoom,
  rising,
} from "@/components/kit";
import { useT } from "@/platform/i18n";
import { REACTIONS } from "@/stores/settings";
import { placeLifted } from "./place";

/**
 * The length of this list also goes into `placeLifted`, which derives the bar's width from it.
 */
const QUICK_BAR_REACTIONS = REACTIONS.slice(0, 6);
const GLYPH_PX = 30;
/**
 * The glyphs start one after another: the first after 80 ms, the second after 130, the sixth after
 * 330.
 */
const FIRST_PLAYS_AFTER_MS = 80;
const NEXT_PLAYS_AFTER_MS = 50;

interface MessageLongPressMenuProps {
  /** The message's bubble. */
  anchor: HTMLElement;
  isOwn: boolean;
  items: readonly LongPressMenuItem[];
  /** Keys of the reactions that the user has put on it. */
  mine: ReadonlySet<string>;
  /**
   * The bar doesn't close the menu itself after a tap; whoever passes the callback has to do that.
   */
  onReact: (emoji: string) => void;
  onMoreReactions: () => void;
  onClose: () => void;
}

/** The message stands above the blurred chat, with the quick reactions over it and its menu below. */
export function MessageLongPressMenu(props: MessageLongPressMenuProps) {
  const { anchor, isOwn, items, onClose } = props;
  const side = isOwn ? "right" : "left";
  // Without a menu element the height is undefined, and `placeLifted` relies on its estimate from
  // the number of items and the divider. Once there is one, `scrollHeight` counts the entries that
  // are scrolled out of view too, so a menu with limited height still reports all that it needs.
  const measure = (menu: HTMLElement | null) =>
    placeLifted(anchor.getBoundingClientRect(), readScreenRoom(), {
      isOwn,
      items: items.length,
      hasDivider: items.some(({ apart }) => apart),
      reactions: QUICK_BAR_REACTIONS.length,
      menuHeight: menu?.querySelector('[role="menu"]')?.scrollHeight,
    });
  return (
    <LiftedLayer items={items} onClose={onClose} measure={measure} side={side} curve="0.2, 0.9, 0.3, 1.15">
      {(place, isLifted) => (
        <>
          <LiftedCopy
            original={anchor}
            className={classes("pointer-events-none absolute", place.clipped && "overflow-hidden")}
            style={rising(place, isLifted, "0.2, 0.8, 0.2, 1")}
          />
          <QuickBar
            {...props}
            className={isLifted ? undefined : "scale-60 opacity-0"}
            style={{
              top: place.barTop,
              left: place.barLeft,
              width: place.barW,
              transformOrigin: `bottom ${side}`,
              ...growing("0.2, 0.9, 0.3, 1.2"),
            }}
          />
        </>
      )}
    </LiftedLayer>
  );
}

/**
 * The reaction buttons share the width and may shrink, while the last button keeps its 40 pixels.
 * So a bar that `placeLifted` has narrowed for a small screen still holds all of them.
 */
function QuickBar({
  mine,
  onReact,
  onMoreReactions,
  className,
  style,
}: MessageLongPressMenuProps & { className?: string; style: CSSProperties }) {
  const t = useT();
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: keeps taps from the backdrop
    <div
      className={classes("plate-raised absolute flex h-[48px] items-center rounded-pill px-[6px]", className)}
      style={style}
      onClick={(event) => event.stopPropagation()}
    >
      {QUICK_BAR_REACTIONS.map(({ emoji, label }, at) => (
        <button
          key={emoji}
          type="button"
          aria-label={t(label)}
          aria-pressed={mine.has(emoji)}
          onClick={() => onReact(emoji)}
          className={classes(
            "press grid h-[40px] min-w-0 flex-1 place-items-center rounded-pill",
            mine.has(emoji) && "bg-primary/20",
          )}
        >
          <AnimatedEmoji
            emoji={emoji}
            size={GLYPH_PX}
            autoPlay
            delay={FIRST_PLAYS_AFTER_MS + at * NEXT_PLAYS_AFTER_MS}
          />
        </button>
      ))}
      <button
        type="button"
        aria-label={t("Ещё реакции")}
        onClick={onMoreReactions}
        className="press grid size-[40px] shrink-0 place-items-center rounded-pill text-muted-foreground"
      >
        <MaskIcon name="stkAdd" size={20} />
      </button>
    </div>
  );
}
