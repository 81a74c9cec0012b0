/*
 * Turns the store's upload queue into one of four views: nothing, a line while files are prepared,
 * progress of the current file, or a closing summary. Everything is counted anew from the items'
 * statuses at each render, so the panel holds no state of its own. Its buttons call the store,
 * whose changed queue then redraws it.
 */
import { CircleCheck } from "lucide-react";
import { Button, Spinner } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { clearFinishedUploads, retryFailedUploads, type UploadItem, useUploadQueue } from "@/stores/music";

/** How far the queue of music files is, whichever playlist they go to. */
export function UploadProgressPanel() {
  const t = useT();
  const { items, preparing } = useUploadQueue();
  // With no items and nothing being prepared, this returns false, which React draws as nothing.
  if (items.length === 0) {
    return (
      preparing && (
        <p role="status" className="flex items-center justify-center gap-2 text-row text-muted-foreground">
          <Spinner />
          {t("Готовлю файлы…")}
        </p>
      )
    );
  }
  const done = items.filter(({ status }) => status === "done").length;
  // Failed files count towards the headline's number but not towards the bar. With 5 items, 2 done
  // and 1 failed, the headline says 4 of 5.
  const failed = items.filter(({ status }) => status === "error");
  // Falling back to a queued item keeps the headline up between two files. No current item means
  // that all are done or failed, and the summary takes over.
  const current =
    items.find(({ status }) => status === "uploading") ?? items.find(({ status }) => status === "queued");
  // Progress is in percent, so it becomes a fraction of one file. With 4 items, 1 done and the
  // current at 50, the bar gets 100 × 1.5 / 4 = 37.5, rounded to 38%. If 3 are done and 1 failed,
  // it stops at 75%.
  const share = current?.status === "uploading" ? current.progress / 100 : 0;
  return (
    <div className="plate grid gap-2.5 p-4">
      <div className="flex min-w-0 items-center gap-2 text-row">
        {current ? (
          <>
            <Spinner />
            <Headline
              current={current}
              i={Math.min(done + failed.length + 1, items.length)}
              n={items.length}
            />
          </>
        ) : (
          <>
            <CircleCheck aria-hidden size={18} className="shrink-0 text-success" />
            <span className="min-w-0 flex-1">
              {t("Загружено {n} из {all}", { n: done, all: items.length })}
            </span>
            <Button variant="ghost" size="small" onClick={clearFinishedUploads} className="-my-1">
              {t("Готово")}
            </Button>
          </>
        )}
      </div>
      <div className="h-1 overflow-clip rounded-pill bg-ink/14">
        <div
          className="h-full rounded-pill bg-primary transition-[width] duration-normal"
          style={{ width: `${Math.round((100 * (done + share)) / items.length)}%` }}
        />
      </div>
      {failed[0] && (
        <div className="flex items-center gap-2 text-small text-destructive">
          <span className="min-w-0 flex-1 [overflow-wrap:anywhere]">
            {t("Не загрузилось: {n}", { n: failed.length })} — {failed[0].name}: {failed[0].error}
          </span>
          <Button variant="ghost" size="small" onClick={retryFailedUploads}>
            {t("Повторить")}
          </Button>
        </div>
      )}
    </div>
  );
}

/**
 * Only the file name shrinks when space is short; the count and percentage stay whole.
 * `whitespace-pre` keeps the space before each dot, and a queued file shows no percentage.
 */
function Headline({ current, i, n }: { current: UploadItem; i: number; n: number }) {
  const t = useT();
  return (
    <span className="figures flex min-w-0 flex-1">
      <span className="shrink-0">{t("Загружаю {i} из {n}", { i, n })}</span>
      <span className="truncate whitespace-pre">{` · ${current.name}`}</span>
      {current.status === "uploading" && (
        <span className="shrink-0 whitespace-pre">{` · ${current.progress}%`}</span>
      )}
    </span>
  );
}
