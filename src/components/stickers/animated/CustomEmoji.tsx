import type { CSSProperties, MouseEvent } from "react";
import { classes, LoopVideo, videoFromPoster } from "@/components/kit";
import { raise } from "@/platform/events";
import { mediaUrl } from "@/server/api";
import { isMp4Url, isTgsUrl, isWebmUrl } from "./kinds";
import { useLottie } from "./useLottie";
import "./repaint.css";

interface CustomEmojiProps {
  url: string;
  /** The emoji that it stands for. */
  alt?: string;
  /** Its pack's id: a click opens the pack. */
  pack?: string | null;
  /** Takes the colour of the text around it. */
  repaint?: boolean;
  loop?: boolean;
  className?: string;
  style?: CSSProperties;
}

/** One custom emoji: in a text, a reaction or a picker. Its size is its caller's. */
export function CustomEmoji({
  url,
  alt = "",
  pack,
  repaint,
  loop = true,
  className,
  style,
}: CustomEmojiProps) {
  const src = mediaUrl(url);
  const openPack = (event: MouseEvent) => {
    event.stopPropagation();
    raise("velk:navigate", `/stp/${pack}`);
  };
  const shared = {
    role: "img",
    title: alt,
    "aria-label": alt,
    onClick: pack ? openPack : undefined,
    className: classes(repaint && "cemoji-repaint", pack && "cursor-pointer", className),
    style,
  };
  if (isTgsUrl(src)) return <AnimatedEmoji src={src} repaint={repaint} loop={loop} shared={shared} />;
  const video = videoFromPoster(src);
  if (video || isMp4Url(src) || isWebmUrl(src)) {
    return (
      <span {...shared}>
        <LoopVideo
          src={video ?? src}
          poster={video ? src : undefined}
          loop={loop}
          fit="contain"
          className="size-full"
        />
      </span>
    );
  }
  if (repaint) {
    const mask = `url(${JSON.stringify(src)}) center / contain no-repeat`;
    return <span {...shared} style={{ ...style, backgroundColor: "currentColor", mask, WebkitMask: mask }} />;
  }
  return <img {...shared} src={src} alt={alt} loading="lazy" draggable={false} />;
}

interface AnimatedEmojiProps extends Pick<CustomEmojiProps, "repaint" | "loop"> {
  src: string;
  shared: { title: string; className?: string; style?: CSSProperties };
}

function AnimatedEmoji({ src, repaint, loop, shared }: AnimatedEmojiProps) {
  // only shapes in the page can take a text's colour
  const [box, hasFailed] = useLottie<HTMLSpanElement>(src, { loop, renderer: repaint ? "svg" : "canvas" });
  if (hasFailed) return <span {...shared}>{shared.title}</span>;
  return <span {...shared} ref={box} />;
}
