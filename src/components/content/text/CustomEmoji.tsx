/*
 * Draws the image at a given address as an emoji within a line, sized by the surrounding font.
 */
import { classes } from "@/components/kit";
import { mediaUrl } from "@/server/api";

export function CustomEmoji({
  url,
  alt,
  repaint,
}: {
  url: string;
  alt: string;
  pack?: string;
  repaint?: boolean;
}) {
  return (
    <img
      src={mediaUrl(url)}
      alt={alt}
      className={classes("inline-block size-[1.25em] align-[-0.25em]", repaint && "opacity-90")}
    />
  );
}
