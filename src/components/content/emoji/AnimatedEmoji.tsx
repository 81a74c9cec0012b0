import { useEffect, useRef, useState } from "react";
import { classes } from "@/components/kit";
import { after, Cleanup } from "@/platform/cleanup";
import { loadLottiePlayer } from "@/platform/lottie";
import { isMotionReduced } from "@/platform/motion";
import { useCachedImage } from "@/server/cache";
import { emojiImageUrl, loadEmojiAnimation } from "@/server/emoji";
import { emojiAssetCode } from "./matching";

export interface AnimatedEmojiProps {
  emoji: string;
  /** Side of the box in pixels; without it the box goes by the text around it. */
  size?: number;
  /** Stands in a line of text. */
  inline?: boolean;
  /** Each change to another value than the first one plays the animation once. */
  play?: unknown;
  /** Plays once when it has come into view. */
  autoPlay?: boolean;
  /** Ms between coming into view and playing. */
  delay?: number;
  tapToPlay?: boolean;
}

const VISIBLE_SHARE = 0.6;
/** Text stands in only after this: looking for an emoji font holds up a chat that opens. */
const PATIENCE_MS = 100;
/** The text stands in for a picture that fills its box. */
const TEXT_SHARE = 0.82;

/**
 * A standard emoji as the service draws it; the emoji itself where it has no picture. The deletion effects find it by
 * the classes "noto-inline", "noto-emoji" and "noto-text".
 */
export function AnimatedEmoji(props: AnimatedEmojiProps) {
  const { emoji, size, inline = false } = props;
  const code = emojiAssetCode(emoji);
  const [brokenCode, setBrokenCode] = useState<string | null>(null);
  if (code && code !== brokenCode) {
    return <EmojiPicture key={code} {...props} code={code} onBroken={() => setBrokenCode(code)} />;
  }
  if (inline) return emoji;
  const box = size && { width: size, height: size, fontSize: size * TEXT_SHARE };
  return (
    <span
      className="noto-emoji noto-text inline-grid place-items-center leading-none"
      style={box || undefined}
    >
      {emoji}
    </span>
  );
}

interface EmojiPictureProps extends AnimatedEmojiProps {
  code: string;
  onBroken: () => void;
}

function EmojiPicture({
  emoji,
  code,
  size,
  inline,
  play,
  autoPlay = false,
  delay = 0,
  tapToPlay,
  onBroken,
}: EmojiPictureProps) {
  const box = useRef<HTMLSpanElement>(null);
  const picture = useCachedImage(emojiImageUrl(code));
  /** Rises with every play, 0 when none runs. */
  const [run, setRun] = useState(0);
  const [isMoving, setMoving] = useState(false);
  const start = () => {
    setMoving(false);
    setRun((last) => last + 1);
  };
  const stop = () => {
    setMoving(false);
    setRun(0);
  };

  const [firstPlay] = useState(play);
  const [lastPlay, setLastPlay] = useState(play);
  if (lastPlay !== play) {
    setLastPlay(play);
    if (play !== firstPlay) start();
  }

  useEffect(() => {
    if (!autoPlay || !box.current || isMotionReduced()) return;
    const cleanup = new Cleanup();
    const observer = new IntersectionObserver(
      (entries) => {
        if (!entries.some(({ intersectionRatio }) => intersectionRatio >= VISIBLE_SHARE)) return;
        observer.disconnect();
        cleanup.add(after(delay, () => setRun((last) => last + 1)));
      },
      { threshold: VISIBLE_SHARE },
    );
    observer.observe(box.current);
    cleanup.add(() => observer.disconnect());
    return () => cleanup.run();
  }, [autoPlay, delay]);

  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: a tap only plays with the picture
    <span
      ref={box}
      role="img"
      aria-label={emoji}
      className={classes(
        "relative inline-block select-text",
        inline ? "noto-inline size-[1.25em] align-[-0.25em]" : "noto-emoji align-middle",
        !inline && !size && "size-[1em]",
      )}
      style={size ? { width: size, height: size } : undefined}
      onClick={tapToPlay ? start : undefined}
    >
      {picture ? (
        // an image with the emoji as its text: a copied message keeps it
        <img
          src={picture}
          alt={emoji}
          draggable={false}
          onError={onBroken}
          className={classes("block size-full object-contain", isMoving && "opacity-0")}
        />
      ) : (
        <StandIn emoji={emoji} size={size} isHidden={isMoving} />
      )}
      {run > 0 && <Animation key={run} code={code} onMoving={() => setMoving(true)} onEnd={stop} />}
    </span>
  );
}

/** The emoji's letters until its picture is there. */
function StandIn({ emoji, size, isHidden }: { emoji: string; size?: number; isHidden: boolean }) {
  const [isLate, setLate] = useState(false);
  useEffect(() => after(PATIENCE_MS, () => setLate(true)), []);
  return (
    isLate && (
      <span
        className={classes(
          "grid size-full place-items-center leading-none",
          isHidden ? "opacity-0" : "opacity-60",
        )}
        style={size ? { fontSize: size * TEXT_SHARE } : undefined}
      >
        {emoji}
      </span>
    )
  );
}

interface AnimationProps {
  code: string;
  /** The first frame is there. */
  onMoving: () => void;
  onEnd: () => void;
}

/** Plays once from its beginning for as long as it is mounted. */
function Animation({ code, onMoving, onEnd }: AnimationProps) {
  const layer = useRef<HTMLSpanElement>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: one play for each mount
  useEffect(() => {
    const container = layer.current;
    if (!container) return;
    const cleanup = new Cleanup();
    let isWanted = true;
    const begin = async () => {
      const [lottie, animationData] = await Promise.all([loadLottiePlayer("svg"), loadEmojiAnimation(code)]);
      if (!isWanted) return;
      if (!animationData) return onEnd();
      const animation = lottie.loadAnimation({
        container,
        renderer: "svg",
        loop: false,
        autoplay: false,
        animationData,
        rendererSettings: { preserveAspectRatio: "xMidYMid meet", progressiveLoad: false },
      });
      cleanup.add(() => animation.destroy());
      animation.addEventListener("enterFrame", onMoving);
      animation.addEventListener("complete", onEnd);
      animation.play();
    };
    begin().catch(() => isWanted && onEnd());
    return () => {
      isWanted = false;
      cleanup.run();
    };
  }, []);

  return <span ref={layer} aria-hidden className="pointer-events-none absolute inset-0" />;
}
