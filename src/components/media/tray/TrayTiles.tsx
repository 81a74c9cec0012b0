/*
 * Renders the waiting attachments as a row of square tiles, each with a remove button. It holds no
 * list of its own: edits and removals go to the parent with the whole attachment, and the parent
 * passes new files down. Tile picks the look from the mode, from whether the file is already on
 * the server, and from whether the browser could show it.
 */
import { File as FileIcon, Music, Pencil, X } from "lucide-react";
import { useState } from "react";
import { VideoFirstFrame } from "@/components/content/attachments";
import { IconButton } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { Attachment } from "@/stores/conversation";

interface TrayTilesProps {
  files: readonly Attachment[];
  onEdit: (file: Attachment) => void;
  onRemove: (file: Attachment) => void;
}

/** A field beside the tiles keeps its focus, and with it the keyboard. */
const keepFocus = (event: { preventDefault(): void }): void => event.preventDefault();

/** The files in their order; photos can be painted on. */
export function TrayTiles({ files, onEdit, onRemove }: TrayTilesProps) {
  const t = useT();
  return (
    <ul className="focus-inside flex gap-2 overflow-x-auto p-1">
      {files.map((entry) => (
        <li key={entry.id} className="relative size-20 shrink-0 overflow-clip rounded-[14px] bg-surface-4">
          <Tile file={entry} onEdit={() => onEdit(entry)} />
          <IconButton
            label={t("Убрать {name}", { name: entry.file.name })}
            onMouseDown={keepFocus}
            onClick={() => onRemove(entry)}
            className="absolute top-1 right-1 size-6 bg-black/55 text-white after:inset-[-6px] hover:bg-black/70"
          >
            <X size={14} />
          </IconButton>
        </li>
      ))}
    </ul>
  );
}

interface TileProps {
  file: Attachment;
  onEdit: () => void;
}

/**
 * The order of the checks matters: remote pictures first, then photos, then videos, and an icon
 * with the file name for whatever is left.
 */
function Tile({ file: { file, mode, url, remote }, onEdit }: TileProps) {
  const t = useT();
  // set when the browser can't show the picture, as some cameras' formats: it is sent all the same
  const [brokenUrl, setBrokenUrl] = useState("");
  // Shared by the remote and the editable look. An error remembers the url that failed rather than
  // a plain flag.
  const picture = (
    <img
      src={url}
      alt=""
      draggable={false}
      onError={() => setBrokenUrl(url)}
      className="size-full object-cover"
    />
  );
  // A drawing from the server comes with an empty File, so there is nothing local to paint on and
  // no edit button.
  if (remote) return picture;
  // Comparing urls gives an edited or shrunk photo a new chance: its replacement has another url,
  // so the old failure no longer applies.
  if (mode === "photo" && brokenUrl !== url) {
    return (
      <button type="button" aria-label={t("Редактировать фото")} onClick={onEdit} className="block size-full">
        {picture}
        <span className="absolute bottom-1 left-1 grid size-6 place-items-center rounded-pill bg-black/55 text-white">
          <Pencil size={13} />
        </span>
      </button>
    );
  }
  if (mode === "video") return <VideoFirstFrame src={url} />;
  // A photo that couldn't be shown also lands here and gets the plain file icon.
  const Icon = mode === "audio" ? Music : FileIcon;
  return (
    <span className="flex size-full flex-col items-center justify-center gap-1 px-1.5 text-center text-tiny">
      <Icon size={20} className="shrink-0 text-primary" />
      <span className="line-clamp-2 [overflow-wrap:anywhere]">{file.name}</span>
    </span>
  );
}
