/*
 * Wraps the effect menu around a large preview of the sticker about to be sent. While it is
 * mounted, the shared animated stickers are held, so a TGS sticker gets a separate Lottie player
 * here, and other formats go through the usual view. Picking an effect is logged and passed on;
 * closing is up to the parent.
 */
import { useEffect, useRef } from "react";
import {
  holdAnimatedStickers,
  isTgsUrl,
  renderLottieOffscreen,
  StickerView,
} from "@/components/stickers/animated";
import { EffectMenu } from "@/components/stickers/effects";
import { appLog } from "@/platform/log";
import { mediaUrl } from "@/server/api";
import type { EffectKind, Sticker } from "@/server/api/records";

/**
 * The same size as the size-42 boxes below (42 × 4 px), so the rendered animation fills its box.
 */
const PREVIEW_PX = 168;

interface StickerEffectOverlayProps {
  sticker: Sticker;
  onPick: (effect: EffectKind) => void;
  onClose: () => void;
}

/** Offers to send a sticker with an effect; every other animation stands still meanwhile. */
export function StickerEffectOverlay({ sticker, onPick, onClose }: StickerEffectOverlayProps) {
  useEffect(() => {
    holdAnimatedStickers(true);
    // Has to run on unmount, or the stickers elsewhere would stay held after the menu is gone.
    return () => holdAnimatedStickers(false);
  }, []);
  const pick = (effect: EffectKind) => {
    appLog.info(`sticker effect выбран: ${effect}`);
    onPick(effect);
  };
  return (
    <EffectMenu onPick={pick} onClose={onClose}>
      <StickerEffectPreview sticker={sticker} />
    </EffectMenu>
  );
}

function StickerEffectPreview({ sticker: { file_url, emoji } }: { sticker: Sticker }) {
  if (isTgsUrl(mediaUrl(file_url))) return <MovingPreview url={mediaUrl(file_url)} />;
  return <StickerView url={file_url} alt={emoji ?? ""} className="size-42" />;
}

/** Has a player of its own: all the others are held. */
function MovingPreview({ url }: { url: string }) {
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // Rendering is asynchronous, so the preview may be gone or show another url before the player
    // arrives.
    let isWanted = true;
    let end = () => {};
    renderLottieOffscreen(url, PREVIEW_PX).then(
      ({ el, destroy }) => {
        // A player that arrives too late is destroyed at once, since the cleanup has already run
        // and would not catch it.
        if (!isWanted) return destroy();
        end = destroy;
        el.style.position = "static";
        box.current?.append(el);
      },
      () => {}, // the effects can be chosen without it
    );
    // Covers both orders: before the player arrives, the flag makes it destroy itself; afterwards,
    // end does.
    return () => {
      isWanted = false;
      end();
    };
  }, [url]);
  return <div ref={box} className="size-42" />;
}
