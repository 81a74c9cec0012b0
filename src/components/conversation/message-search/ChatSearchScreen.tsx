/*
 * Lays a search field over its parent element, with either the hits or one line of status under
 * it. The typed text is kept here; `useMessageSearch` turns it into hits and flags, and these
 * choose what is shown. A layout effect makes the neighbouring elements inert, focuses the field
 * and catches Escape, and its cleanup gives all of that back. Cancel and Escape only call
 * `onClose`: the screen stays until its owner unmounts it.
 */
import { useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import { Button, SearchField } from "@/components/kit";
import { Cleanup, listen } from "@/platform/cleanup";
import { useT } from "@/platform/i18n";
import { useBackAction, useKeyboardInset } from "@/platform/viewport";
import type { ChatSearchScreenProps } from "./ChatSearch";
import { MessageSearchHits } from "./MessageSearchHits";
import { type MessageSearch, useMessageSearch } from "./useMessageSearch";

/** Takes the focus out of the window below, and gives it back. */
function coverNeighbours(layer: HTMLElement): () => void {
  const focusedBefore = document.activeElement;
  // Elements that were inert before are left out, so the undo frees only what this call has
  // covered.
  const covered = [...(layer.parentElement?.children ?? [])].filter(
    (element): element is HTMLElement =>
      element instanceof HTMLElement && element !== layer && !element.inert,
  );
  for (const element of covered) element.inert = true;
  return () => {
    // The neighbours are freed before the focus goes back, because an inert element can't take it.
    for (const element of covered) element.inert = false;
    if (focusedBefore instanceof HTMLElement) focusedBefore.focus({ preventScroll: true });
  };
}

/** What stands in place of hits. */
function stateText({ active, loading, error }: MessageSearch): string {
  // The order counts: a new question keeps the last error in the state while it loads, so
  // `loading` has to be looked at before `error`.
  if (!active) return "Введите хотя бы две буквы";
  if (loading) return "Ищу…";
  return error ? "Поиск сейчас недоступен" : "Ничего не найдено";
}

export default function ChatSearchScreen({ chatId, onPick, onClose }: ChatSearchScreenProps) {
  const t = useT();
  const [text, setText] = useState("");
  const search = useMessageSearch(text, chatId);
  const layer = useRef<HTMLElement>(null);
  const field = useRef<HTMLInputElement>(null);
  const keyboardInset = useKeyboardInset();
  // The effect below runs once; through this its key listener reaches the `onClose` of the latest
  // render without being registered again.
  const close = useEffectEvent(onClose);
  useBackAction(true, onClose);

  useLayoutEffect(() => {
    const cleanup = new Cleanup();
    // Must come before the field takes the focus, or the field itself would be remembered as the
    // element to return to.
    if (layer.current) cleanup.add(coverNeighbours(layer.current));
    field.current?.focus();
    // before the chat window below, which uses Escape as well
    const onKey = (event: KeyboardEvent) => {
      // While an input method is composing a word, Escape belongs to it and must not close the
      // screen.
      if (event.key !== "Escape" || event.isComposing) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      close();
    };
    cleanup.add(listen(window, "keydown", onKey, { capture: true }));
    return () => cleanup.run();
  }, []);

  return (
    <search
      ref={layer}
      style={{ paddingBottom: keyboardInset }}
      className="absolute inset-0 z-20 flex flex-col bg-background"
    >
      <div className="mx-auto flex w-full max-w-[56rem] shrink-0 items-center gap-1 pt-[calc(var(--sat)+8px)] pr-1 pb-2 pl-4 wide:pt-6 wide:pb-4">
        <SearchField
          ref={field}
          value={text}
          onValueChange={setText}
          placeholder={t("Искать в чате…")}
          aria-label={t("Искать в чате…")}
          className="min-w-0 flex-1"
        />
        <Button variant="ghost" onClick={onClose} className="px-3">
          {t("Отмена")}
        </Button>
      </div>
      <div className="pad-safe-bottom min-h-0 flex-1 overflow-y-auto overscroll-contain">
        <div className="mx-auto max-w-[56rem] pb-3">
          {search.active && search.hits.length > 0 ? (
            <MessageSearchHits
              hits={search.hits}
              q={text}
              onPick={(hit) => onPick(hit.id)}
              hasMore={search.hasMore}
              onMore={search.more}
              loading={search.loading}
            />
          ) : (
            <p role="status" className="px-8 py-12 text-center text-muted-foreground">
              {t(stateText(search))}
            </p>
          )}
        </div>
      </div>
    </search>
  );
}
