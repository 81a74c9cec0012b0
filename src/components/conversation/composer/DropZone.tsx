import { Paperclip } from "lucide-react";
import { useEffect, useEffectEvent, useState } from "react";
import { createPortal } from "react-dom";
import { Cleanup, listen } from "@/platform/cleanup";
import { useT } from "@/platform/i18n";

const carriesFiles = ({ dataTransfer }: DragEvent): boolean => dataTransfer?.types.includes("Files") === true;

/** Takes files that are dropped anywhere on the window; there where one may write, and only there. */
export function DropZone({ root, onFiles }: { root: HTMLElement; onFiles: (files: File[]) => void }) {
  const t = useT();
  const [isOver, setOver] = useState(false);
  const take = useEffectEvent(onFiles);
  useEffect(() => {
    const cleanup = new Cleanup();
    /** Each element under the pointer is entered and left, the inner one before the outer is left. */
    let depth = 0;
    const on = (type: string, act: (event: DragEvent) => void) =>
      cleanup.add(
        listen(root, type, (event: DragEvent) => {
          if (!carriesFiles(event)) return;
          event.preventDefault(); // else the page goes to the file
          act(event);
          setOver(depth > 0);
        }),
      );
    on("dragenter", () => {
      depth += 1;
    });
    on("dragleave", () => {
      depth = Math.max(0, depth - 1);
    });
    on("dragover", ({ dataTransfer }) => {
      dataTransfer!.dropEffect = "copy";
    });
    on("drop", ({ dataTransfer }) => {
      depth = 0;
      take([...dataTransfer!.files]);
    });
    return () => cleanup.run();
  }, [root]);
  return (
    isOver &&
    createPortal(
      <div className="pointer-events-none absolute inset-3 z-20 grid place-content-center justify-items-center gap-2 rounded-card border-2 border-dashed border-primary bg-background/85 p-6 text-center">
        <Paperclip size={32} className="text-primary" />
        <p className="text-title font-semibold">{t("Отпусти — отправлю в чат")}</p>
        <p className="text-small text-muted-foreground">
          {t("картинка уйдёт как фото, видео — как видео, остальное — файлом")}
        </p>
      </div>,
      root,
    )
  );
}
