/*
 * Draws the foot of the picker in its two forms: a comment field with a send button while chats
 * are selected, or else the ways out to the wall and beyond the app. Neither keeps state. The
 * comment belongs to the sheet, and what a press does comes in as callbacks.
 */
import type { KeyboardEvent } from "react";
import { Button, IconButton, MaskIcon, TextArea } from "@/components/kit";
import { isTouchFirst } from "@/platform/host";
import { useT } from "@/platform/i18n";

const MAX_COMMENT_LENGTH = 4000;

interface CommentBarProps {
  count: number;
  isBusy: boolean;
  comment: string;
  onComment: (comment: string) => void;
  onSend: () => void;
}

export function CommentBar({ count, isBusy, comment, onComment, onSend }: CommentBarProps) {
  const t = useT();
  const sendOnEnter = (event: KeyboardEvent) => {
    // Shift+Enter stays a line break, and an Enter that confirms a word in an input method must
    // not send half a comment.
    const isPlainEnter = event.key === "Enter" && !event.shiftKey && !event.nativeEvent.isComposing;
    // On touch devices Enter keeps making new lines; there one sends with the button.
    if (!isPlainEnter || isTouchFirst()) return;
    // Without this the same key press would also put a line break into the field.
    event.preventDefault();
    onSend();
  };
  return (
    <footer className="-mx-edge flex shrink-0 items-end gap-2 border-t border-divider px-edge wide:-mx-6 wide:px-6 pt-3 pb-[calc(var(--sab)+12px)]">
      <TextArea
        rows={1}
        maxLength={MAX_COMMENT_LENGTH}
        placeholder={t("Добавить комментарий…")}
        aria-label={t("Комментарий")}
        value={comment}
        onChange={(event) => onComment(event.target.value)}
        onKeyDown={sendOnEnter}
        className="max-h-32 min-h-10"
      />
      <IconButton
        variant="primary"
        label={count > 1 ? t("Отправить в чаты: {n}", { n: count }) : t("Отправить")}
        disabled={isBusy}
        onClick={onSend}
        className={count > 1 ? "inline-flex w-auto items-center justify-center gap-1.5 px-3.5" : undefined}
      >
        <MaskIcon name="send" size={18} />
        {count > 1 && <span className="figures text-row font-semibold">{count}</span>}
      </IconButton>
    </footer>
  );
}

export interface ExitsProps {
  onShareToWall?: () => void;
  onShareOutside?: () => void;
  onClose: () => void;
}

/** Where else it can go than into a chat. */
export function Exits({ onShareToWall, onShareOutside, onClose }: ExitsProps) {
  const t = useT();
  // Gives a click handler that closes the picker first, so it is told to go before the next thing
  // opens.
  const leaveTo = (open: () => void) => () => {
    onClose();
    open();
  };
  // The sheet has no bottom padding of its own, so with no exits to show this spacer keeps the
  // list off the screen's lower edge.
  if (!onShareToWall && !onShareOutside) {
    return <div className="h-[calc(var(--sab)+16px)] shrink-0" />;
  }
  return (
    <footer className="-mx-edge grid shrink-0 gap-2 border-t border-divider px-edge wide:-mx-6 wide:px-6 pt-3 pb-[calc(var(--sab)+16px)]">
      {onShareToWall && (
        <Button variant="secondary" onClick={leaveTo(onShareToWall)}>
          <MaskIcon name="navWall" size={17} />
          {t("Опубликовать на Стене")}
        </Button>
      )}
      {onShareOutside && (
        <Button variant="secondary" onClick={leaveTo(onShareOutside)}>
          <MaskIcon name="share" size={[11, 12]} />
          {t("Поделиться за пределами OVK")}
        </Button>
      )}
    </footer>
  );
}
