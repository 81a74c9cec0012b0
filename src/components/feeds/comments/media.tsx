/*
 * Draws the picture or the sound attached to a comment. A picture gets its box from the stored
 * dimensions at once, asks for a signed address only near the viewport, and shows that same
 * address small and full screen. A sound keeps no playing state of its own: it compares its track
 * id with the player's current track, so its button follows the player wherever playback was
 * started or paused.
 */
import { Pause } from "lucide-react";
import { useState } from "react";
import { FullScreenLayer, IconButton, MaskIcon } from "@/components/kit";
import { translate } from "@/platform/i18n";
import type { PostComment } from "@/server/api/records";
import { useNearViewport, useSignedMedia } from "@/server/media";
import { commentTrackId, currentTrack, playQueue, togglePlayback, usePlayerSelector } from "@/stores/player";

const LONGER_SIDE_PX = 220;

/**
 * Fits the longer side to 220 pixels and keeps the proportions: 1600 × 800 has ratio 2 and gives
 * 220 × 110, while 600 × 1200 has ratio 0.5 and gives 110 × 220. A missing or zero side gives a
 * square, which also avoids dividing by zero.
 */
function pictureSize({ file_width, file_height }: Pick<PostComment, "file_width" | "file_height">) {
  const ratio = file_width && file_height ? file_width / file_height : 1;
  return ratio >= 1
    ? { width: LONGER_SIDE_PX, height: Math.round(LONGER_SIDE_PX / ratio) }
    : { width: Math.round(LONGER_SIDE_PX * ratio), height: LONGER_SIDE_PX };
}

export function CommentImage({ comment }: { comment: PostComment }) {
  const [attach, isNear] = useNearViewport();
  const url = useSignedMedia(isNear ? comment.file_url : null);
  const [isOpen, setOpen] = useState(false);
  // Known before the file loads, so the comments below don't move when the picture appears.
  const { width, height } = pictureSize(comment);
  return (
    <>
      <button
        ref={attach}
        type="button"
        aria-label={translate("Открыть фото")}
        onClick={() => url && setOpen(true)}
        style={{ width, aspectRatio: `${width} / ${height}` }}
        className="press my-1 block max-w-full overflow-hidden rounded-[12px] bg-ink/8"
      >
        {url && <img src={url} alt="" loading="lazy" draggable={false} className="size-full object-cover" />}
      </button>
      {isOpen && (
        <FullScreenLayer
          label={translate("Просмотр фото")}
          level="viewer"
          onCancel={() => setOpen(false)}
          onClick={() => setOpen(false)}
          className="on-fill grid cursor-pointer place-items-center bg-black text-white"
        >
          <img src={url} alt="" draggable={false} className="absolute inset-0 size-full object-contain" />
          <IconButton
            label={translate("Закрыть")}
            className="absolute top-[calc(var(--sat)+10px)] right-[calc(var(--sar)+12px)] bg-black/45"
          >
            <MaskIcon name="close" size={20} />
          </IconButton>
        </FullScreenLayer>
      )}
    </>
  );
}

/**
 * Drops one ending of two to five letters or digits: "song.mp3" becomes "song". A name that is
 * missing, or nothing but an ending, gets the general title.
 */
const trackTitle = (fileName: string | null | undefined): string =>
  (fileName ?? "").replace(/\.[a-z\d]{2,5}$/i, "") || translate("Трек");

export function CommentAudio({ comment }: { comment: PostComment }) {
  const id = commentTrackId(comment.id);
  const isCurrent = usePlayerSelector((state) => currentTrack(state)?.id === id);
  // The player's flag belongs to whatever track is current, so it counts only when that track is
  // this one.
  const isPlaying = usePlayerSelector((state) => isCurrent && state.playing);
  const title = trackTitle(comment.file_name);
  // The current track is paused or resumed where it stands; any other is replaced by a queue of
  // this single track, started at index 0.
  const toggle = () => {
    if (isCurrent) void togglePlayback();
    else void playQueue([{ id, raw: comment.file_url ?? "", title, source: "message" }], 0);
  };
  return (
    <div className="my-1 flex items-center gap-2.5">
      <button
        type="button"
        aria-label={translate(isPlaying ? "Пауза" : "Играть")}
        onClick={toggle}
        className="press touch-area grid size-9 shrink-0 place-items-center rounded-pill bg-ink/10"
      >
        {isPlaying ? <Pause size={17} fill="currentColor" /> : <MaskIcon name="soundPlay" size={15} />}
      </button>
      <span className="truncate text-row font-medium">{title}</span>
    </div>
  );
}
