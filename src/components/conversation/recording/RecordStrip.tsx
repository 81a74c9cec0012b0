/*
 * Shows the state of a recording over the composer and ties the window's `RecordPress` to its
 * chat. While the strip is active, an effect attends the press with callbacks for sending and
 * shaking; undoing that effect ends the recording. Rendering is separate: it follows the press
 * store and the recorder's store, and draws nothing when both are at rest, though the effects stay
 * in force.
 */
import { Lock, Trash2 } from "lucide-react";
import { use, useEffect, useEffectEvent } from "react";
import { formatNoteTime } from "@/components/content/video-notes";
import type { WindowState } from "@/components/conversation/state";
import { classes, IconButton, MaskIcon, Spinner } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { Recording } from "@/stores/conversation";
import { MAX_VOICE_SECONDS } from "@/stores/recorder";
import { pressOf, RovContext } from "./press-of";
import type { RecordingState } from "./RecordPress";
import { type SendContent, sendRecording } from "./sending";
import { takeUnfinished } from "./unfinished";

const WARNED_SECONDS = 10;

/** What can be done now, in words. */
function hintFor({ recordMode, recordState, locked, cancelArmed }: RecordingState): string {
  // The order of the checks matters: a recording can be locked while it is still starting, so
  // `recordState` is asked before `locked`.
  const isVideo = recordMode === "video";
  if (recordState === "starting") {
    return isVideo ? "Включаю камеру… держите кнопку" : "Включаю микрофон… держите кнопку";
  }
  // A press that ends before the recorder runs carries its choice here in `cancelArmed`. When a
  // running recording is sent, `#finish` clears that flag first, which gives the second text.
  if (recordState === "finishing") return cancelArmed ? "Отменяю…" : "Готовлю к отправке…";
  if (locked) {
    return isVideo
      ? "Запись закреплена · до минуты · кнопка — отправить"
      : "Запись закреплена · до 1,5 минуты · кнопка — отправить";
  }
  // Can still be undone: the flag follows the finger. Coming down at x = 100, it is set at 29 (71
  // px to the left) and cleared again at 30.
  if (cancelArmed) return "Отпустите — запись отменится";
  return isVideo ? "Треугольник · влево — отмена, вверх — закрепить" : "Влево — отмена, вверх — закрепить";
}

/** Tells the lock above the buttons how high the strip between them is. */
function publishHeight(strip: HTMLElement | null): (() => void) | undefined {
  const composer = strip?.parentElement;
  if (!composer) return;
  // `offsetHeight` counts padding and border too. The observer also reports once right after
  // `observe`, so the first height needs no separate call.
  const observer = new ResizeObserver(() =>
    composer.style.setProperty("--record-strip", `${strip.offsetHeight}px`),
  );
  observer.observe(strip);
  // React runs this when the strip's element goes away. As the function lives outside the
  // component, its identity is stable and a mere render doesn't rebuild the observer.
  return () => {
    observer.disconnect();
    composer.style.removeProperty("--record-strip");
  };
}

/**
 * Over the composer's row while something is recorded or the other phone shakes. Always mounted there: a recording lives
 * as long as its chat is open, whatever is typed meanwhile.
 */
export function RecordStrip({
  state,
  isActive,
  send,
}: {
  state: WindowState;
  isActive: boolean;
  /** Sends a recording without touching the text in the composer. */
  send: SendContent;
}) {
  const t = useT();
  const press = pressOf(state);
  const rov = use(RovContext);
  // An effect event sees the latest `rov` without being a dependency. Were it one, a new callback
  // from the window would rerun the effect below, and its cleanup would break off a running
  // recording.
  const onRov = useEffectEvent((on: boolean) => rov?.(on));
  const onRecorded = useEffectEvent((recording: Recording, isHeld: boolean) =>
    sendRecording(state, recording, send, isHeld),
  );
  // The returned undo runs when `isActive` turns false, the window changes or the strip unmounts.
  // A running recording is then handed over as held.
  useEffect(() => {
    if (!isActive) return;
    return press.attend({
      chatId: state.chatId,
      send: (recording, isHeld) => onRecorded(recording, isHeld),
      onRov: (on) => onRov(on),
    });
  }, [state, press, isActive]);
  // nothing is sent into a chat that may be secret
  const isKnown = useStore(state.conversation.kind, (kind) => kind !== null);
  useEffect(() => (isKnown ? takeUnfinished(state) : undefined), [state, isKnown]);

  const held = useStore(press.state);
  const { recordMode, recordState, locked, cancelArmed, buzzing } = held;
  const { recording, seconds } = useStore(press.recorder.state);
  // Has to come before the check for rest: while the other phone shakes, the recorder is off and
  // `recordState` is "idle", so that check would hide the strip.
  if (buzzing) {
    return (
      <p role="status" className="flex items-center gap-2 px-3 py-2 text-small">
        <MaskIcon name="rev" size={18} className="animate-pulse text-primary" />
        {t("Р.Ё.В — держите, у собеседника вибрирует")}
      </p>
    );
  }
  if (!recording && recordState === "idle") return null;
  // Only voice gets the warning. With a limit of 90 seconds the timer would turn red at 80.
  const isEnding = recordMode === "audio" && seconds >= MAX_VOICE_SECONDS - WARNED_SECONDS;
  const sign = () => {
    // Asked before `locked`, so a locked recording that is still starting or finishing shows the
    // spinner, not the lock.
    if (recordState !== "idle") return <Spinner />;
    if (locked) return <Lock size={16} className="text-primary" />;
    return <span className="size-2.5 animate-pulse rounded-pill bg-destructive" />;
  };
  return (
    <div
      ref={publishHeight}
      className={classes(
        "m-1 flex min-h-11 flex-wrap items-center gap-x-2.5 rounded-[22px] border px-3 py-0.5 text-small",
        cancelArmed ? "border-destructive" : "border-transparent bg-surface-3",
      )}
    >
      <span className="grid w-5 shrink-0 place-items-center">{sign()}</span>
      {recording && (
        <span role="timer" className={classes("figures font-semibold", isEnding && "text-destructive")}>
          {formatNoteTime(seconds)}
        </span>
      )}
      <span role="status" className="min-w-[min(100%,7.5rem)] flex-1 text-muted-foreground">
        {t(hintFor(held))}
      </span>
      {cancelArmed && <Trash2 size={18} className="text-destructive" />}
      {locked && recordState === "idle" && (
        <IconButton
          label={t("Отменить запись")}
          onClick={() => press.finishLockedRecording(true)}
          className="ml-auto"
        >
          <Trash2 size={18} />
        </IconButton>
      )}
    </div>
  );
}
