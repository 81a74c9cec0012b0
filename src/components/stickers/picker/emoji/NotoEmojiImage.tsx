import { useState } from "react";
import { emojiImageUrl } from "@/components/content/emoji";
import { cachedImageUrl, prefetchImage } from "@/server/cache";

interface NotoEmojiImageProps {
  code: string;
  alt?: string;
  className?: string;
}

/** The still picture of a standard emoji: from memory, or else when it comes into view. */
export function NotoEmojiImage({ code, alt = "", className }: NotoEmojiImageProps) {
  const url = emojiImageUrl(code);
  const [shown, setShown] = useState(() => cachedImageUrl(url) ?? url);
  const isKept = shown !== url;
  return (
    <img
      src={shown}
      alt={alt}
      draggable={false}
      loading={isKept ? undefined : "lazy"}
      crossOrigin={isKept ? undefined : "anonymous"}
      onLoad={isKept ? undefined : () => prefetchImage(url)}
      // the copy in memory may have been freed: loads the file
      onError={isKept ? () => setShown(url) : undefined}
      className={className}
    />
  );
}
