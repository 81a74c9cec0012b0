import { useEffect, useState } from "react";
import { emojiAssetCode, emojiImageUrl } from "@/components/content/emoji";
import { mediaUrl } from "@/server/api";
import { useCachedImage } from "@/server/cache";
import type { EffectPayload } from "../payload";
import { FrameMirror, mediaKindOf } from "./frames";

/** What the copies of a sticker show: its moving frames, once they are there, or its picture. */
export type StickerFrames = FrameMirror | "coming" | "still";

/** The picture that must be there before anything flies; none when it moves or is a text. */
function firstPicture(play: EffectPayload, frames: StickerFrames): string | null {
  if ("sticker" in play) return frames === "still" ? mediaUrl(play.sticker) : null;
  const code = "emoji" in play && emojiAssetCode(play.emoji[0]!);
  return code ? emojiImageUrl(code) : null;
}

/** Gets an effect's content ready, so that it comes at one blow. */
export function usePreloadEffectMedia(play: EffectPayload): { frames: StickerFrames; isReady: boolean } {
  const sticker = "sticker" in play && mediaKindOf(play.sticker) !== "img" ? mediaUrl(play.sticker) : null;
  const [frames, setFrames] = useState<StickerFrames>(sticker ? "coming" : "still");
  useEffect(() => {
    if (!sticker) return;
    const mirror = new FrameMirror(sticker, {
      onReady: () => setFrames(mirror),
      onFailed: () => setFrames("still"),
    });
    return () => mirror.stop();
  }, [sticker]);

  const awaited = firstPicture(play, frames);
  const address = useCachedImage(awaited);
  const [settled, setSettled] = useState("");
  useEffect(() => {
    if (!address) return;
    let isWanted = true;
    const image = new Image();
    image.src = address;
    const settle = () => isWanted && setSettled(address);
    image.decode().then(settle, settle);
    return () => {
      isWanted = false;
    };
  }, [address]);
  const isReady = awaited ? address !== "" && settled === address : frames !== "coming";
  return { frames, isReady };
}
