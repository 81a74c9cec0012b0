/*
 * Renders what the hint stores hold and passes the picked item back through callbacks, keeping no
 * state of its own. HintLists subscribes to the bot query and the mention list to choose a view,
 * while the emoji and sticker strips each read their own store and vanish when it has nothing.
 * Data flows one way, from stores to rows, except that moving the pointer over a person writes the
 * mark back through hints.choose. No click handler here empties a store, so closing a list after a
 * pick is up to the callbacks.
 */
import { Bot } from "lucide-react";
import type { ReactNode } from "react";
import { Avatar, classes } from "@/components/kit";
import { AuraAvatar } from "@/components/people/aura";
import { CustomEmoji, StickerView } from "@/components/stickers/animated";
import { isTouchFirst } from "@/platform/host";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { mediaUrl } from "@/server/api";
import type { ChatParticipant, InlineResult } from "@/server/api/records";
import type { CustomEmojiEntry, StickerIndexEntry } from "@/stores/stickers";
import { keepFocus } from "../pressing";
import type { Hints } from "./Hints";
import type { InlineQuery } from "./InlineBots";

interface HintListsProps {
  hints: Hints;
  onMention: (person: ChatParticipant) => void;
  onResult: (result: InlineResult) => void;
  onEmoji: (entry: CustomEmojiEntry) => void;
  onSticker: (entry: StickerIndexEntry) => void;
}

/** What is offered for the words being typed: a bot's answers first, then people, then emoji and stickers. */
export function HintLists({ hints, onMention, onResult, onEmoji, onSticker }: HintListsProps) {
  const asked = useStore(hints.bots.inlineQueryState);
  const mention = useStore(hints.mentionList);
  // The query is held before its answers come, so the panel takes the place of the mention list
  // and both strips during the search too.
  if (asked) return <BotPanel asked={asked} onResult={onResult} />;
  if (mention) return <MentionList hints={hints} onMention={onMention} />;
  return (
    <>
      <EmojiStrip hints={hints} onEmoji={onEmoji} />
      <StickerStrip hints={hints} onSticker={onSticker} />
    </>
  );
}

const ROW = "flex w-full items-center gap-3 rounded-[14px] px-2 py-1.5 text-left text-row";
/**
 * The height cap makes the list its own scroll box, and overscroll-contain keeps a scroll that
 * reaches its end from moving what lies behind it.
 */
const LIST = "focus-inside max-h-64 overflow-y-auto overscroll-contain";

function MentionList({ hints, onMention }: Pick<HintListsProps, "hints" | "onMention">) {
  const t = useT();
  // The list reads the store itself instead of getting the hint as a prop, so the type still
  // admits null and the rows need the optional chaining.
  const hint = useStore(hints.mentionList);
  return (
    <div role="listbox" aria-label={t("Упомянуть участника")} className={LIST}>
      {hint?.people.map((person, at) => {
        // The marked row gets a new ref function on each render, so React calls it again and the
        // row follows the mark into view; "nearest" leaves the list still if the row is already
        // fully visible. React also passes null when it detaches the old ref, hence the "?." on
        // the row. Touch-first devices show no tint, but aria-selected still carries the mark.
        const isChosen = at === hint.chosen;
        // choose() takes a step, not an index, so the pointer handler passes the distance from the
        // marked row. With five people, row 3 marked and the pointer over row 1, the step is -2
        // and choose() gets (3 - 2 + 5) % 5 = 1.
        return (
          <button
            key={person.id}
            ref={isChosen ? (row) => row?.scrollIntoView({ block: "nearest" }) : undefined}
            type="button"
            role="option"
            tabIndex={-1}
            aria-selected={isChosen}
            {...keepFocus}
            onPointerMove={() => hints.choose(at - hint.chosen)}
            onClick={() => onMention(person)}
            className={classes(ROW, isChosen && !isTouchFirst() && "bg-ink/8")}
          >
            <AuraAvatar active={person.is_online === true} owner={person} size={32}>
              <Avatar id={person.id} avatarUrl={person.avatar_url} className="size-8" />
            </AuraAvatar>
            <span className="truncate">@{person.username}</span>
            {person.is_bot && (
              <Bot size={16} aria-label={t("бот")} className="shrink-0 text-muted-foreground" />
            )}
          </button>
        );
      })}
    </div>
  );
}

function BotPanel({ asked, onResult }: { asked: InlineQuery; onResult: HintListsProps["onResult"] }) {
  const t = useT();
  const { bot, results, error } = asked;
  // An error wins over results held with it and hides their list. While results are missing the
  // comparison is false, so a pending search has no note and only the status line speaks; an
  // answer with zero items gives the note instead of an empty list.
  const note = error ?? (results?.length === 0 ? t("Ничего не нашлось") : null);
  return (
    <section aria-label={`@${bot}`} className="pb-1">
      <p role="status" className="flex items-center gap-1.5 px-2 py-1 text-small text-muted-foreground">
        <Bot size={16} aria-hidden />@{bot}
        {!results && !error && ` · ${t("ищу…")}`}
      </p>
      {note && <p className="px-2 py-1.5 text-row">{note}</p>}
      {!note && results && (
        <ul className={LIST}>
          {results.map((result) => (
            <li key={result.id}>
              <button
                type="button"
                {...keepFocus}
                onClick={() => onResult(result)}
                className={classes(ROW, "hover:bg-ink/8")}
              >
                <span className="h-10 w-14 shrink-0 overflow-clip rounded-[10px] bg-surface-4">
                  {result.thumb_url && (
                    <img
                      src={mediaUrl(result.thumb_url)}
                      alt=""
                      loading="lazy"
                      className="size-full object-contain"
                    />
                  )}
                </span>
                <span className="min-w-0">
                  <span className="block truncate font-semibold">{result.title}</span>
                  {result.description && (
                    <span className="block truncate text-small text-muted-foreground">
                      {result.description}
                    </span>
                  )}
                </span>
              </button>
            </li>
          ))}
        </ul>
      )}
    </section>
  );
}

function Carousel({ label, children }: { label: string; children: ReactNode }) {
  return (
    <section
      aria-label={label}
      className="focus-inside flex snap-x gap-1 overflow-x-auto overscroll-contain pb-1.5"
    >
      {children}
    </section>
  );
}

/**
 * snap-start works together with snap-x on the Carousel: tiles put in another container would
 * scroll without snapping.
 */
const TILE = "press grid shrink-0 snap-start place-items-center rounded-[14px] hover:bg-ink/8";

function EmojiStrip({ hints, onEmoji }: Pick<HintListsProps, "hints" | "onEmoji">) {
  const t = useT();
  const hint = useStore(hints.emoji.emojiSuggestions);
  // EmojiHints sets a hint only when it has entries, so the null check alone keeps an empty
  // carousel from showing.
  if (!hint) return null;
  return (
    <Carousel label={t("Свои эмодзи")}>
      {hint.entries.map((entry) => (
        <button
          key={entry.id}
          type="button"
          aria-label={entry.emoji}
          {...keepFocus}
          onClick={() => onEmoji(entry)}
          className={classes(TILE, "size-11")}
        >
          <CustomEmoji
            url={entry.file_url}
            alt={entry.emoji}
            repaint={entry.repaint}
            loop={false}
            className="size-8"
          />
        </button>
      ))}
    </Carousel>
  );
}

function StickerStrip({ hints, onSticker }: Pick<HintListsProps, "hints" | "onSticker">) {
  const t = useT();
  const stickers = useStore(hints.stickers.stickerMacros);
  // This store holds a plain list, so empty takes the part that null plays for emoji. A sticker
  // with an empty emoji is labelled by its keyword, which is why the label uses "||" and not "??".
  if (stickers.length === 0) return null;
  return (
    <Carousel label={t("Стикеры по макросу")}>
      {stickers.map((sticker) => (
        <button
          key={sticker.id}
          type="button"
          aria-label={sticker.emoji || sticker.keyword}
          {...keepFocus}
          onClick={() => onSticker(sticker)}
          className={classes(TILE, "p-1")}
        >
          <StickerView url={sticker.file_url} alt="" className="size-14" />
        </button>
      ))}
    </Carousel>
  );
}
