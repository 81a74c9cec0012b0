import { useEffect, useRef, useState } from "react";
import { after } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { StickerImportJob } from "@/server/api/records";
import { tellPacksChanged } from "@/stores/stickers";

const ASK_AGAIN_MS = 900;

export interface ImportProgress {
  name: string;
  done: number;
  total: number;
}

interface Events {
  /** The pack is there, whole. */
  onFinished: (packId: string) => void;
  /** The import can't be followed any more: the list shows what has come. */
  onLost: () => void;
}

function finishedText({ name, kind }: StickerImportJob, failed: number | undefined): string {
  if (failed) return translate("Набор «{name}» добавлен, не скачалось: {failed}", { name, failed });
  return kind === "emoji"
    ? translate("Набор эмодзи «{name}» добавлен — он во вкладке «Эмодзи» панели стикеров", { name })
    : translate("Набор «{name}» добавлен", { name });
}

/**
 * Brings a set of another messenger into a pack, one at a time. The server goes on without us: leaving the page
 * only ends the questions.
 */
export function useImport({ onFinished, onLost }: Events) {
  const [isRunning, setRunning] = useState(false);
  const [progress, setProgress] = useState<ImportProgress | null>(null);
  // two quick presses of Enter come before anything is drawn
  const isBusy = useRef(false);
  const isHere = useRef(true);
  const stopWaiting = useRef(() => {});
  useEffect(() => {
    isHere.current = true;
    return () => {
      isHere.current = false;
      stopWaiting.current();
    };
  }, []);

  const end = () => {
    isBusy.current = false;
    setRunning(false);
    setProgress(null);
  };

  const ask = async (job: StickerImportJob) => {
    try {
      const { done = 0, total = 0, finished, failed } = await api.telegramImportProgress(job.pack_id);
      tellPacksChanged(job.pack_id);
      if (!isHere.current) return;
      setProgress({ name: job.name, done, total });
      if (!finished) {
        stopWaiting.current = after(ASK_AGAIN_MS, () => void ask(job));
        return;
      }
      end();
      toast.success(finishedText(job, failed));
      onFinished(job.pack_id);
    } catch {
      if (!isHere.current) return;
      end();
      onLost();
    }
  };

  /** True once the server has begun. */
  const start = async (link: string): Promise<boolean> => {
    if (!link || isBusy.current) return false;
    isBusy.current = true;
    setRunning(true);
    try {
      const job = await api.importTelegramStickers(link);
      if (!isHere.current) return false;
      setProgress({ name: job.name, done: job.done ?? 0, total: job.total ?? 0 });
      stopWaiting.current = after(ASK_AGAIN_MS, () => void ask(job));
      return true;
    } catch (error) {
      toastFailure(error, "Не удалось импортировать");
      if (isHere.current) end();
      return false;
    }
  };

  return { start, isRunning, progress };
}
