import { MessageSquareText } from "lucide-react";
import { classes, FullScreenLayer, IconButton, MaskIcon } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { Message } from "@/server/api/records";
import { useSignedMedia } from "@/server/media";

interface ChatMediaVideoViewerProps {
  row: Message;
  onClose: () => void;
  onJump: () => void;
}

const BUTTON = "pointer-events-auto bg-black/45 text-white hover:bg-black/60";

export function ChatMediaVideoViewer({ row, onClose, onJump }: ChatMediaVideoViewerProps) {
  const t = useT();
  const url = useSignedMedia(row.video_url || row.file_url);
  const poster = useSignedMedia(row.poster_url || row.video_poster);
  return (
    <FullScreenLayer
      label={t("Видео")}
      onCancel={onClose}
      className="on-fill bg-black pt-(--sat) pb-(--sab) text-white"
    >
      {url && (
        <video
          src={url}
          poster={poster || undefined}
          autoPlay
          playsInline
          controls
          className={classes(
            "min-h-0 w-full flex-1 object-contain",
            row.video_url && row.video_mirror && "-scale-x-100",
          )}
        />
      )}
      <div className="pointer-events-none absolute inset-x-3 top-[calc(var(--sat)+10px)] flex justify-between">
        <IconButton label={t("Закрыть")} onClick={onClose} className={BUTTON}>
          <MaskIcon name="close" size={20} />
        </IconButton>
        <IconButton
          label={t("Показать в чате")}
          onClick={() => {
            onClose();
            onJump();
          }}
          className={BUTTON}
        >
          <MessageSquareText size={19} />
        </IconButton>
      </div>
    </FullScreenLayer>
  );
}
