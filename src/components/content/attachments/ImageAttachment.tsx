import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { type MediaDims, messageMediaBoxStyle, postMediaBoxStyle } from "./boxes";
import { LoadingPicture } from "./LoadingPicture";
import { type LocalMedia, useAttachedMedia } from "./useAttachedMedia";

const BOX = { maxWidth: 240, maxHeight: 192, unknown: { width: 160, height: 112 } };
const POST_HEIGHT = 160;

export interface ImageAttachmentProps {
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
    <div
      ref={media.attach}
      style={
        post
          ? postMediaBoxStyle(dims, POST_HEIGHT)
          : messageMediaBoxStyle(dims, BOX.maxWidth, BOX.maxHeight, BOX.unknown)
      }
      className={classes(
        "relative max-w-full overflow-hidden",
        post ? "rounded-[10px]" : "rounded-[12px] bg-ink/5",
      )}
    >
      <LoadingPicture
        media={media}
        raw={raw}
        whole={post}
        alt={name || t("Изображение")}
        preview={preview}
        onOpen={onOpen && ((url) => onOpen(url, name || "image"))}
        onError={onError}
      />
    </div>
  );
}
