/*
 * Draws one piece of a playing effect: a text bubble, an emoji or a sticker, depending on the
 * payload. The outer element has the piece's size and carries its flight, while scaling and
 * reddening sit on elements inside, so that the transforms don't overwrite each other. Pictures
 * appear once they have an address, and moving stickers are drawn from outside onto a canvas
 * registered with the shared frames.
 */
import { memo, useEffect, useRef, useState } from "react";
import { emojiAssetCode, emojiImageUrl } from "@/components/content/emoji";
import { mediaUrl } from "@/server/api";
import { useCachedImage } from "@/server/cache";
import type { EffectPayload } from "../payload";
import { useMove } from "../useMove";
import { EffectTextBubble } from "./EffectTextBubble";
import { moveOf, poseOf, STICKER_REDDENS } from "./moves";
import type { EffectPiece } from "./plans";
import type { StickerFrames } from "./usePreloadEffectMedia";

/**
 * Limits the canvas on dense screens: at a pixel ratio of 3, a piece 100 px wide gets 200 pixels
 * and not 300.
 */
const MOST_PIXELS_PER_PX = 2;
/** Size of an emoji's character within its box, which a picture would fill. */
const LETTER_SHARE = 0.8;

interface CopyProps {
  play: EffectPayload;
  piece: EffectPiece;
  frames: StickerFrames;
}

/** One flying copy. A memo, so that a new copy doesn't redraw all others. */
export const Copy = memo(function Copy({ play, piece, frames }: CopyProps) {
  // Worked out once and kept, so that drawing again, as when the frames arrive, doesn't change a
  // flight under way.
  const [move] = useState(() => moveOf(play.kind, piece));
  const { w, h, k = 1, rot } = piece;
  // Emoji are dealt out by piece number: with three of them, piece 4 takes 4 % 3 = 1, the second.
  // The list must not be empty, and buildEffect makes no such payload.
  return (
    <div
      ref={useMove(move)}
      data-copy
      className="absolute top-0 left-0 will-change-transform"
      style={{ width: w, height: h, transform: poseOf(piece, { rot }) }}
    >
      {"text" in play && (
        <div className="w-max origin-top-left" style={{ transform: `scale(${k})` }}>
          <EffectTextBubble text={play.text} entities={play.entities} isRaging={play.kind === "rage"} />
        </div>
      )}
      {"emoji" in play && <FlyingEmoji emoji={play.emoji[piece.id % play.emoji.length]!} height={h} />}
      {"sticker" in play && (
        <Sticker url={play.sticker} piece={piece} frames={frames} isRaging={play.kind === "rage"} />
      )}
    </div>
  );
});

function FlyingEmoji({ emoji, height }: { emoji: string; height: number }) {
  const code = emojiAssetCode(emoji);
  const address = useCachedImage(code && emojiImageUrl(code));
  const [isBroken, setBroken] = useState(false);
  // While the picture has no address yet, nothing is shown. The plain character is only for an
  // emoji without a code or a picture that failed to load.
  if (code && !isBroken) {
    return (
      address && (
        <img src={address} alt="" onError={() => setBroken(true)} className="size-full object-contain" />
      )
    );
  }
  return (
    <span
      className="grid size-full place-items-center leading-none"
      style={{ fontSize: height * LETTER_SHARE }}
    >
      {emoji}
    </span>
  );
}

interface StickerProps {
  url: string;
  piece: EffectPiece;
  frames: StickerFrames;
  isRaging: boolean;
}

function Sticker({ url, piece, frames, isRaging }: StickerProps) {
  return (
    <div ref={useMove(isRaging ? STICKER_REDDENS : undefined)} className="size-full">
      {frames === "still" ? <StillSticker url={url} /> : <MovingSticker piece={piece} frames={frames} />}
    </div>
  );
}

const StillSticker = ({ url }: { url: string }) => {
  const address = useCachedImage(mediaUrl(url));
  return (
    address && (
      <img
        src={address}
        alt=""
        className="size-full object-contain drop-shadow-[0_6px_14px_rgb(0_0_0/0.28)]"
      />
    )
  );
};

function MovingSticker({ piece, frames }: { piece: EffectPiece; frames: Exclude<StickerFrames, "still"> }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  // Runs again once the frames are no longer "coming". What register returns becomes the effect's
  // cleanup, so it is called when the canvas goes or the frames change.
  useEffect(() => (frames === "coming" ? undefined : frames.register(canvas.current!)), [frames]);
  const scale = Math.min(MOST_PIXELS_PER_PX, devicePixelRatio);
  return (
    <canvas
      ref={canvas}
      width={Math.round(piece.w * scale)}
      height={Math.round(piece.h * scale)}
      className="size-full"
    />
  );
}
