/*
 * Draws a lock sign above a record button, which rises and tilts with the finger and closes once
 * the recording is locked. It is decoration only: it is hidden from screen readers and lets
 * pointer events through.
 */
import { ChevronUp, Lock, LockOpen } from "lucide-react";
import { classes } from "@/components/kit";
import { useStore } from "@/platform/store";
import type { RecordPress } from "./RecordPress";

/**
 * In pixels: 14 at rest, 14 + 28 × 0.5 = 28 halfway and 42 at a progress of 1. Once locked, the
 * sign settles at 28 and stands straight.
 */
const LIFT = { start: 14, more: 28 };
const TURN_DEGREES = -12;

/** Shows that the finger can go up, and how far it has come. */
export function LockHint({ press }: { press: RecordPress }) {
  const { recordMode, recordState, locked, lockProgress } = useStore(press.state);
  const isRecording = useStore(press.recorder.state, ({ recording }) => recording);
  // A locked recording shows the sign in any case; before that it takes a running recording in a
  // mode other than `rov`.
  const isShown = locked || (isRecording && recordMode !== "rov" && recordState === "idle");
  if (!isShown) return null;
  const progress = locked ? 1 : lockProgress;
  const Sign = locked ? Lock : LockOpen;
  // The transitions are on only at rest and when locked; during the slide they would make the sign
  // lag behind the finger.
  return (
    <span
      aria-hidden
      className={classes(
        // above the strip that tells of the recording, however many lines it has
        "pointer-events-none absolute bottom-[calc(100%+var(--record-strip,2.75rem)+0.5rem)] left-1/2 z-10 flex flex-col items-center gap-0.5",
        (locked || lockProgress === 0) && "transition-transform duration-[180ms]",
      )}
      style={{
        transform: `translate(-50%, ${-(locked ? LIFT.more : LIFT.start + LIFT.more * progress)}px)`,
      }}
    >
      {!locked && <ChevronUp size={18} className="text-muted-foreground" style={{ opacity: 1 - progress }} />}
      <span
        className={classes(
          "lift-1 grid size-9 place-items-center rounded-pill bg-card",
          locked && "text-primary",
          (locked || lockProgress === 0) && "transition-transform duration-[180ms]",
        )}
        style={{ transform: `rotate(${locked ? 0 : TURN_DEGREES * progress}deg)` }}
      >
        <Sign size={16} />
      </span>
    </span>
  );
}
