/*
 * Draws one line of the thread list: either a comment, indented by its depth, or the button that
 * shows or hides a thread's answers. It holds no state: a tap on the button reports the thread's
 * root and the wanted state to the owner, which works out the rows anew.
 */
import { translate } from "@/platform/i18n";
import { type CommentActions, CommentItem } from "./CommentItem";
import type { ThreadRow } from "./threads";

/**
 * Defined outside the component so that its identity stays the same: React would call a new ref
 * function after each drawing and scroll again. It gets null when the row goes.
 */
const bringIntoView = (row: Element | null): void => row?.scrollIntoView({ block: "nearest" });

interface CommentRowProps {
  row: ThreadRow;
  /** Scrolls the comment into view. */
  isJustSent: boolean;
  /**
   * Gets undefined for a comment without an author, such as a deleted one.
   */
  mayRemove: (authorId: string | undefined) => boolean;
  actions: CommentActions;
  onOpen: (rootId: string, isOpen: boolean) => void;
}

export function CommentRow({ row, isJustSent, mayRemove, actions, onOpen }: CommentRowProps) {
  if (row.kind !== "comment") {
    return (
      <li className="pb-2 pl-9">
        <button
          type="button"
          onClick={() => onOpen(row.rootId, row.kind === "show")}
          className="touch-area text-small font-semibold text-primary"
        >
          {row.kind === "show"
            ? translate("Показать ответы: {n}", { n: row.count })
            : translate("Скрыть ответы")}
        </button>
      </li>
    );
  }
  const { comment, indent, answered } = row;
  return (
    // long threads are many lines: those out of sight cost nothing
    <li
      ref={isJustSent ? bringIntoView : undefined}
      className="flex gap-2 [contain-intrinsic-size:auto_4rem] [content-visibility:auto]"
    >
      {Array.from({ length: indent }, (_, level) => (
        <span key={level} aria-hidden className="ml-3.5 w-1 shrink-0 border-l border-border" />
      ))}
      <div className="flex min-w-0 flex-1 gap-2 py-2">
        <CommentItem
          comment={comment}
          answered={answered}
          mayRemove={mayRemove(comment.author?.id)}
          actions={actions}
        />
      </div>
    </li>
  );
}
