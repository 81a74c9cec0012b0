/*
 * Swaps the composer for a toolbar while messages are being selected, and offers to delete, save
 * or forward them. The selection lives in `state.marks`: null means no selecting, while an empty
 * one keeps the bar open with its actions disabled. The frame decides which of the two is in use,
 * and the bar turns the selection into keys for the actions. When the bar goes away with the focus
 * inside it, the focus is handed back to the composer.
 */
import { Bookmark, Forward, Trash2, X } from "lucide-react";
import { type ReactNode, useLayoutEffect, useRef } from "react";
import type { WindowState } from "@/components/conversation/state";
import { classes, IconButton } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { addToSaved, sentRows } from "../doing/forwarding";
import { endSelection } from "../doing/selecting";
import { returnToField } from "../doing/writing";

/** Hides the composer behind the selection's bar. It stays mounted, so that it comes back as it was. */
export function SelectionFrame({ state, children }: { state: WindowState; children: ReactNode }) {
  const isSelecting = useStore(state.marks, ({ selection }) => selection !== null);
  // `contents` keeps the wrapper out of the layout. `inert` bars focus and clicks, and `invisible`
  // hides the composer without giving up its space.
  return (
    <>
      <div inert={isSelecting} className={classes("contents", isSelecting && "invisible")}>
        {children}
      </div>
      {isSelecting && <SelectionBar state={state} />}
    </>
  );
}

function SelectionBar({ state }: { state: WindowState }) {
  const t = useT();
  const { conversation, marks } = state;
  const selection = useStore(marks, (held) => held.selection);
  // The value isn't used, but the subscription is needed: the keys below are worked out while
  // rendering and would go stale if the list changed under an unchanged selection.
  useStore(conversation.list);
  const kind = useStore(conversation.kind);
  // The counter and the actions all use these keys, not the raw selection, so the number shown is
  // the number acted on.
  const keys = sentRows(state, selection ?? []).map(({ _key }) => _key);
  const n = keys.length;
  const bar = useRef<HTMLDivElement>(null);
  // Must be a layout effect: its cleanup runs while the bar is still in the page and can still
  // hold the focus. A passive effect's cleanup would come after the removal. The element is kept
  // in a variable because the ref may already be empty by then.
  useLayoutEffect(() => {
    const element = bar.current;
    return () => {
      // in a microtask: until then the composer is still inert and can't take the focus
      if (element?.contains(document.activeElement)) queueMicrotask(() => returnToField(state));
    };
  }, [state]);
  return (
    <div
      ref={bar}
      role="toolbar"
      aria-label={t("Выбранные сообщения")}
      className="@container absolute inset-x-0 bottom-0 z-20 border-t border-border bg-background px-2 pt-2 pb-[calc(max(var(--mint-nav-space,0px),var(--sab))+0.5rem)] wide:px-6 wide:py-4"
    >
      <div className="mx-auto flex min-h-13 max-w-[56rem] flex-wrap items-center justify-end gap-1">
        <IconButton label={t("Отменить выбор")} onClick={() => endSelection(state)}>
          <X size={22} />
        </IconButton>
        <p
          aria-live="polite"
          className="figures min-w-0 flex-[1_1_80px] px-1 text-[length:min(var(--text-row),5.5vw)] font-semibold"
        >
          {n > 0 ? t("Выбрано: {n}", { n }) : t("Выберите сообщения")}
        </p>
        <IconButton
          label={t("Удалить")}
          disabled={n === 0}
          onClick={() => state.open({ kind: "delete-question", keys })}
          className="text-destructive"
        >
          <Trash2 size={21} />
        </IconButton>
        {/* messages of a secret chat can't be forwarded */}
        {kind !== "secret" && kind !== "saved" && (
          <IconButton
            label={t("В избранное")}
            disabled={n === 0}
            onClick={() => void addToSaved(state, keys)}
          >
            <Bookmark size={21} />
          </IconButton>
        )}
        {kind !== "secret" && (
          <IconButton
            label={t("Переслать")}
            disabled={n === 0}
            onClick={() => state.open({ kind: "forward", keys })}
            className="gap-2 wide:@min-[28rem]:inline-flex wide:@min-[28rem]:w-auto wide:@min-[28rem]:items-center wide:@min-[28rem]:px-4 wide:@min-[28rem]:text-row wide:@min-[28rem]:font-semibold"
          >
            <Forward size={22} />
            {/* the list beside the chat, or large text, may leave no room for the word */}
            <span className="hidden wide:@min-[28rem]:inline">{t("Переслать")}</span>
          </IconButton>
        )}
      </div>
    </div>
  );
}
