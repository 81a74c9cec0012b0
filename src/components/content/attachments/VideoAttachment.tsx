import type { MediaDims } from "./boxes";
import { MediaBox } from "./MediaBox";
import { useAttachedMedia, usePoster } from "./useAttachedMedia";
import { VideoPreview } from "./VideoPreview";

const ROOM = { maxWidth: 280, maxHeight: 256, unknown: { width: 176, height: 112 }, unknownInPost: 200 };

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
    <MediaBox attach={media.attach} dims={dims} room={ROOM} post={post} className="bg-black">
      <VideoPreview
        {...still}
        raw={raw}
        src={media.url}
        cover={!post && dims != null}
        seenKey={poster}
        onVideoError={media.recover}
      />
    </MediaBox>
  );
}
