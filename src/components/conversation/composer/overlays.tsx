/*
 * Maps each kind of composer overlay to the component that draws it. Two sheets load their code
 * through a dynamic import, the others come with this module. The photo editor hands its file back
 * to the attachment tray, while a drawing skips the tray and is sent at once.
 */
import { useState } from "react";
import type { ComposerOverlay, OverlayParts, OverlayProps } from "@/components/conversation/state";
import { GraffitiSheet, PhotoEditor } from "@/components/media/drawing";
import { replaceEditedPhoto } from "@/components/media/tray";
import { lazySheet } from "@/platform/lazy";
import { trayOf } from "./AttachmentTray";
import { SendOptions } from "./SendOptions";
import { sendSticker } from "./sending";

function EditedAttachment({ state, overlay, onClose }: OverlayProps<"photo-editor">) {
  const { attachmentId: id } = overlay;
  // the photo as it was opened: a scaled-down one that takes its place would end the drawing
  const [photo] = useState(() => state.composer.get().attachments.find((entry) => entry.id === id));
  // The attachment may already be gone from the composer when this opens; then nothing is drawn.
  if (!photo) return null;
  const finish = (file: File) => {
    // Not awaited: the editor closes while the tray may still be working on the file.
    void replaceEditedPhoto(trayOf(state), id, file);
    onClose();
  };
  return <PhotoEditor file={photo.file} onCancel={onClose} onDone={finish} />;
}

function Graffiti({ state, overlay, onClose }: OverlayProps<"graffiti">) {
  return (
    <GraffitiSheet
      draw={overlay.draw}
      onClose={onClose}
      onPick={(drawing) => {
        onClose();
        // Sent like a sticker, so the written text and the reply stay in the composer.
        sendSticker(state, drawing);
      }}
    />
  );
}

export const composerOverlays: OverlayParts<ComposerOverlay> = {
  "photo-editor": EditedAttachment,
  graffiti: Graffiti,
  "my-music": lazySheet(() => import("./sheets/MyMusic")),
  "send-options": SendOptions,
  "action-target": lazySheet(() => import("./sheets/ActionTarget")),
};
