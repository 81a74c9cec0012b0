/*
 * Draws the items of a conversation's list that aren't message bubbles: chips for days, service
 * texts, damaged messages and actions, and a band that marks where unread messages begin. Whatever
 * stands for a message carries its row id and `data-message-id`, so that its element can be found
 * like that of a bubble. The action alone can be pressed: it reads the marks and actions from
 * `RowContext`, and a press either selects it or opens its menu.
 */
import { type MouseEvent, use } from "react";
import { renderInlineEmoji } from "@/components/content/emoji";
import { classes } from "@/components/kit";
import { renderActionSentence } from "@/components/stickers/actions";
import { useToday } from "@/platform/dates";
import { translate } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { Row } from "@/stores/conversation";
import { RowContext } from "./context";
import { rowId } from "./row-id";
import { dayLabel } from "./time";

const CHIP =
  "mx-auto w-fit max-w-[80%] rounded-pill bg-card px-3 py-1 text-center text-small text-card-foreground";

export function DayChip({ at }: { at: string }) {
  // The label depends on the present day as well as on `at`, so the same props can need another
  // label after midnight.
  useToday();
  return <li className={classes(CHIP, "my-4")}>{dayLabel(at)}</li>;
}

export const UnreadMark = () => (
  <li
    id="unread-mark"
    className="-mx-3 my-3 wide:-mx-6 bg-card/80 py-1 text-center text-small font-semibold text-primary"
  >
    {translate("Непрочитанные сообщения")}
  </li>
);

/** What the service itself says: no person wrote it. */
export const isServiceLine = ({
  sender,
  sender_id,
  delivery,
  content,
  file_url,
  voice_url,
  video_url,
}: Row) => !sender && !sender_id && !delivery && Boolean(content) && !file_url && !voice_url && !video_url;

/**
 * The content itself is the key for `translate`; null is drawn as an empty chip.
 */
export const ServiceLine = ({ message }: { message: Row }) => (
  <li id={rowId(message)} data-message-id={message.id} className={classes(CHIP, "mt-3")}>
    {translate(message.content ?? "")}
  </li>
);

/** In place of a message that can't be drawn. */
export const DamagedLine = ({ message }: { message: Row }) => (
  <li id={rowId(message)} data-message-id={message.id} className={classes(CHIP, "my-3")}>
    {translate("Не удалось показать сообщение")}
  </li>
);

/** Somebody did something to somebody, in one sentence as the reader sees it. */
export function ActionLine({ message }: { message: Row }) {
  const { ownId, actions, marks } = use(RowContext);
  const { _key: key, action, delivery } = message;
  // Three answers: null while nothing is being selected, otherwise whether this row is among the
  // selected. `??` keeps false apart from null.
  const isSelected = useStore(marks, ({ selection }) => selection?.has(key) ?? null);
  const press = (event: MouseEvent) => {
    // Right clicks come here too, and would open the browser's own menu over ours.
    event.preventDefault();
    // the menu's own "select" would begin a new selection
    if (isSelected !== null) return actions.select(key);
    const { left, bottom } = event.currentTarget.getBoundingClientRect();
    // a press by keyboard has no pointer position
    const isAtPointer = event.clientX > 0 || event.clientY > 0;
    // A click at 0, 0 counts as one by keyboard, and the menu then hangs from the button's lower
    // left corner.
    actions.openMenu(key, isAtPointer ? { x: event.clientX, y: event.clientY } : { x: left, y: bottom });
  };
  // Outside a selection `aria-pressed` is left out altogether, which makes this a plain button and
  // no toggle.
  return (
    <li id={rowId(message)} data-message-id={message.id} className="mt-3 flex justify-center">
      <button
        type="button"
        aria-pressed={isSelected ?? undefined}
        onClick={press}
        onContextMenu={press}
        className={classes(
          CHIP,
          "press mx-0 py-1.5",
          delivery && "opacity-60",
          isSelected && "outline-2 outline-primary",
        )}
      >
        {renderInlineEmoji(action?.emoji || "✨", "a")} {renderActionSentence(message, ownId)}
      </button>
    </li>
  );
}
