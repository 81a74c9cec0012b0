import { useState } from "react";
import { Button, restAtFirst, SearchField, Sheet, useBusy, useOwnClose } from "@/components/kit";
import { isTouchFirst } from "@/platform/host";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { useKeyboardInset } from "@/platform/viewport";
import { api } from "@/server/api";
import { sendingOnce } from "@/stores/forwarding";
import { CommentBar, Exits, type ExitsProps } from "./footers";
import { TargetRow } from "./TargetRow";
import type { ForwardTarget, TargetKind } from "./targets";
import { type TargetOptions, useTargets } from "./useTargets";

export type PickedTarget = Pick<ForwardTarget, "id" | "title" | "kind">;

export interface ChatPickerSheetProps extends TargetOptions, ExitsProps {
  open: boolean;
  title: string;
  /** What the sheet itself sends when neither `onPick` nor `onSend` is given. */
  text?: string;
  /** One target is picked, then the sheet closes. */
  onPick?: (id: string, title: string, kind: TargetKind) => void;
  /** Several targets are picked and sent to at once; false, or a failure, keeps the sheet open. */
  onSend?: (targets: PickedTarget[], comment: string) => unknown;
}

/** More targets than this get a search field. */
const MAX_WITHOUT_SEARCH = 6;

/** Focusing the search field would bring up a phone's keyboard over the list. */
function keepKeyboardDown(event: Event): void {
  if (!isTouchFirst()) return;
  event.preventDefault();
  (event.currentTarget as HTMLElement).focus();
}

/** Asks where something is to go: one chat, or several with a comment. */
export default function ChatPickerSheet(props: ChatPickerSheetProps) {
  const keyboardHeight = useKeyboardInset();
  const room = `var(--app-height, 100dvh) - ${keyboardHeight}px + var(--sab) - var(--sat) - 12px`;
  return (
    <Sheet
      open={props.open}
      title={props.title}
      onClose={props.onClose}
      onOpenAutoFocus={keepKeyboardDown}
      className="flex flex-col gap-0 overflow-hidden pb-0 wide:pb-0"
      style={{ maxHeight: keyboardHeight > 0 ? `min(75dvh, ${room})` : "75dvh" }}
    >
      <Picker {...props} />
    </Sheet>
  );
}

/** Mounted with each opening: nothing of the last one is left. */
function Picker(props: ChatPickerSheetProps) {
  const { text = "", onClose, onPick, onSend } = props;
  const t = useT();
  const { targets, hasFailed, retry } = useTargets(props);
  const [query, setQuery] = useState("");
  const [selection, setSelection] = useState<ForwardTarget[]>([]);
  // not in its bar, which goes while one chooses another chat
  const [comment, setComment] = useState("");
  const [isBusy, run] = useBusy();
  const [sendOnce] = useState(sendingOnce);
  const close = useOwnClose(onClose);

  const sendText = async ({ id, title, kind }: ForwardTarget) => {
    if (!text) return;
    await run(async () => {
      await sendOnce(id, (client_id) => api.sendMessage({ chat: id, client_id, content: text }));
      toast.success(kind === "saved" ? t("Добавлено в избранное") : t("Отправлено: {title}", { title }));
      close();
    }, "Не удалось отправить");
  };
  const choose = (target: ForwardTarget) => {
    // the second press of a double click, while the sheet goes
    if (!props.open) return;
    if (onSend) {
      setSelection((chosen) =>
        chosen.some(({ id }) => id === target.id)
          ? chosen.filter(({ id }) => id !== target.id)
          : [...chosen, target],
      );
    } else if (onPick) {
      onPick(target.id, target.title, target.kind);
      onClose();
    } else void sendText(target);
  };
  const sendSelection = () =>
    run(async () => {
      const picked = selection.map(({ id, title, kind }) => ({ id, title, kind }));
      try {
        if ((await onSend?.(picked, comment.trim())) !== false) close();
      } catch {
        // `onSend` has told the user what went wrong; selection and comment stay for another try
      }
    });

  const wanted = query.trim().toLowerCase();
  const found = targets?.filter(({ title }) => title.toLowerCase().includes(wanted));
  const note =
    (targets === null && t("Загрузка…")) ||
    (targets?.length === 0 && t("Пока некуда отправлять — нет переписок.")) ||
    (found?.length === 0 && t("Ничего не нашлось"));

  return (
    <>
      {targets && targets.length > MAX_WITHOUT_SEARCH && (
        <SearchField
          placeholder={t("Поиск по чатам")}
          aria-label={t("Поиск по чатам")}
          value={query}
          onValueChange={setQuery}
          className="mt-2 mb-3 shrink-0"
        />
      )}
      {/* the second half of the double tap that opened the sheet would send something to a stranger */}
      <div
        ref={restAtFirst}
        className="focus-inside -mx-3 min-h-24 flex-1 overflow-y-auto overscroll-contain"
      >
        {hasFailed ? (
          <div className="grid justify-items-center gap-3 py-6 text-row text-muted-foreground">
            {t("Не удалось загрузить чаты")}
            <Button variant="secondary" onClick={retry}>
              {t("Повторить")}
            </Button>
          </div>
        ) : note ? (
          <p className="px-4 py-8 text-center text-row text-muted-foreground">{note}</p>
        ) : (
          found?.map((target) => (
            <TargetRow
              key={target.id}
              target={target}
              isSelected={onSend ? selection.some(({ id }) => id === target.id) : undefined}
              isDisabled={isBusy}
              onChoose={() => choose(target)}
            />
          ))
        )}
      </div>
      {selection.length > 0 ? (
        <CommentBar
          count={selection.length}
          isBusy={isBusy}
          comment={comment}
          onComment={setComment}
          onSend={sendSelection}
        />
      ) : (
        <Exits {...props} />
      )}
    </>
  );
}
