/*
 * Splits a message's or album's rows into those whose sending failed and those still uploading,
 * and draws a note for each group that isn't empty. A row may belong to neither. The buttons hand
 * the group's keys to the `outbox`, which retries, removes or cancels them; nothing is kept here.
 * Progress comes through `useUploads`, and the two helpers turn one upload into a label and a bar
 * width.
 */
import { X } from "lucide-react";
import { Button, classes, IconButton } from "@/components/kit";
import { translate } from "@/platform/i18n";
import { type Delivery, outbox, type Row, useUploads } from "@/stores/conversation";

type Upload = Extract<Delivery, { percent: number }>;

/**
 * Tells an upload by its `percent` field rather than by its state. It returns the object itself,
 * so an upload at 0 percent still passes when this serves as a filter.
 */
const uploadOf = ({ delivery }: Row): Upload | null => (delivery && "percent" in delivery ? delivery : null);

function uploadLabel({ state, percent }: Upload): string {
  if (state === "queued") return translate("в очереди");
  if (state === "processing") return translate("обработка…");
  // Rounding comes after the comparison: 99.6 reads "100%", and only a full 100 changes to the
  // waiting text.
  return percent < 100 ? `${Math.round(percent)}%` : translate("отправка…");
}

/** In percent; a beginning upload can be seen, too. */
function uploadBarWidth({ state, percent }: Upload): number {
  if (state === "queued") return 0;
  return state === "processing" ? 100 : Math.max(3, percent);
}

const keysOf = (rows: readonly Row[]): string[] => rows.map(({ _key }) => _key);

/** What couldn't be sent, and what still goes up. */
export function DeliveryLines({ chatId, rows }: { chatId: string; rows: readonly Row[] }) {
  const failed = rows.filter(({ delivery }) => delivery?.state === "failed");
  const uploading = rows.filter(uploadOf);
  return (
    <>
      {failed.length > 0 && <Failure chatId={chatId} rows={failed} />}
      {uploading.length > 0 && <Uploading chatId={chatId} rows={uploading} isAlbum={rows.length > 1} />}
    </>
  );
}

function Failure({ chatId, rows }: { chatId: string; rows: readonly Row[] }) {
  // One row that failed without being cancelled is enough for the "not sent" heading.
  const isCancelled = rows.every(({ delivery }) => delivery?.state === "failed" && delivery.cancelled);
  const button = "min-h-7 px-2 text-current underline underline-offset-2";
  return (
    <p className="msg-note flex flex-wrap items-center gap-x-3 text-small">
      <span className="font-semibold">{translate(isCancelled ? "Отменено" : "Не отправлено")}</span>
      <span className="-mx-2 flex flex-wrap">
        <Button
          size="small"
          variant="ghost"
          className={button}
          onClick={() => outbox.retry(chatId, keysOf(rows))}
        >
          {translate("Повторить")}
        </Button>
        <Button
          size="small"
          variant="ghost"
          className={button}
          onClick={() => outbox.remove(chatId, keysOf(rows))}
        >
          {translate("Удалить")}
        </Button>
      </span>
    </p>
  );
}

function Uploading({ chatId, rows, isAlbum }: { chatId: string; rows: readonly Row[]; isAlbum: boolean }) {
  // Needs at least one row, with an upload in the first; `DeliveryLines` filters for that. Only a
  // lone message shows this progress. An album shows how many rows are left, even when that is
  // one, because `isAlbum` counts all its rows.
  const upload = uploadOf(useUploads(rows)[0]!)!;
  return (
    <p role="status" className="msg-note figures flex items-center gap-2 text-small">
      {isAlbum ? (
        <span className="flex-1">{translate("Загружается: {n}", { n: rows.length })}</span>
      ) : (
        <>
          <span className="h-1 min-w-20 flex-1 overflow-hidden rounded-pill tint-25">
            <span
              className={classes(
                "block h-full origin-left bg-current transition-transform duration-normal",
                upload.state === "processing" && "animate-pulse",
              )}
              style={{ transform: `scaleX(${uploadBarWidth(upload) / 100})` }}
            />
          </span>
          <span>{uploadLabel(upload)}</span>
        </>
      )}
      <IconButton
        label={translate("Отменить загрузку")}
        onClick={() => outbox.cancel(chatId, keysOf(rows))}
        className="size-7"
      >
        <X size={16} />
      </IconButton>
    </p>
  );
}
