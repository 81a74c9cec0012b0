import { Paperclip } from "lucide-react";
import { type RefObject, useEffect, useEffectEvent, useState } from "react";
import { createPortal } from "react-dom";
import { Cleanup, listen } from "@/platform/cleanup";

/** What a composer stands in, whole. */
export const windowAround = (composer: HTMLElement): HTMLElement =>
  composer.closest<HTMLElement>("section, [role=dialog]")!;

const carriesFiles = ({ dataTransfer }: DragEvent): boolean => dataTransfer?.types.includes("Files") === true;

interface DropZoneProps {
  composer: RefObject<HTMLElement | null>;
  /** What happens to the files. */
  title: string;
  hint?: string;
  onFiles: (files: File[]) => void;
}

/** Takes files that are dropped anywhere on the composer's window. */
export function DropZone({ composer, title, hint, onFiles }: DropZoneProps) {
  /** The window, while files hang over it. */
  const [under, setUnder] = useState<HTMLElement | null>(null);
  const take = useEffectEvent(onFiles);
  useEffect(() => {
    const cleanup = new Cleanup();
    const root = windowAround(composer.current!);
    /** How many nested elements the pointer is in: an inner one is entered before the outer is left. */
    let depth = 0;
    const on = (type: string, act: (event: DragEvent) => void) =>
      cleanup.add(
        listen(root, type, (event: DragEvent) => {
          if (!carriesFiles(event)) return;
          event.preventDefault(); // else the browser would open the file
          act(event);
          setUnder(depth > 0 ? root : null);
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
  }, [composer]);
  return (
    under &&
    createPortal(
      <div className="pointer-events-none absolute inset-3 z-20 grid place-content-center justify-items-center gap-2 rounded-card border-2 border-dashed border-primary bg-background/93 p-6 text-center">
        <Paperclip size={32} className="text-primary" />
        <p className="text-title font-semibold">{title}</p>
        {hint && <p className="text-small text-muted-foreground">{hint}</p>}
      </div>,
      under,
    )
  );
}
