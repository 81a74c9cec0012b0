import type { ReactNode, RefCallback } from "react";
import { classes } from "@/components/kit";
import { type MediaDims, messageMediaBoxStyle, postMediaBoxStyle } from "./boxes";

/** In pixels. */
interface MediaRoom {
  maxWidth: number;
  maxHeight: number;
  /** While its size isn't known. */
  unknown: { width: number; height: number };
  unknownInPost: number;
}

interface MediaBoxProps {
  attach: RefCallback<Element>;
  dims?: MediaDims | null;
  room: MediaRoom;
  post: boolean;
  className?: string;
  children: ReactNode;
}

/** The place of a picture or video in a message or post, as large from the first moment as it stays. */
export function MediaBox({ attach, dims, room, post, className, children }: MediaBoxProps) {
  const { maxWidth, maxHeight, unknown, unknownInPost } = room;
  return (
    <div
      ref={attach}
      style={
        post
          ? postMediaBoxStyle(dims, unknownInPost)
          : messageMediaBoxStyle(dims, maxWidth, maxHeight, unknown)
      }
      className={classes(
        "relative max-w-full overflow-hidden",
        post ? "rounded-[10px]" : "rounded-[12px]",
        className,
      )}
    >
      {children}
    </div>
  );
}
