import { classes } from "@/components/kit";
import { mediaUrl } from "@/server/api";

export interface CustomEmojiProps {
  url: string;
  /** The emoji that it stands for. */
  alt: string;
  /** Takes the colour of the text around it. */
  repaint?: boolean;
  className?: string;
}

/** One custom emoji in a line of text. Vector animations need the stickers' player: here their emoji stands in. */
export function CustomEmoji({ url, alt, repaint = false, className }: CustomEmojiProps) {
  const src = mediaUrl(url);
  const [, extension] = /\.(\w+)(?:$|[?#])/.exec(url) ?? [];
  if (extension === "tgs") return alt;
  if (extension === "webm" || extension === "mp4") {
    return <video src={src} aria-label={alt} title={alt} autoPlay muted playsInline className={className} />;
  }
  if (repaint) {
    const mask = `url(${JSON.stringify(src)}) center / contain no-repeat`;
    return (
      <span
        role="img"
        aria-label={alt}
        title={alt}
        className={classes("bg-current", className)}
        style={{ mask, WebkitMask: mask }}
      />
    );
  }
  return <img src={src} alt={alt} title={alt} loading="lazy" draggable={false} className={className} />;
}
