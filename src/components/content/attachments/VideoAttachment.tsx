import { classes } from "@/components/kit";
import { type MediaDims, messageMediaBoxStyle, postMediaBoxStyle } from "./boxes";
import { useAttachedMedia, usePoster } from "./useAttachedMedia";
import { VideoPreview } from "./VideoPreview";

const BOX = { maxWidth: 280, maxHeight: 256, unknown: { width: 176, height: 112 } };
const POST_HEIGHT = 200;

export interface VideoAttachmentProps {
  /** The media reference. */
  raw: string;
  dims?: MediaDims | null;
  poster?: string | null;
  /** Stands in a post and not in a message. */
  post?: boolean;
}

export function VideoAttachment({ raw, dims, poster, post = false }: VideoAttachmentProps) {
  const media = useAttachedMedia(raw, { seenKey: poster ?? null });
  const still = usePoster(poster, media.isWanted);
  return (
    <div
      ref={media.attach}
      style={
        post
          ? postMediaBoxStyle(dims, POST_HEIGHT)
          : messageMediaBoxStyle(dims, BOX.maxWidth, BOX.maxHeight, BOX.unknown)
      }
      className={classes(
        "relative max-w-full overflow-hidden bg-black",
        post ? "rounded-[10px]" : "rounded-[12px]",
      )}
    >
      <VideoPreview
        {...still}
        raw={raw}
        src={media.url}
        cover={!post && dims != null}
        seenKey={poster}
        onVideoError={media.recover}
      />
    </div>
  );
}
