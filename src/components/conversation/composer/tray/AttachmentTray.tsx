/*
 * Draws the composer's attachments as a row of square tiles, and nothing while there are none. The
 * store is the only source: the remove button calls removeAttachment, which takes the file out of
 * the store and revokes its object URL, and the changed list then redraws the tray. A photo's tile
 * is itself a button that opens the editor with the attachment's id.
 */
import { File as FileIcon, Music, Pencil, X } from "lucide-react";
import { VideoFirstFrame } from "@/components/content/attachments";
import type { WindowState } from "@/components/conversation/window";
import { IconButton } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { Attachment } from "@/stores/conversation";
import { keepFocus } from "../pressing";
import { removeAttachment } from "./attachments";

/** As many as one message holds. */
const ALBUM_SIZE = 10;

/** The files that go out with the message. */
export function AttachmentTray({ state }: { state: WindowState }) {
  const t = useT();
  const files = useStore(state.composer, ({ attachments }) => attachments);
  if (files.length === 0) return null;
  // The note comes with the eleventh file. Its sentence has a 10 of its own, so a change of
  // ALBUM_SIZE must change the text and its translations too.
  return (
    <div className="pb-1.5">
      {files.length > ALBUM_SIZE && (
        <p className="px-3 pb-1 text-small text-muted-foreground">
          {t("Выбрано {n} — уйдут по 10 в сообщении", { n: files.length })}
        </p>
      )}
      <ul className="focus-inside flex gap-2 overflow-x-auto p-1">
        {files.map((file) => (
          <li key={file.id} className="relative size-20 shrink-0 overflow-clip rounded-[14px] bg-surface-4">
            <Tile file={file} onEdit={() => state.open({ kind: "photo-editor", attachmentId: file.id })} />
            <IconButton
              label={t("Убрать {name}", { name: file.file.name })}
              {...keepFocus}
              onClick={() => removeAttachment(state, file.id)}
              className="absolute top-1 right-1 size-6 bg-black/55 text-white after:inset-[-6px] hover:bg-black/70"
            >
              <X size={14} />
            </IconButton>
          </li>
        ))}
      </ul>
    </div>
  );
}

/**
 * Goes by the attachment's mode, not the file's type: a picture that was added with the mode
 * "file" gets an icon and its name here, and can't be edited.
 */
function Tile({ file: { file, mode, url }, onEdit }: { file: Attachment; onEdit: () => void }) {
  const t = useT();
  if (mode === "photo") {
    return (
      <button type="button" aria-label={t("Редактировать фото")} onClick={onEdit} className="block size-full">
        <img src={url} alt="" draggable={false} className="size-full object-cover" />
        <span className="absolute bottom-1 left-1 grid size-6 place-items-center rounded-pill bg-black/55 text-white">
          <Pencil size={13} />
        </span>
      </button>
    );
  }
  if (mode === "video") return <VideoFirstFrame src={url} />;
  const Icon = mode === "audio" ? Music : FileIcon;
  // A name without spaces may break anywhere and ends after two lines, so that it stays inside the
  // tile.
  return (
    <span className="flex size-full flex-col items-center justify-center gap-1 px-1.5 text-center text-tiny">
      <Icon size={20} className="shrink-0 text-primary" />
      <span className="line-clamp-2 break-all">{file.name}</span>
    </span>
  );
}
