/*
 * Builds the list element around a message: its focus, its selection button and the sideways shift
 * of a swipe, with the content passed in as children. Pointer events go to the shared `gestures`
 * object, which at pointer down receives callbacks for this row and can move it, open its menu,
 * answer, react or copy through them. Keys are handled here, with `messageBeside` finding the row
 * that an arrow leads to.
 */
import { Check, Reply } from "lucide-react";
import { type KeyboardEvent, type PointerEvent, type ReactNode, use, useRef, useState } from "react";
import { listToDraw } from "@/components/conversation/state";
import { classes } from "@/components/kit";
import { copyText } from "@/platform/files";
import { haptic, hideKeyboard } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { neighbourOf } from "@/platform/reading";
import { useStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { conversationOf, type Row } from "@/stores/conversation";
import { RowContext } from "./context";
import { gestures, type PressedRow } from "./gestures";
import { lookOf } from "./marks";
import { isOnControl } from "./presses";
import { rowId } from "./row-id";

const ARROW_FROM_PX = 6;
/**
 * The arrow appears beyond 6 px and is opaque from 45 px on. At 18 px, to either side, its opacity
 * is 18 / 45 = 0.4.
 */
const ARROW_FULL_PX = 45;

export function copyWords(text: string | null | undefined): void {
  // Text that is missing or all spaces ends here, so the clipboard keeps what it had and no toast
  // appears.
  const words = text?.trim();
  if (!words) return;
  copyText(words).then(
    () => toast.success(translate("Скопировано")),
    () => toast.error(translate("Не удалось скопировать")),
  );
}

/** The next message in that direction; between them stand days and lines of the service. */
export function messageBeside(row: Element, isBelow: boolean): HTMLElement | null {
  let next: Element | null = row;
  // Steps before it tests, since the starting row has the class itself and would otherwise be the
  // answer. Ends with null when there is no further neighbour.
  do next = neighbourOf(next, isBelow);
  while (next && !next.matches(".msg-row"));
  return next as HTMLElement | null;
}

export interface RowFrameProps {
  chatId: string;
  message: Row;
  /** The album's last one, else the message. */
  lastKey: string;
  isOwn: boolean;
  className?: string;
  children: ReactNode;
}

/**
 * The row's element with its marks and gestures; its content isn't drawn anew for them. Tab leads to the newest row,
 * arrow keys to the others.
 */
export function RowFrame({ chatId, message, lastKey, isOwn, className, children }: RowFrameProps) {
  const { marks, actions } = use(RowContext);
  const { _key: key, content, delivery } = message;
  const look = useStore(marks, (held) => lookOf(held, key));
  // Three answers: null while nothing is being selected, false for a row that isn't chosen, true
  // for one that is.
  const isSelected = useStore(marks, ({ selection }) => selection?.has(key) ?? null);
  // Asks for the last key because `message` may be another of an album's rows, whose key never
  // stands at the end of the list. The newest row alone gets `tabIndex` 0.
  const isNewest = useStore(listToDraw(conversationOf(chatId)), (held) => held?.order.at(-1) === lastKey);
  // never changes: without its class the animation would break off on delivery, and with it old messages would play it
  const [wasSentHere] = useState(delivery !== undefined);
  // In px, set by `gestures` through `shift`. While it isn't 0 the transition class is off, so the
  // row follows the finger at once; back at 0 it glides home.
  const [dx, setDx] = useState(0);
  const element = useRef<HTMLLIElement>(null);
  const isSelecting = isSelected !== null;

  // Made at each press, so `isSent` and the text to copy are those of the latest draw when the
  // finger came down.
  const pressed = (): PressedRow => ({
    key,
    isSent: !delivery,
    shift: setDx,
    // Keeps the pointer's events coming to this row even when the finger leaves it in the middle
    // of a swipe.
    capture: (pointerId) => element.current?.setPointerCapture(pointerId),
    openMenu() {
      // it would leave no room for the menu
      hideKeyboard();
      haptic("light");
      actions.openMenu(key);
    },
    reply: () => actions.reply(key),
    react: () => actions.react(key),
    copy: () => copyWords(content),
  });
  const onPointerDown = (event: PointerEvent) => {
    // While messages are being selected no gesture begins; the button laid over the row takes the
    // presses.
    if (!isSelecting) gestures.down(pressed(), event, isOnControl(event));
  };
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    // Keys pressed on a button or link inside the row bubble up to here. Without this check, Enter
    // on such a button would open the menu, and `preventDefault` would take away the button's own
    // click.
    if (event.target !== event.currentTarget) return;
    const row = event.currentTarget;
    if (event.key === "ArrowUp" || event.key === "ArrowDown") {
      // At either end there is no such row, and the focus stays where it is.
      messageBeside(row, event.key === "ArrowDown")?.focus();
    } else if (event.key === "Enter" || event.key === " ") {
      // The lower left corner of the bubble, as a key press has no position of its own. A row
      // without a bubble falls back to 0, 0.
      const { left = 0, bottom = 0 } = row.querySelector("[data-bubble]")?.getBoundingClientRect() ?? {};
      if (isSelecting) actions.select(key);
      else actions.openMenu(key, { x: left, y: bottom });
    } else return;
    // Other keys have returned by now and keep their usual effect. For the handled ones this stops
    // the page from scrolling on arrows and Space.
    event.preventDefault();
  };

  return (
    <li
      ref={element}
      id={rowId(message)}
      data-sender-id={message.sender?.id ?? message.sender_id}
      data-selected={isSelected ? "1" : undefined}
      tabIndex={isNewest ? 0 : -1}
      onKeyDown={onKeyDown}
      onPointerDown={onPointerDown}
      onPointerMove={(event) => gestures.move(event)}
      onPointerUp={(event) => gestures.up(event)}
      onPointerCancel={gestures.cancel}
      className={classes("msg-row", className, wasSentHere && "msg-in-own", look)}
    >
      <div
        className={classes(
          "flex min-w-0 gap-2",
          isOwn && "flex-row-reverse",
          isSelecting && (isOwn ? "pr-9" : "pl-9"),
          dx === 0 && "transition-[translate] duration-150",
        )}
        style={dx === 0 ? undefined : { translate: `${dx}px` }}
      >
        {children}
      </div>
      {Math.abs(dx) > ARROW_FROM_PX && (
        <span
          className={classes(
            "absolute inset-y-0 my-auto grid size-9 place-items-center",
            isOwn ? "left-0" : "right-0",
          )}
          style={{ opacity: Math.min(1, Math.abs(dx) / ARROW_FULL_PX) }}
        >
          <span className="grid size-8 place-items-center rounded-pill bg-card text-primary">
            <Reply size={18} />
          </span>
        </span>
      )}
      {isSelecting && (
        <button
          type="button"
          tabIndex={-1}
          aria-label={translate(isSelected ? "Снять выбор" : "Выбрать сообщение")}
          aria-pressed={isSelected}
          onClick={() => actions.select(key)}
          className={classes("absolute inset-0 flex items-center", isOwn && "justify-end")}
        >
          <span
            className={classes(
              "grid size-6 place-items-center rounded-pill border-2",
              isSelected
                ? "border-primary bg-primary text-primary-foreground"
                : "border-subtle-foreground bg-card text-transparent",
            )}
          >
            <Check size={15} strokeWidth={3} />
          </span>
        </button>
      )}
    </li>
  );
}
