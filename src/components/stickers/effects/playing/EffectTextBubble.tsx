/*
 * Draws an effect's text as a chat bubble, the same for measuring and for flying. When raging, it
 * adds a red layer that moves behind the words and wraps the words in an element with a move of
 * its own.
 */
import type { ReactNode, Ref } from "react";
import { RichText } from "@/components/content/text";
import { classes } from "@/components/kit";
import type { TextEntity } from "@/server/api/records";
import { useMove } from "../useMove";
import { RED_RISES, TEXT_WHITENS } from "./moves";

interface EffectTextBubbleProps {
  text: string;
  entities: readonly TextEntity[];
  /** Turns red from below. */
  isRaging?: boolean;
  className?: string;
  ref?: Ref<HTMLDivElement>;
}

/** The words of an effect, drawn as one of the user's own messages, whoever has sent them. */
export function EffectTextBubble({
  text,
  entities,
  isRaging = false,
  className,
  ref,
}: EffectTextBubbleProps) {
  return (
    <div
      ref={ref}
      className={classes(
        "on-fill relative isolate w-max max-w-[280px] overflow-clip rounded-[18px] rounded-br-[6px] bg-bubble-own px-[14px] py-[8px] text-[16px] leading-[1.35] whitespace-pre-wrap text-bubble-own-foreground shadow-[0_1px_2px_rgb(0_0_0/0.24),0_6px_20px_rgb(0_0_0/0.24)]",
        className,
      )}
    >
      {isRaging && <RisingRed />}
      {isRaging ? (
        <WhiteningText>
          <RichText text={text} entities={entities} seed="effect" />
        </WhiteningText>
      ) : (
        <RichText text={text} entities={entities} seed="effect" />
      )}
    </div>
  );
}

/**
 * Lies behind the words through its negative z-index. The bubble's "isolate" keeps it in front of
 * the bubble's own background, under which it would otherwise vanish.
 */
const RisingRed = () => (
  <div
    ref={useMove(RED_RISES)}
    className="absolute inset-0 -z-1 bg-linear-to-t from-[#b90000] to-[#ff2b2b]"
  />
);

const WhiteningText = ({ children }: { children: ReactNode }) => (
  <div ref={useMove(TEXT_WHITENS)}>{children}</div>
);
