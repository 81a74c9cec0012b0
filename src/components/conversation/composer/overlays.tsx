import type { OverlayParts, OverlayProps } from "@/components/conversation/window";
import { GraffitiSheet, PhotoEditor } from "@/components/media/drawing";
import { replaceEditedPhoto } from "@/components/media/tray";
import { lazySheet } from "@/platform/lazy";
import type { Action } from "@/server/api/records";
import { trayOf } from "./AttachmentTray";
import { SendOptions } from "./SendOptions";
import { sendSticker } from "./sending";

interface NotAboutRow {
  key?: never;
}

/** Everything that this folder opens over the chat: a kind here, its part below. */
export type ComposerOverlay = NotAboutRow &
  (
    | { kind: "photo-editor"; attachmentId: string }
    /** The user's drawings, or a new one at once. */
    | { kind: "graffiti"; draw: boolean }
    | { kind: "my-music" }
    | { kind: "send-options"; refocus: boolean }
    /** At whom in the group. */
    | { kind: "action-target"; action: Action }
  );

export type ComposerOverlayProps<Kind extends ComposerOverlay["kind"]> = OverlayProps<
  Extract<ComposerOverlay, { kind: Kind }>
>;

function EditedAttachment({ state, overlay, onClose }: ComposerOverlayProps<"photo-editor">) {
  const { attachmentId: id } = overlay;
  const photo = state.composer.get().attachments.find((entry) => entry.id === id);
  if (!photo) return null;
  const finish = (file: File) => {
    void replaceEditedPhoto(trayOf(state), id, file);
    onClose();
  };
  return <PhotoEditor file={photo.file} onCancel={onClose} onDone={finish} />;
}

function Graffiti({ state, overlay, onClose }: ComposerOverlayProps<"graffiti">) {
  return (
    <GraffitiSheet
      draw={overlay.draw}
      onClose={onClose}
      onPick={(drawing) => {
        onClose();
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
