/*
 * Asks a yes-or-no question in a dialog with a React root of its own and gives the answer as a
 * promise. The text is split into title and explanation, a button or a dismissal settles the
 * promise, and the root is removed only after the dialog has closed.
 */
import { useRef, useState } from "react";
import { createRoot } from "react-dom/client";
import { useT } from "@/platform/i18n";
import { Button } from "./Button";
import { Dialog, DialogContent, DialogDescription, DialogFooter, DialogHeader, DialogTitle } from "./Dialog";

export interface ConfirmOptions {
  ok?: string;
  cancel?: string;
  /** False gives the confirming button its ordinary look. */
  danger?: boolean;
}

/** The question itself and what follows it; a question mark inside quotes belongs to a name. */
export function splitQuestion(text: string): [question: string, rest: string] {
  // In "Удалить чат «Кто там? Я»? Это навсегда." the first mark is skipped, as its « is still
  // open; the second splits the text. A mark at the very end has no space after it and doesn't
  // match, so the whole text becomes the title.
  for (const mark of text.matchAll(/[?？]\s+/g)) {
    const end = mark.index + 1;
    const before = text.slice(0, end);
    const isOpen = (open: string, close: string) => before.lastIndexOf(open) > before.lastIndexOf(close);
    if (!isOpen("«", "»") && !isOpen("“", "”") && !isOpen("‘", "’")) {
      return [before, text.slice(end).trim()];
    }
  }
  return [text, ""];
}

/** Lives outside the interface's tree, so that a rebuilt screen or a running call doesn't take the question away. */
export function showConfirm(question: string, options: ConfirmOptions): Promise<boolean> {
  return new Promise((resolve) => {
    const holder = document.body.appendChild(document.createElement("div"));
    const root = createRoot(holder);
    // Runs from a timeout, so that the dialog's closing handler finishes before its root is
    // unmounted.
    const remove = () => {
      root.unmount();
      holder.remove();
    };
    root.render(
      <ConfirmDialog
        question={question}
        options={options}
        onAnswer={resolve}
        onGone={() => setTimeout(remove)}
      />,
    );
  });
}

function ConfirmDialog(props: {
  question: string;
  options: ConfirmOptions;
  onAnswer: (isConfirmed: boolean) => void;
  onGone: () => void;
}) {
  const { ok, cancel, danger = true } = props.options;
  const t = useT();
  const [isOpen, setOpen] = useState(true);
  // The button that gets the focus: cancelling when the action is dangerous, so that a stray Enter
  // confirms nothing, otherwise the confirming one.
  const safeButton = useRef<HTMLButtonElement>(null);
  const [title, rest] = splitQuestion(props.question);
  // Escape and the back action come here too, as false. A second press while the dialog closes
  // changes nothing, since a promise settles once.
  const answer = (isConfirmed: boolean) => {
    props.onAnswer(isConfirmed);
    setOpen(false);
  };
  return (
    <Dialog open={isOpen} onOpenChange={() => answer(false)}>
      <DialogContent
        role="alertdialog"
        withClose={false}
        scrimClassName="z-confirm"
        className="z-confirm wide:max-w-95"
        onOpenAutoFocus={(event) => {
          // Keeps the toolkit from choosing the first focus itself.
          event.preventDefault();
          safeButton.current?.focus();
        }}
        onCloseAutoFocus={props.onGone}
      >
        <DialogHeader className="px-0">
          <DialogTitle>{title}</DialogTitle>
          {rest && <DialogDescription className="text-row">{rest}</DialogDescription>}
        </DialogHeader>
        <DialogFooter>
          <Button ref={danger ? safeButton : undefined} variant="secondary" onClick={() => answer(false)}>
            {cancel ?? t("Отмена")}
          </Button>
          <Button
            ref={danger ? undefined : safeButton}
            variant={danger ? "destructive" : "primary"}
            onClick={() => answer(true)}
          >
            {ok ?? t("Да")}
          </Button>
        </DialogFooter>
      </DialogContent>
    </Dialog>
  );
}
