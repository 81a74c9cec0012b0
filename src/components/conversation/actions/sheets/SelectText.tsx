import { useEffect, useRef, useState } from "react";
import { copyWords, shownOf, translationOf } from "@/components/conversation/row";
import type { OverlayProps } from "@/components/conversation/state";
import { Button, Dialog, DialogContent, DialogTitle, focusSheet } from "@/components/kit";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { useT } from "@/platform/i18n";
import { selectedTextIn } from "@/platform/selection";
import { useStore } from "@/platform/store";
import { actionSentence } from "@/stores/actions";
import { useOwnId } from "@/stores/conversation";
import { reply } from "../doing/writing";

/** Pressing a button may clear the selection before the click arrives: the words are remembered for this long. */
const FORGET_AFTER_MS = 500;

/** The words that are selected inside an element, or were a moment ago. */
function useSelectedText(box: React.RefObject<HTMLElement | null>): [string, forget: () => void] {
  const [text, setText] = useState("");
  useEffect(() => {
    let stopWaiting = () => {};
    const cleanup = new Cleanup();
    cleanup.add(() => stopWaiting());
    cleanup.add(
      listen(document, "selectionchange", () => {
        const selected = box.current ? selectedTextIn(box.current) : "";
        stopWaiting();
        if (selected) setText(selected);
        else stopWaiting = after(FORGET_AFTER_MS, () => setText(""));
      }),
    );
    return () => cleanup.run();
  }, [box]);
  return [text, () => setText("")];
}

interface SelectTextSheetProps {
  original: string;
  /** null when there is no translation, or it says the same as the original. */
  translation: string | null;
  /** Begins with the translation. */
  showTranslation: boolean;
  canQuote: boolean;
  onQuote: (text: string) => void;
  onCopy: (text: string) => void;
  onClose: () => void;
  /** The sheet gives the focus back, unless the event is cancelled. */
  onGone?: (event: Event) => void;
}

/** The words of a message, free to be selected. */
export function SelectTextSheet(props: SelectTextSheetProps) {
  const { original, translation, canQuote, onQuote, onCopy, onClose } = props;
  const t = useT();
  const [isTranslated, setTranslated] = useState(props.showTranslation);
  const box = useRef<HTMLParagraphElement>(null);
  const [selected, forget] = useSelectedText(box);
  const text = isTranslated && translation ? translation : original;
  const hint = canQuote
    ? "Выделите кусок — его можно процитировать в ответе. Без выделения копируется весь текст."
    : "Без выделения копируется весь текст.";
  // a press on a button would take the focus, and the selection with it
  const keepSelection = { onMouseDown: (event: React.MouseEvent) => event.preventDefault() };
  return (
    <Dialog open onOpenChange={onClose}>
      <DialogContent
        className="flex flex-col gap-4"
        style={{ maxHeight: "80dvh" }}
        onOpenAutoFocus={focusSheet}
        onCloseAutoFocus={props.onGone}
      >
        <div className="-mt-2 flex min-h-10 items-center gap-3 pr-10 wide:-mt-3">
          <DialogTitle className="flex-1">{t("Выделите текст")}</DialogTitle>
          {translation && (
            <Button
              size="small"
              variant="secondary"
              onClick={() => {
                document.getSelection()?.removeAllRanges();
                forget();
                setTranslated(!isTranslated);
              }}
            >
              {t(isTranslated ? "Оригинал" : "Перевод")}
            </Button>
          )}
        </div>
        <p
          ref={box}
          className="min-h-16 flex-1 cursor-text overflow-y-auto overscroll-contain rounded-input bg-surface-3 p-4 text-body whitespace-pre-wrap select-text [-webkit-touch-callout:default]"
        >
          {text}
        </p>
        <p className="text-small text-muted-foreground">{t(hint)}</p>
        <div className="flex flex-wrap gap-2 [&>*]:min-w-fit [&>*]:flex-1">
          <Button variant="secondary" {...keepSelection} onClick={() => onCopy(selected || text)}>
            {t(selected ? "Скопировать выделенное" : "Скопировать всё")}
          </Button>
          {canQuote && (
            <Button disabled={!selected} {...keepSelection} onClick={() => onQuote(selected)}>
              {t("Цитировать")}
            </Button>
          )}
        </div>
      </DialogContent>
    </Dialog>
  );
}

export default function SelectText({ state, overlay: { key }, onClose }: OverlayProps<"select-text">) {
  const row = useStore(state.conversation.list, (list) => list?.byKey.get(key));
  const isQuoted = useRef(false);
  const ownId = useOwnId();
  if (!row) return null;
  const { content, translations, delivery } = shownOf(row);
  // as its line says it to this reader; others read it from their own side, so it can't be quoted
  const action = actionSentence(row, ownId)?.text;
  return (
    <SelectTextSheet
      original={action ?? content ?? ""}
      translation={action ? null : translationOf(content, translations)}
      showTranslation={!state.marks.get().untranslatedShown.has(key)}
      canQuote={!action && !delivery && state.field.current !== null}
      onClose={onClose}
      onCopy={(text) => {
        copyWords(text);
        onClose();
      }}
      onQuote={(text) => {
        isQuoted.current = true;
        onClose();
        reply(state, key, text);
      }}
      onGone={(event) => {
        if (!isQuoted.current) return;
        // the answer is written next: the closing sheet would give the focus back to the message
        event.preventDefault();
        state.field.current?.focus();
      }}
    />
  );
}
