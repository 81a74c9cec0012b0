/*
 * Draws an action's effect over the screen and reports when it is over. The effect's name is
 * normalised first and decides the scene, the movement of the pill and the length of the run.
 * Timers and haptics are started once on mounting and gathered in a `Cleanup`, which runs on
 * unmounting. The scene is worked out once as well, so a new render doesn't move what is already
 * in flight. With reduced motion nothing is drawn and `onDone` is called straight away.
 */
import { type ReactNode, type Ref, useEffect, useEffectEvent, useState } from "react";
import { AnimatedEmoji } from "@/components/content/emoji";
import { classes } from "@/components/kit";
import { EffectLayer, type Move, useMove } from "@/components/stickers/effects";
import { after, Cleanup } from "@/platform/cleanup";
import { haptic, phonePlugin, vibrate } from "@/platform/host";
import { appLog } from "@/platform/log";
import { isMotionReduced } from "@/platform/motion";
import { type ActionFx, emojiOf, normalizeActionFx } from "../fx";
import {
  ACTION_FX_MS,
  ACTION_THROW_MS,
  EYE_MOVE,
  IMPACT_MS,
  layOutCopies,
  PILL_MOVES,
  type PopCopy,
  type Thrown,
  throwAll,
} from "./moves";

/**
 * Added to the length of the movement, so that the effect isn't removed right at its last moment.
 */
const END_MARGIN_MS = 100;
const PILL_EMOJI_PX = 34;
const PILL_EMOJI_PLAYS_AFTER_MS = 150;
const EYE_EMOJI_PLAYS_AFTER_MS = 840;
const WIDEST_EYE_PX = 360;

interface ActionPlay {
  fx?: string | null;
  emoji: string;
  /** The finished sentence, with the names in it. */
  phrase: ReactNode;
}

export interface ActionEffectProps {
  play: ActionPlay;
  onDone: () => void;
}

/** Plays an action over the whole screen, once for each time it is mounted: give each run a key of its own. */
export default function ActionEffect({ play, onDone }: ActionEffectProps) {
  // Read once, so a change of the setting during a run neither cuts it off nor starts it.
  const [isSkipped] = useState(isMotionReduced);
  const fx = normalizeActionFx(play.fx);
  const end = useEffectEvent(onDone);
  // An effect event sees the current props without being a dependency, so a new `onDone` from the
  // parent doesn't restart the run.
  const begin = useEffectEvent((run: Cleanup) => {
    if (isSkipped) {
      appLog.info("action effect: пропущен — анимации выключены"); // not shown
      end();
      return;
    }
    appLog.info(`action effect ${fx} ${play.emoji}`);
    const isThrown = fx === "throw";
    arrivalHaptic(run);
    // Only a throw has an impact; its haptic is timed separately from the one on arrival.
    if (isThrown) run.add(after(IMPACT_MS, impactHaptic));
    run.add(after((isThrown ? ACTION_THROW_MS : ACTION_FX_MS) + END_MARGIN_MS, () => end()));
  });
  useEffect(() => {
    // Each run has its own `Cleanup`, so unmounting early undoes just the timers that this run
    // added.
    const run = new Cleanup();
    begin(run);
    return () => run.run();
  }, []);
  return isSkipped ? null : <Stage {...play} fx={fx} />;
}

/**
 * Without the plugin one pattern does it all: 20 ms on, 120 ms off, 30 ms on. With it the second
 * beat needs a timer, which goes into `run` so that it ends with the effect.
 */
function arrivalHaptic(run: Cleanup): void {
  if (!phonePlugin("Haptics")) {
    vibrate([20, 120, 30]);
    return;
  }
  haptic("light");
  run.add(after(160, () => haptic("medium")));
}

const impactHaptic = (): void => haptic("heavy", 40);

function Stage({ fx, emoji, phrase }: Omit<ActionPlay, "fx"> & { fx: ActionFx }) {
  // Measured on the first render only: resizing the window or changing `play` later doesn't lay
  // the scene out again. On a 390 px wide screen the eye gets round(0.72 × 390) = 281 px; from 500
  // px on it stays at 360.
  const [scene] = useState(() => {
    const all = emojiOf(emoji);
    const { innerWidth: width, innerHeight: height } = window;
    return {
      all,
      copies: fx === "pop" ? layOutCopies(width, height) : [],
      thrown: fx === "throw" ? throwAll(all.length, width, height) : [],
      eyePx: fx === "wink" ? Math.round(Math.min(0.72 * width, WIDEST_EYE_PX)) : 0,
    };
  });
  // There must be at least one emoji, since the pill shows the first. Copies go round the list:
  // with three emoji the fourth copy shows the first again. A thrown one takes the emoji at its
  // own position, so `thrown` must not be longer than `all`.
  const { all, copies, thrown, eyePx } = scene;
  return (
    <EffectLayer>
      {copies.map((copy, at) => (
        <Copy key={at} {...copy} emoji={all[at % all.length]!} />
      ))}
      {eyePx > 0 && <Eye px={eyePx} emoji={all[0]!} />}
      <Pill ref={useMove(PILL_MOVES[fx])} fx={fx} emoji={all[0]!}>
        {phrase}
      </Pill>
      {thrown.map((one, at) => (
        <ThrownEmoji key={at} {...one} emoji={all[at]!} />
      ))}
    </EffectLayer>
  );
}

interface PillProps {
  ref: Ref<HTMLDivElement>;
  fx: ActionFx;
  emoji: string;
  children: ReactNode;
}

/** Who did what to whom. */
const Pill = ({ ref, fx, emoji, children }: PillProps) => (
  <div
    ref={ref}
    className={classes(
      "absolute left-1/2 flex w-max max-w-[86vw] items-center gap-2.5 bg-surface-3 px-5 py-3 text-center text-balance text-foreground shadow-[0_4px_12px_rgb(0_0_0/0.16),0_18px_56px_rgb(0_0_0/0.34)] will-change-transform",
      fx === "throw"
        ? "top-[max(16px,var(--sat))] rounded-[22px] text-body"
        : "top-1/2 rounded-[28px] leading-[1.3]",
      fx === "wink" ? "text-[18px]" : fx !== "throw" && "text-[20px]",
    )}
  >
    <span className="shrink-0 leading-none">
      <AnimatedEmoji emoji={emoji} size={PILL_EMOJI_PX} autoPlay delay={PILL_EMOJI_PLAYS_AFTER_MS} />
    </span>
    <span className="min-w-0">{children}</span>
  </div>
);

/**
 * The emoji's own animation waits as long as the movement does, so both begin together.
 */
const Copy = ({ left, top, size, move, emoji }: PopCopy & { emoji: string }) => (
  <div ref={useMove(move as Move)} className="absolute will-change-transform" style={{ left, top }}>
    <AnimatedEmoji emoji={emoji} size={size} autoPlay delay={move.delayMs} />
  </div>
);

/**
 * Height and emoji follow from the width: 281 px gives an oval 157 px high with an emoji of 101
 * px.
 */
const Eye = ({ px, emoji }: { px: number; emoji: string }) => (
  <div
    ref={useMove(EYE_MOVE)}
    className="absolute top-1/2 left-1/2 grid place-items-center rounded-[50%] border-6 border-[#1f1f1f] bg-white shadow-[0_24px_70px_rgb(0_0_0/0.4)] will-change-transform"
    style={{ width: px, height: Math.round(0.56 * px) }}
  >
    <AnimatedEmoji emoji={emoji} size={Math.round(0.36 * px)} autoPlay delay={EYE_EMOJI_PLAYS_AFTER_MS} />
  </div>
);

/**
 * All start from the same point; `move` alone sets them apart.
 */
const ThrownEmoji = ({ size, playsAfterMs, move, emoji }: Thrown & { emoji: string }) => (
  <div ref={useMove(move)} className="absolute top-[42%] left-1/2 will-change-transform">
    <AnimatedEmoji emoji={emoji} size={size} autoPlay delay={playsAfterMs} />
  </div>
);
