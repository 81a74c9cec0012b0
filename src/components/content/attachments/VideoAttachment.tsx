/*
 * Shows a video's still in a box whose size is known before anything loads, or `instead` when the
 * video fails for good. useAttachedMedia supplies the video's address and usePoster the still's,
 * and VideoPreview draws them and opens the player.
 */
import { type ReactNode, useState } from "react";
import type { MediaDims } from "./boxes";
import { MediaBox } from "./MediaBox";
import { useAttachedMedia, usePoster } from "./useAttachedMedia";
import { VideoPreview } from "./VideoPreview";

const ROOM = { maxWidth: 280, maxHeight: 256, unknown: { width: 176, height: 112 }, unknownInPost: 200 };

interface VideoAttachmentProps {
  /** The media reference. */
  raw: string;
  dims?: MediaDims | null;
  poster?: string | null;
  /** Stands in a post and not in a message. */
  post?: boolean;
  /** Stands there when it is no video that this browser can show. */
  instead?: ReactNode;
}

export function VideoAttachment({ raw, dims, poster, post = false, instead }: VideoAttachmentProps) {
  const media = useAttachedMedia(raw, { seenKey: poster ?? null });
  const still = usePoster(poster, media.isWanted);
  // Keeps the reference that failed and not a plain flag, so that a new `raw` gets its own try.
  const [brokenRaw, setBrokenRaw] = useState<string | null>(null);
  if (instead && brokenRaw === raw) return instead;
  return (
    <MediaBox attach={media.attach} dims={dims} room={ROOM} post={post} className="bg-black">
      <VideoPreview
        {...still}
        raw={raw}
        src={media.url}
        cover={!post && dims != null}
        seenKey={poster}
        onVideoError={async () => {
          if (!(await media.recover())) setBrokenRaw(raw);
        }}
      />
    </MediaBox>
  );
}
