/*
 * Lets the user pick one reason, add an optional comment and send a report about the target. The
 * reason and the comment live in the sheet's state, and `send` turns them into one request through
 * `run`, which also marks the sheet as busy. The sheet closes itself only after the server has
 * accepted; a refusal leaves it open with the entries intact.
 */
import { Check, Flag } from "lucide-react";
import { useState } from "react";
import { Button, classes, Sheet, TextArea, useBusy, useOwnClose } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { cutText } from "@/platform/text";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";

/**
 * Goes into the request unchanged, as `target_type` and `target_id`.
 */
interface ReportTarget {
  /** A post is a message too. */
  type: "user" | "track" | "theme" | "message";
  id: string;
}

interface ReportSheetProps {
  target: ReportTarget;
  title?: string;
  onClose: () => void;
}

/** As the server knows them; the labels are translated where they are shown. */
const REASONS = [
  ["sexual", "Сексуальный контент"],
  ["violence", "Насилие или угрозы"],
  ["abuse", "Оскорбления, травля"],
  ["spam", "Спам или мошенничество"],
  ["illegal", "Противозаконное"],
  ["copyright", "Нарушение авторских прав"],
  ["other", "Другое"],
] as const;

/**
 * The union of the first items in `REASONS`, so a reason added there is accepted here without
 * further work.
 */
type ReportReason = (typeof REASONS)[number][0];

/**
 * Applied as the text changes, before trimming, so leading spaces use up the limit too.
 */
const LONGEST_COMMENT = 2000;

export default function ReportSheet({ target, title, onClose }: ReportSheetProps) {
  const t = useT();
  // null until a reason is picked, and the button stays disabled that long. Picking another one
  // replaces it.
  const [reason, setReason] = useState<ReportReason | null>(null);
  const [comment, setComment] = useState("");
  const [isSending, run] = useBusy();
  const close = useOwnClose(onClose);

  const send = async () => {
    // Also narrows the type: past this point `reason` can't be null.
    if (!reason) return;
    await run(async () => {
      // A comment of spaces trims to "", and spreading "" adds no field, so the request then has
      // no `comment` at all. " грубит " is sent as "грубит".
      await api.report({
        target_type: target.type,
        target_id: target.id,
        reason,
        ...(comment.trim() && { comment: comment.trim() }),
      });
      // Reached only when the request has succeeded; a rejection skips both the toast and the
      // closing.
      toast.success(t("Жалоба отправлена"));
      close();
    }, "Не удалось отправить жалобу");
  };
  return (
    <Sheet title={title ?? t("Пожаловаться")} icon={Flag} onClose={onClose}>
      <ul className="focus-inside -mx-2">
        {REASONS.map(([id, label]) => (
          <li key={id}>
            <button
              type="button"
              aria-pressed={id === reason}
              onClick={() => setReason(id)}
              className={classes(
                "press flex min-h-11 w-full items-center gap-3 rounded-[14px] px-3 py-2 text-left text-row",
                id === reason ? "bg-accent-soft font-semibold" : "hover:bg-surface-3",
              )}
            >
              <span className="flex-1">{t(label)}</span>
              {id === reason && <Check size={20} aria-hidden className="shrink-0 text-primary" />}
            </button>
          </li>
        ))}
      </ul>
      <TextArea
        rows={3}
        value={comment}
        onChange={({ target: { value } }) => setComment(cutText(value, LONGEST_COMMENT))}
        placeholder={t("Что именно не так (необязательно)")}
        aria-label={t("Что именно не так (необязательно)")}
        className="min-h-20"
      />
      <Button disabled={!reason || isSending} onClick={() => void send()}>
        {t(isSending ? "Отправляю…" : "Отправить жалобу")}
      </Button>
    </Sheet>
  );
}
