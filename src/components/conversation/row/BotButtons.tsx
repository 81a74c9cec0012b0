/*
 * Turns a message's raw button data into lines of buttons that can be pressed. `buttonLines`
 * narrows the untyped input and leaves out what has no effect here; `BotButtons` draws the rest
 * and hands each press to the row context's actions. Which press is under way comes from the
 * shared marks.
 */
import { AppWindow } from "lucide-react";
import { use } from "react";
import { useStore } from "@/platform/store";
import type { Row } from "@/stores/conversation";
import { type BotButton, RowContext } from "./context";

const isButton = (value: unknown): value is BotButton =>
  typeof value === "object" && value !== null && "text" in value && typeof value.text === "string";

/** Lines of buttons that do something here. */
export function buttonLines({ buttons }: Row): BotButton[][] {
  // A message without buttons counts as one without lines, and an entry that isn't an array is
  // skipped.
  const lines = (buttons ?? []).filter(Array.isArray) as unknown[][];
  // Empty `data` still counts as something to press, an empty web address doesn't. Lines left
  // without buttons go too, so callers can take a length of 0 as nothing to draw.
  return lines
    .map((line) => line.filter(isButton).filter(({ data, web_app }) => data !== undefined || web_app?.url))
    .filter(({ length }) => length > 0);
}

export function BotButtons({ message }: { message: Row }) {
  const { marks, actions } = use(RowContext);
  // Compared below with the message key and the data joined by a colon, so a button with the same
  // data in another message stays enabled.
  const pressing = useStore(marks, ({ pressingButton }) => pressingButton);
  return (
    <div className="mt-1 flex w-full min-w-48 flex-col gap-1">
      {buttonLines(message).map((line, at) => (
        <div key={at} className="flex gap-1">
          {line.map((button) => (
            <button
              key={`${button.text} ${button.data ?? button.web_app?.url}`}
              type="button"
              disabled={button.data !== undefined && pressing === `${message._key}:${button.data}`}
              onClick={() => actions.press(message._key, button)}
              className="press lift-1 min-h-10 min-w-0 flex-1 rounded-[12px] bg-card px-3 py-1.5 text-row font-semibold text-card-foreground hover:bg-surface-3 disabled:opacity-50"
            >
              {button.web_app && <AppWindow size={16} aria-hidden className="mr-1.5 inline align-[-2px]" />}
              {button.text}
            </button>
          ))}
        </div>
      ))}
    </div>
  );
}
