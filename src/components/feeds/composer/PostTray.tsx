/*
 * Shows the files of the draft as tiles and lets a photo be redrawn or a file be removed. The list
 * belongs to the desk, and both changes go through `desk.tray`, which writes to that same draft.
 */
import { useState } from "react";
import { PhotoEditor } from "@/components/media/drawing";
import { removeAttachment, replaceEditedPhoto, TrayTiles } from "@/components/media/tray";
import { translate } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { Attachment } from "@/stores/conversation";
import type { PostDesk } from "./PostDesk";

/** As many as one post holds. */
const ALBUM_SIZE = 10;

/** The files that go out with the post. */
export function PostTray({ desk }: { desk: PostDesk }) {
  // With 12 files the notice above the tiles appears, with exactly 10 it doesn't. Its text spells
  // out the 10, so it must change together with `ALBUM_SIZE`.
  const files = useStore(desk.written, (written) => written.files);
  // The attachment whose photo is open in the editor, null while the editor is closed.
  const [edited, setEdited] = useState<Attachment | null>(null);
  if (files.length === 0) return null;
  return (
    <div className="min-w-0">
      {files.length > ALBUM_SIZE && (
        <p className="px-2 pb-1 text-small text-muted-foreground">
          {translate("Выбрано {n} — уйдут по 10 в посте", { n: files.length })}
        </p>
      )}
      <TrayTiles files={files} onEdit={setEdited} onRemove={({ id }) => removeAttachment(desk.tray, id)} />
      {edited && (
        <PhotoEditor
          file={edited.file}
          onCancel={() => setEdited(null)}
          onDone={(file) => {
            // Closing first loses nothing: this callback still holds the `edited` of its own
            // render, so its id is there for the replacement.
            setEdited(null);
            void replaceEditedPhoto(desk.tray, edited.id, file);
          }}
        />
      )}
    </div>
  );
}
