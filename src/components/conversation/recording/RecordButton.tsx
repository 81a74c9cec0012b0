import { classes, IconButton, MaskIcon, Spinner } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { LockHint } from "./LockHint";
import type { RecordMode, RecordPress } from "./RecordPress";

const LABELS: Record<RecordMode, string> = {
  audio: "Записать голосовое",
  video: "Записать треугольник",
  rov: "Держать — вибрация собеседнику",
};
const HINTS: Record<RecordMode, string> = {
  audio: "Голосовое: держите — запись",
  video: "Треугольник: держите — запись",
  rov: "Р.Ё.В.: тап — один толчок, держите — вибрация нарастает",
};
const MAIN_HINT = "Голосовое: держите — запись, тап — треугольник и Р.Ё.В.";
const ICONS = { audio: "mic", video: "camera", rov: "rev" } as const;

interface RecordButtonProps {
  press: RecordPress;
  mode: RecordMode;
  /** The button in the composer: a tap opens the panel with the other record buttons. */
  main?: boolean;
  /** A recording is on its way to the server. */
  recordingUpload: boolean;
}

/** A button that one holds: up locks, left throws away, letting go sends. */
export function RecordButton({ press, mode, main = false, recordingUpload }: RecordButtonProps) {
  const t = useT();
  const { recordMode, recordState, locked, buzzing } = useStore(press.state);
  const isRecording = useStore(press.recorder.state, ({ recording }) => recording);
  const isMine = recordMode === mode;
  /** A locked recording goes on without the finger: this button ends and sends it. */
  const isSending = locked && isMine;
  const isActive = isMine && (isRecording || buzzing || recordState !== "idle");

  /** Keys can't be held and slid: they begin a recording that goes on by itself. */
  const activate = () => {
    if (locked) press.finishLockedRecording();
    else if (main || mode === "rov") {
      press.onRecordPointerDown({ clientX: 0, clientY: 0 }, mode, !main);
      press.onRecordPointerUp();
    } else press.lockRecording(mode);
  };

  const face = () => {
    if (recordingUpload && main) return <Spinner />;
    if (isSending) return <MaskIcon name="send" size={20} />;
    return (
      <MaskIcon name={ICONS[mode]} size={22} className={classes(isMine && buzzing && "animate-pulse")} />
    );
  };
  return (
    <span className="relative inline-grid">
      {isMine && <LockHint press={press} />}
      <IconButton
        label={t(isSending ? "Отправить" : LABELS[mode])}
        title={t(isSending ? "Отправить" : main ? MAIN_HINT : HINTS[mode])}
        variant={isActive || isSending ? "primary" : "plain"}
        aria-pressed={isActive}
        disabled={recordingUpload || (locked && !isMine)}
        onPointerDown={(event) => {
          if (event.button !== 0) return;
          event.currentTarget.setPointerCapture(event.pointerId);
          press.onRecordPointerDown(event, mode, !main);
        }}
        onPointerMove={press.onRecordPointerMove}
        onPointerUp={(event) => event.button === 0 && press.onRecordPointerUp()}
        onPointerCancel={() => press.onRecordPointerUp(true)}
        onClick={({ detail }) => detail === 0 && activate()}
        // a long press would open the browser's menu
        onContextMenu={(event) => event.preventDefault()}
        className="touch-none select-none"
      >
        {face()}
      </IconButton>
    </span>
  );
}
