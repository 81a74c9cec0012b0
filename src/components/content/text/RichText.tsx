import { memo, type ReactNode, useMemo } from "react";
import { CustomEmoji } from "@/components/stickers/animated";
import { hashText, zalgoText } from "@/platform/markup";
import type { MentionSpan, TextEntity } from "@/server/api/records";
import { CodeBlock, InlineCode } from "./code";
import { LinkifiedText } from "./LinkifiedText";
import { nestRanges, rangesOf, type TextNode } from "./ranges";
import { ScrambleText } from "./ScrambleText";
import { Spoiler } from "./Spoiler";
import "./text.css";

export interface RichTextProps {
  text: string;
  entities?: readonly TextEntity[] | null;
  /** The message's or post's id: the letters of animated styles follow from it, on every device alike. */
  seed: string;
  mentions?: readonly MentionSpan[] | null;
  /** The signed-in user: being called by name is highlighted. */
  myId?: string;
  onMention?: (userId: string) => void;
}

const LINE_STYLES = {
  // messages from others are of medium weight already: a lighter bold would look the same
  bold: "font-bold",
  italic: "text-italic",
  underline: "underline underline-offset-2",
  strike: "line-through",
} as const;

/** A text with all that its writer put into it. Keep its element over updates, or opened spoilers close again. */
export const RichText = memo(function RichText({
  text,
  entities,
  seed,
  mentions,
  myId,
  onMention,
}: RichTextProps): ReactNode {
  const nodes = useMemo(
    () => nestRanges(0, text.length, rangesOf(text, entities, mentions)),
    [text, entities, mentions],
  );
  const seedNumber = useMemo(() => hashText(seed), [seed]);
  const draw = (node: TextNode, at: number, siblings: readonly TextNode[]): ReactNode => {
    const { start, range, children } = node;
    const covered = text.slice(start, node.end);
    const key = `${range?.type ?? "text"}${start}`;
    if (!range) {
      // a block ends its line by itself: the line break after it would add an empty one
      const isAfterBlock = siblings[at - 1]?.range?.type === "pre";
      return <LinkifiedText key={key} text={isAfterBlock ? covered.replace(/^\n/, "") : covered} />;
    }
    const inner = () => children.map(draw);
    switch (range.type) {
      case "mention":
        return (
          <Mention key={key} id={range.id!} isMe={range.id === myId} onMention={onMention}>
            {inner()}
          </Mention>
        );
      case "code":
        return <InlineCode key={key} text={covered} />;
      case "pre":
        return <CodeBlock key={key} text={covered} />;
      case "spoiler":
        return <Spoiler key={key}>{inner()}</Spoiler>;
      case "custom_emoji":
        return (
          <CustomEmoji
            key={key}
            url={range.url!}
            alt={covered}
            pack={range.pack}
            repaint={range.repaint}
            className="inline-block size-[1.25em] align-[-0.25em]"
          />
        );
      case "zalgo":
        return <ZalgoText key={key} text={covered} seed={seedNumber + start} />;
      case "scramble":
        return <ScrambleText key={key} text={covered} seed={seedNumber + start} />;
      default:
        return (
          <span key={key} className={LINE_STYLES[range.type]}>
            {inner()}
          </span>
        );
    }
  };
  return nodes.map(draw);
});

function ZalgoText({ text, seed }: { text: string; seed: number }) {
  const marked = useMemo(() => zalgoText(text, seed), [text, seed]);
  // our typeface comes in pieces, and a letter whose marks lie in another piece isn't drawn at all
  return <span className="[font-family:system-ui,sans-serif]">{marked}</span>;
}

interface MentionProps {
  id: string;
  isMe: boolean;
  onMention?: (userId: string) => void;
  children: ReactNode;
}

function Mention({ id, isMe, onMention, children }: MentionProps) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: a feed full of names would catch the tab key at every one
    <span
      className={
        isMe
          ? "cursor-pointer rounded-bubble-tail tint-18 box-decoration-clone px-1 font-semibold"
          : "cursor-pointer font-semibold underline decoration-current/40 underline-offset-2"
      }
      onClick={
        onMention &&
        ((event) => {
          event.stopPropagation();
          onMention(id);
        })
      }
    >
      {children}
    </span>
  );
}
