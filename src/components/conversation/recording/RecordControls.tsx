/*
 * Draws the recording buttons of the composer: a single audio button or, once a tap has opened it,
 * a row that fans out to the left with close, rov, video and audio. The components hold no state
 * of their own. They read the `RecordPress` that `pressOf` keeps for the window and hand clicks
 * back to it as method calls. Its store then decides what shows: `panelOpen` picks row or single
 * button, `panelClosing` plays the exit, and a recording under way disables the close button and
 * removes the small extras.
 */
import { Lock, SwitchCamera, Triangle, X } from "lucide-react";
import { type CSSProperties, type ReactNode, use } from "react";
import type { WindowState } from "@/components/conversation/state";
import { classes, IconButton } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { useBackAction } from "@/platform/viewport";
import { pressOf, RovContext } from "./press-of";
import { RecordButton } from "./RecordButton";
import type { RecordPress } from "./RecordPress";
import { useRecordingUpload } from "./sending";
import "./recording.css";

const STEP_PX = 64;
/**
 * Milliseconds between neighbours. `RecordPress` drops the panel 250 ms after closing begins, so
 * the longest `out` delay plus the leaving animation has to fit into that time or it is cut off.
 */
const DELAY_MS = { in: 35, out: 20 };

/** Stands in the composer while nothing is typed: one button to hold, and behind its tap the others. */
export function RecordControls({ state }: { state: WindowState }) {
  const press = pressOf(state);
  // `panelOpen` stays true while the panel is closing and turns false only when the exit time is
  // over, which keeps the row mounted for its animation.
  const { panelOpen, locked } = useStore(press.state);
  const recordingUpload = useRecordingUpload(state);
  // the back action would close the chat, and break off a recording that goes on without a finger
  useBackAction(panelOpen || locked, press.leaveRecordPanel);
  if (panelOpen) return <RecordPanel state={state} press={press} recordingUpload={recordingUpload} />;
  return <RecordButton press={press} mode="audio" main recordingUpload={recordingUpload} />;
}

function RecordPanel({
  state,
  press,
  recordingUpload,
}: {
  state: WindowState;
  press: RecordPress;
  recordingUpload: boolean;
}) {
  const t = useT();
  const { panelClosing, recordState, locked, buzzing } = useStore(press.state);
  const isRecording = useStore(press.recorder.state, ({ recording }) => recording);
  const isSaved = useStore(state.conversation.kind, (kind) => kind === "saved");
  const hasRov = use(RovContext) !== undefined && !isSaved;
  // No single flag covers this: `recordState` is "starting" before the recorder runs but "idle"
  // again while it records, a lock may outlast the finger, and shaking the other phone doesn't
  // involve the recorder.
  const isBusy = isRecording || locked || recordState !== "idle" || buzzing;
  const button = { press, recordingUpload };
  // the nearest first
  const items: ReactNode[] = [
    <IconButton key="close" label={t("Свернуть")} disabled={isBusy} onClick={press.leaveRecordPanel}>
      <X size={22} />
    </IconButton>,
    hasRov && <RecordButton key="rov" {...button} mode="rov" />,
    <Above key="video" isShown={!isBusy} extras={<CameraSwitches press={press} />}>
      <RecordButton {...button} mode="video" />
    </Above>,
    <Above
      key="audio"
      isShown={!isBusy}
      extras={
        <IconButton
          label={t("Записать без рук")}
          variant="pill"
          disabled={recordingUpload}
          onClick={() => press.lockRecording()}
        >
          <Lock size={18} />
        </IconButton>
      }
    >
      <RecordButton {...button} mode="audio" />
    </Above>,
  ].filter(Boolean);
  return (
    <div role="toolbar" aria-label={t("Запись")} className="relative size-10 shrink-0">
      {items.map((item, at) => {
        // With four items the delays are 0, 35, 70 and 105 ms on opening. On closing they run
        // backwards, 60, 40, 20 and 0, so the farthest leaves first.
        const delay = panelClosing ? DELAY_MS.out * (items.length - 1 - at) : DELAY_MS.in * at;
        // Measured from the right edge. A missing rov button was filtered out above and leaves no
        // gap: video then stands at 64 px instead of 128.
        const shift = STEP_PX * at;
        return (
          <span
            key={at}
            className={classes("record-item absolute inset-y-0", panelClosing && "record-item-leaving")}
            style={{ right: shift, "--shift": `${shift}px`, animationDelay: `${delay}ms` } as CSSProperties}
          >
            {item}
          </span>
        );
      })}
    </div>
  );
}

/** A button with smaller ones over it, which go while something is recorded. */
function Above({ isShown, extras, children }: { isShown: boolean; extras: ReactNode; children: ReactNode }) {
  // The extras are positioned absolutely and come and go in their own slot, so the button below
  // neither moves nor remounts under a finger that holds it.
  return (
    <span className="relative inline-grid">
      {isShown && (
        <span className="absolute bottom-full left-1/2 mb-3 flex -translate-x-1/2 flex-col gap-2">
          {extras}
        </span>
      )}
      {children}
    </span>
  );
}

/** Which camera films, and where the triangle points. */
export function CameraSwitches({ press, canSwitch = true }: { press: RecordPress; canSwitch?: boolean }) {
  const t = useT();
  // Both choices survive leaving the chat, when the rest of the press state is reset. `flipped` is
  // read when a take ends, so a toggle during filming counts for the whole video.
  const { facing, flipped } = useStore(press.state);
  // While filming, `facing` changes only after the recorder has switched, so the label names the
  // old camera until then.
  const isFront = facing === "user";
  return (
    <>
      {canSwitch && (
        <IconButton
          label={t("Переключить камеру")}
          title={t(isFront ? "Камера: фронтальная (нажми — задняя)" : "Камера: задняя (нажми — фронтальная)")}
          variant="pill"
          aria-pressed={isFront}
          onClick={() => void press.switchCamera()}
        >
          <SwitchCamera size={18} />
        </IconButton>
      )}
      <IconButton
        label={t(flipped ? "Треугольник вершиной вверх" : "Треугольник вершиной вниз")}
        title={t(
          flipped ? "Треугольник вершиной вниз (нажми — вверх)" : "Треугольник вершиной вверх (нажми — вниз)",
        )}
        variant="pill"
        aria-pressed={flipped}
        onClick={press.toggleFlip}
      >
        <Triangle size={18} className={classes("transition-transform", flipped && "rotate-180")} />
      </IconButton>
    </>
  );
}
