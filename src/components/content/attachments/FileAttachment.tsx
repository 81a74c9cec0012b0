/*
 * Draws any file as one wide button with its name and saves it at a tap. The tap passes through
 * ownTap to withMediaUrl, which finds the address for the media reference at that moment, and only
 * then does onSave get it.
 */
import { Download, File } from "lucide-react";
import { readableFileName } from "@/platform/files";
import { useT } from "@/platform/i18n";
import { withMediaUrl } from "@/server/media";
import { ownTap } from "./AudioAttachment";

interface FileAttachmentProps {
  /** The media reference. */
  raw: string;
  /**
   * Null or empty, it is saved as "file", while the button shows the translated word in its place.
   */
  name?: string | null;
  isOwn?: boolean;
  onSave: (url: string, name: string) => void;
}

/** Any other file: a tap saves it. */
export function FileAttachment({ raw, name, onSave }: FileAttachmentProps) {
  const t = useT();
  return (
    <button
      type="button"
      title={t("Сохранить файл")}
      onClick={ownTap(() => withMediaUrl(raw, (url) => onSave(url, name || "file")))}
      className="press flex w-full max-w-[22rem] min-w-[min(11rem,100%)] items-center gap-2.5 py-1 text-left"
    >
      <span className="grid size-9 shrink-0 place-items-center rounded-[10px] tint-15">
        <File size={18} />
      </span>
      <span className="line-clamp-2 min-w-0 flex-1 text-row font-medium [overflow-wrap:anywhere]">
        {readableFileName(name || "") || t("Файл")}
      </span>
      <Download size={18} className="shrink-0" />
    </button>
  );
}
