import { useT } from "@/platform/i18n";
import type { MediaDims } from "./boxes";
import { LoadingPicture } from "./LoadingPicture";
import { MediaBox } from "./MediaBox";
import { type LocalMedia, useAttachedMedia } from "./useAttachedMedia";

const ROOM = { maxWidth: 240, maxHeight: 192, unknown: { width: 160, height: 112 }, unknownInPost: 160 };

interface ImageAttachmentProps {
  /** The media reference. */
  raw: string;
  name?: string | null;
  dims?: MediaDims | null;
  preview?: string | null;
  localMap?: LocalMedia;
  onOpen?: (url: string, name: string) => void;
  /** The picture can't be shown: the message may draw a file card in its place. */
  onError?: () => void;
  /** Stands in a post and not in a message: whole, and never larger than it is. */
  post?: boolean;
}

/** A picture in a message or post. */
export function ImageAttachment(props: ImageAttachmentProps) {
  const { raw, name, dims, preview, localMap, onOpen, onError, post = false } = props;
  const t = useT();
  const media = useAttachedMedia(raw, { localMap });
  return (
    <MediaBox attach={media.attach} dims={dims} room={ROOM} post={post} className={post ? "" : "bg-ink/5"}>
      <LoadingPicture
        media={media}
        raw={raw}
        whole={post}
        alt={name || t("Изображение")}
        preview={preview}
        onOpen={onOpen && ((url) => onOpen(url, name || "image"))}
        onError={onError}
      />
    </MediaBox>
  );
}
