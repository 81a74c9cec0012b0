/*
 * Shows shuffled words until a tap, Enter or space, then lets the letters settle until the text
 * can be read. The state goes from mixed through running to done, and animation frames drive the
 * middle part. Randomness comes from the seed.
 */
import { type KeyboardEvent, type MouseEvent, useEffect, useRef, useState } from "react";
import { useT } from "@/platform/i18n";
import { SCRAMBLE_ALPHABET, scrambleWords, seededRandom } from "@/platform/markup";
import { isMotionReduced } from "@/platform/motion";

interface ScrambleTextProps {
  text: string;
  seed: number;
}

const LONGEST_MS = 1600;
const isLetter = (character: string): boolean => /[\p{L}\p{N}]/u.test(character);

/** What stands there at each frame while the letters fall into place, from left to right: the same on every device. */
function revealOf(text: string, seed: number) {
  // Spreading splits by code point, so a surrogate pair stays whole.
  const letters = [...text];
  // 10 letters take 850 ms; from 32 letters on the limit of 1600 applies.
  const durationMs = Math.min(LONGEST_MS, 500 + 35 * letters.length);
  const draw = seededRandom((seed ^ 2654435769) >>> 0);
  // A letter's place gives up to three quarters of its time and chance the rest. Of 11 letters
  // over 885 ms, the sixth settles between about 332 and 553 ms. Math.max keeps a single letter
  // from dividing 0 by 0.
  const places = letters.map(
    (_, place) => (place / Math.max(1, letters.length - 1)) * durationMs * 0.75 + draw() * durationMs * 0.25,
  );
  const frameAt = (elapsedMs: number, frame: number): string => {
    const flicker = seededRandom((seed + frame * 7919) >>> 0);
    return letters
      .map((letter, place) =>
        elapsedMs >= places[place]! || !isLetter(letter)
          ? letter
          : SCRAMBLE_ALPHABET[Math.floor(flicker() * SCRAMBLE_ALPHABET.length)],
      )
      .join("");
  };
  return { durationMs, frameAt };
}

/** Shuffled words that a tap puts in order. */
export function ScrambleText(props: ScrambleTextProps) {
  // The key remounts the component when text or seed changes, so new words start out mixed again.
  return <Scrambled key={`${props.seed} ${props.text}`} {...props} />;
}

function Scrambled({ text, seed }: ScrambleTextProps) {
  const t = useT();
  const [state, setState] = useState<"mixed" | "running" | "done">("mixed");
  const [shown, setShown] = useState(() => scrambleWords(text, seed));
  const request = useRef(0);
  // Each frame requests the next, so the pending one is cancelled on unmounting.
  useEffect(() => () => cancelAnimationFrame(request.current), []);

  const finish = () => {
    setShown(text);
    setState("done");
  };
  const reveal = (event: MouseEvent | KeyboardEvent) => {
    event.preventDefault();
    event.stopPropagation();
    if (isMotionReduced()) return finish();
    setState("running");
    const { durationMs, frameAt } = revealOf(text, seed);
    const startedAt = performance.now();
    let frame = 0;
    const next = () => {
      const elapsedMs = performance.now() - startedAt;
      // The clock decides the end, not the number of frames, so a slow display takes no longer.
      if (elapsedMs >= durationMs) return finish();
      frame++;
      setShown(frameAt(elapsedMs, frame));
      request.current = requestAnimationFrame(next);
    };
    request.current = requestAnimationFrame(next);
  };

  if (state === "done") return text;
  // No handlers here: a second tap can't start a second run.
  if (state === "running") return <span className="opacity-80">{shown}</span>;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a button can't run over several lines of text
    <span
      role="button"
      tabIndex={0}
      title={t("Нажмите, чтобы собрать")}
      className="underline decoration-dotted decoration-1 underline-offset-4 opacity-80"
      onClick={reveal}
      onKeyDown={(event) => (event.key === "Enter" || event.key === " ") && reveal(event)}
    >
      {shown}
    </span>
  );
}
