import type { WindowState } from "@/components/conversation/state";
import { Intake, removeAttachment, type Tray, TrayTiles } from "@/components/media/tray";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";

/** As many as one message holds. */
const ALBUM_SIZE = 10;

export const trayOf = ({ composer }: WindowState): Tray => ({
  get: () => composer.get().attachments,
  set: (change) => composer.set((held) => ({ ...held, attachments: change(held.attachments) })),
});

const intakes = new WeakMap<WindowState["composer"], Intake>();

/** One for each chat, outside its window: a photo still being scaled down reaches its tray after a switch of chats. */
export function intakeOf(state: WindowState): Intake {
  const intake = intakes.get(state.composer) ?? new Intake(trayOf(state));
  intakes.set(state.composer, intake);
  return intake;
}

/** The files that go out with the message. */
export function AttachmentTray({ state }: { state: WindowState }) {
  const t = useT();
  const files = useStore(state.composer, ({ attachments }) => attachments);
  if (files.length === 0) return null;
  return (
    <div className="pb-1.5">
      {files.length > ALBUM_SIZE && (
        <p className="px-3 pb-1 text-small text-muted-foreground">
          {t("Выбрано {n} — уйдут по 10 в сообщении", { n: files.length })}
        </p>
      )}
      <TrayTiles
        files={files}
        onEdit={({ id }) => state.open({ kind: "photo-editor", attachmentId: id })}
        onRemove={({ id }) => removeAttachment(trayOf(state), id)}
      />
    </div>
  );
}
