/*
 * Takes an effect from waiting for its media to its end. With reduced motion it reports the end at
 * once and draws nothing. Otherwise a plan is made when the media is ready or the wait is over,
 * and timers from that plan reveal the copies, start the fade and report the end. All of them hang
 * on one Cleanup, so unmounting stops everything without calling onDone.
 */
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { classes } from "@/components/kit";
import { after, Cleanup } from "@/platform/cleanup";
import { appLog } from "@/platform/log";
import { isMotionReduced } from "@/platform/motion";
import { EffectLayer } from "../EffectLayer";
import type { EffectPayload } from "../payload";
import { type Move, useMove } from "../useMove";
import { Copy } from "./Copy";
import { EffectTextBubble } from "./EffectTextBubble";
import { feelEffect } from "./feeling";
import { mediaKindOf } from "./frames";
import { DARKNESS, RED_GLOW } from "./moves";
import { EFFECT_CONSTANTS, type EffectPlan, EffectPlanner, FADE_MS, type Size } from "./plans";
import { usePreloadEffectMedia } from "./usePreloadEffectMedia";

/**
 * Stands in when the bubble is absent or has no width.
 */
const UNMEASURED: Size = { width: 160, height: 40 };

export interface MessageEffectOverlayProps {
  play: EffectPayload;
  onDone: () => void;
}

/** Plays one effect over the whole screen, once for each time it is mounted. */
export default function MessageEffectOverlay({ play, onDone }: MessageEffectOverlayProps) {
  // Read once at mounting: switching the setting later neither stops nor starts this play.
  const [isSkipped] = useState(isMotionReduced);
  const skip = useEffectEvent(() => {
    if (!isSkipped) return;
    // not shown
    const reason = "анимации выключены (настройки или «Уменьшить движение»)";
    appLog.info(`effect ${play.kind}: пропущен — ${reason}`);
    onDone();
  });
  useEffect(() => skip(), []);
  return isSkipped ? null : <PlayedEffect play={play} onDone={onDone} />;
}

function PlayedEffect({ play, onDone }: MessageEffectOverlayProps) {
  const [openedAt] = useState(() => performance.now());
  const [plan, setPlan] = useState<EffectPlan | null>(null);
  const [shown, setShown] = useState(0);
  const [isFading, setFading] = useState(false);
  const bubble = useRef<HTMLDivElement>(null);
  const { frames, isReady } = usePreloadEffectMedia(play);
  const { kind } = play;

  const start = useEffectEvent((isLate: boolean) => {
    // The first caller wins. Media that arrives after the wait has run out must not make a second
    // plan, which would start the timers anew.
    if (plan) return;
    const media = "sticker" in play ? mediaKindOf(play.sticker) : "none";
    const waitedMs = Math.round(performance.now() - openedAt);
    appLog.info(`effect ${kind} (${media}${isLate ? ", не дождались картинки" : ""}) через ${waitedMs} мс`);
    const room = { width: window.innerWidth, height: window.innerHeight };
    // The hidden bubble is measured here because it is rendered only as long as there is no plan.
    setPlan(new EffectPlanner(room, "text" in play ? sizeOf(bubble.current) : null).plan(kind));
  });
  useEffect(() => {
    // The returned cleanup drops the timeout as soon as the media is ready.
    if (!isReady) return after(EFFECT_CONSTANTS.mediaWaitMs, () => start(true));
    start(false);
  }, [isReady]);

  // Keeps a new onDone from the parent out of the dependencies below, where it would restart the
  // play.
  const end = useEffectEvent(onDone);
  useEffect(() => {
    if (!plan) return;
    const run = new Cleanup();
    const at = (ms: number, act: () => void) => run.add(after(ms, act));
    // Counts on ids that run from 0 in the order of the pieces and of their starts: piece 3 sets
    // the count to 4, and the slice below shows pieces 0 to 3. An earlier id coming later would
    // take copies away again.
    for (const { id, startMs } of plan.pieces) at(startMs, () => setShown(id + 1));
    if (plan.fadeAtMs !== undefined) at(plan.fadeAtMs, () => setFading(true));
    at(plan.endAtMs, () => end());
    // Gets the same Cleanup, so that what the hand feels can stop together with the timers.
    feelEffect(kind, plan, run);
    return () => run.run();
  }, [plan, kind]);

  // The order of the children is the order of painting: the darkness lies under the copies, the
  // red glow over them.
  return (
    <EffectLayer style={{ opacity: isFading ? 0 : 1, transition: `opacity ${FADE_MS}ms ease-in` }}>
      {!plan && "text" in play && (
        <EffectTextBubble
          ref={bubble}
          text={play.text}
          entities={play.entities}
          className="invisible absolute"
        />
      )}
      {shown > 0 && kind === "scream" && <ScreenLight move={DARKNESS} className="bg-black" />}
      {plan?.pieces.slice(0, shown).map((piece) => (
        <Copy key={piece.id} play={play} piece={piece} frames={frames} />
      ))}
      {shown > 0 && kind === "rage" && (
        <ScreenLight move={RED_GLOW} className="shadow-[inset_0_0_140px_30px_rgb(255_0_0/0.75)]" />
      )}
    </EffectLayer>
  );
}

/**
 * A width of 0 counts as unmeasured too.
 */
const sizeOf = (bubble: HTMLElement | null): Size =>
  bubble?.offsetWidth ? { width: bubble.offsetWidth, height: bubble.offsetHeight } : UNMEASURED;

function ScreenLight({ move, className }: { move: Move; className: string }) {
  return <div ref={useMove(move)} className={classes("absolute inset-0", className)} />;
}
