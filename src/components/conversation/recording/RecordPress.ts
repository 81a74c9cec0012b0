import { pauseVideoNote } from "@/components/content/video-notes";
import { after, every } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { haptic } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { createStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { sendActivity } from "@/stores/activity";
import { currentTrack, pausePlayback } from "@/stores/player";
import { type CameraFacing, Recorder, type Recording } from "@/stores/recorder";

/** What a record button does; "rov" makes the other phone shake. */
export type RecordMode = "audio" | "video" | "rov";

export interface RecordingState {
  /** Of the last pressed button. */
  recordMode: RecordMode;
  /** The recorder is on its way to run, or to stop. */
  recordState: "idle" | "starting" | "finishing";
  /** A button is held down: it must stay where it is. */
  pressed: boolean;
  /** It goes on without the finger. */
  locked: boolean;
  /** The finger is where letting go throws the recording away. */
  cancelArmed: boolean;
  /** How far the finger is on its way to the lock: 0 to 1. */
  lockProgress: number;
  buzzing: boolean;
  panelOpen: boolean;
  panelClosing: boolean;
  facing: CameraFacing;
  /** The triangle points down. */
  flipped: boolean;
}

const IDLE: RecordingState = {
  recordMode: "audio",
  recordState: "idle",
  pressed: false,
  locked: false,
  cancelArmed: false,
  lockProgress: 0,
  buzzing: false,
  panelOpen: false,
  panelClosing: false,
  facing: "user",
  flipped: false,
};

const HOLD_MS = 220;
const SLIDE_PX = 70;
const PUSH_MS = 80;
const PANEL_EXIT_MS = 250;
const ACTIVITY_MS = 3000;

/** As events tell it. */
type FingerAt = Pick<PointerEvent, "clientX" | "clientY">;

/** What the chat does with a recording. */
interface RecordingChat {
  chatId: string;
  /** Sends a finished recording; one that is held stands in the chat as not sent. */
  send(recording: Recording & { flip: boolean }, isHeld: boolean): void;
  /** Shakes the other phone while on; missing where there is none. */
  onRov?: (on: boolean) => void;
}

/**
 * A press on a record button, from the finger's landing to a message. It belongs to one chat: leaving that ends the
 * recording, which stays there as not sent.
 */
export class RecordPress {
  readonly recorder = new Recorder();
  readonly state = createStore(IDLE);
  #chat: RecordingChat | null = null;
  /** Where the finger came down; null when nothing is held. */
  #start: FingerAt | null = null;
  #stopHold = () => {};
  #stopActivity = () => {};
  #stopExit = () => {};
  /** The press has ended before the recorder ran. */
  #stopRequested = false;
  /** The finger that locked the recording is still down: lifting it must not send. */
  #justLocked = false;
  #holdOnly = false;

  /** The chat is open until undone. */
  attend = (chat: RecordingChat): (() => void) => {
    this.#chat = chat;
    const stopListening = on("velk:call-taken", this.#breakOff);
    return () => {
      stopListening();
      const { recordState, cancelArmed } = this.state.get();
      const isKept = recordState === "idle" && !cancelArmed && this.recorder.state.get().recording;
      if (isKept) void this.#finish(false, true);
      this.#chat = null;
      this.#stopHold();
      this.#stopActivity();
      this.recorder.release();
      if (this.state.get().buzzing) chat.onRov?.(false);
      this.#start = null;
      this.#stopRequested = false;
      this.state.set(({ facing, flipped }) => ({ ...IDLE, facing, flipped }));
    };
  };

  /** A call needs the microphone. What was recorded stays in the chat as not sent, for the user to decide. */
  #breakOff = (): void => {
    const { recordState } = this.state.get();
    this.#stopHold();
    if (recordState === "finishing") return;
    const isRecording = this.recorder.state.get().recording;
    if (recordState !== "starting" && !isRecording) return;
    this.#start = null; // lifting the finger ends nothing more
    this.#justLocked = false;
    this.#patch({ pressed: false, locked: false, lockProgress: 0 });
    if (recordState === "starting") this.#stopWhenStarted(true);
    else void this.#finish(false, true);
  };

  #patch = (fields: Partial<RecordingState>): void => this.state.set((held) => ({ ...held, ...fields }));

  get #isRunning(): boolean {
    return this.recorder.state.get().recording || this.state.get().buzzing;
  }

  /** The finger comes down. `holdOnly`: a mere tap does nothing. */
  onRecordPointerDown = (at: FingerAt, mode: RecordMode, holdOnly: boolean): void => {
    const { locked, recordState } = this.state.get();
    // a locked recording is finished when its button is released; a cancelled one takes a moment to stop
    if (locked || recordState !== "idle" || this.#isRunning) return;
    this.#start = { clientX: at.clientX, clientY: at.clientY };
    this.#holdOnly = holdOnly;
    this.#stopRequested = false;
    this.#patch({ recordMode: mode, pressed: true, cancelArmed: false });
    this.#stopHold();
    this.#stopHold = after(HOLD_MS, () =>
      mode === "rov" ? this.#buzz(true) : void this.#startRecording(mode),
    );
  };

  onRecordPointerMove = ({ clientX, clientY }: FingerAt): void => {
    const { recordMode, recordState, locked } = this.state.get();
    if (!this.#start || locked) return;
    const up = this.#start.clientY - clientY;
    const isLockable = recordMode !== "rov" && (this.#isRunning || recordState === "starting");
    if (isLockable && up > SLIDE_PX) {
      this.#justLocked = true;
      this.#patch({ locked: true, lockProgress: 1, cancelArmed: false });
      haptic("medium");
      return;
    }
    this.#patch({
      lockProgress: isLockable ? Math.min(1, Math.max(0, up / SLIDE_PX)) : 0,
      cancelArmed: this.#start.clientX - clientX > SLIDE_PX,
    });
  };

  /** The finger is lifted, or the system has taken it away. */
  onRecordPointerUp = (isCancelled = false): void => {
    const { locked, cancelArmed, recordMode, recordState, buzzing } = this.state.get();
    const wasHeld = this.#start !== null;
    this.#patch({ pressed: false });
    this.#stopHold();
    this.#start = null;
    if (locked) {
      const ends = !this.#justLocked && !isCancelled;
      this.#justLocked = false;
      if (ends) this.finishLockedRecording();
      return;
    }
    if (!wasHeld) return;
    const cancel = isCancelled || cancelArmed;
    this.#patch({ lockProgress: 0, cancelArmed: cancelArmed && recordState === "starting" });
    if (recordState === "starting") this.#stopWhenStarted(cancel);
    else if (recordMode === "rov") this.#endBuzz(buzzing, cancel);
    else if (this.#isRunning) void this.#finish(cancel);
    else if (recordState === "idle" && !cancel) this.#tap();
  };

  /** Records without a finger. */
  lockRecording = (mode: "audio" | "video" = "audio"): void => {
    const { locked, recordState } = this.state.get();
    if (locked || recordState !== "idle" || this.#isRunning) return;
    this.#stopRequested = false;
    this.#justLocked = false;
    this.#patch({ recordMode: mode, locked: true, lockProgress: 1, cancelArmed: false });
    void this.#startRecording(mode);
  };

  /** False when nothing was locked. */
  finishLockedRecording = (cancel = false): boolean => {
    const { locked, recordState } = this.state.get();
    if (!locked) return false;
    this.#justLocked = false;
    this.#patch({ locked: false, lockProgress: 0 });
    if (recordState === "starting") this.#stopWhenStarted(cancel);
    else void this.#finish(cancel);
    return true;
  };

  closeRecordPanel = (): void => {
    const { panelOpen, panelClosing } = this.state.get();
    this.#patch({ recordMode: "audio" });
    if (!panelOpen || panelClosing) return;
    this.#patch({ panelClosing: true });
    this.#stopExit = after(PANEL_EXIT_MS, () => this.#patch({ panelOpen: false, panelClosing: false }));
  };

  /** The back action closes the panel, but never ends a recording: only the recording's own buttons do. */
  leaveRecordPanel = (): void => {
    const { pressed, locked, recordState } = this.state.get();
    if (!pressed && !locked && recordState === "idle" && !this.#isRunning) this.closeRecordPanel();
  };

  /** The camera to begin with; while one films, the other takes over. */
  switchCamera = async (): Promise<void> => {
    const next = this.recorder.state.get().recording
      ? await this.recorder.switchCamera()
      : this.state.get().facing === "user"
        ? "environment"
        : "user";
    if (next) this.#patch({ facing: next });
  };

  toggleFlip = (): void => this.#patch({ flipped: !this.state.get().flipped });

  #tap(): void {
    if (this.#holdOnly) {
      toast(translate("Удерживайте кнопку"), { id: "record-hint" });
      return;
    }
    (document.activeElement as HTMLElement | null)?.blur(); // hides the keyboard
    this.#stopExit();
    this.#patch({ panelOpen: true, panelClosing: false });
    haptic("light");
  }

  #buzz(on: boolean): void {
    this.#patch({ buzzing: on });
    this.#chat?.onRov?.(on);
  }

  #endBuzz(isBuzzing: boolean, cancel: boolean): void {
    this.#patch({ cancelArmed: false });
    if (isBuzzing) this.#buzz(false);
    else if (!cancel) {
      const { onRov } = this.#chat ?? {};
      onRov?.(true);
      after(PUSH_MS, () => onRov?.(false));
      haptic("light");
    }
  }

  #stopWhenStarted(cancel: boolean): void {
    this.#stopRequested = true;
    this.#patch({ recordState: "finishing", cancelArmed: cancel });
  }

  async #startRecording(mode: "audio" | "video"): Promise<void> {
    const chat = this.#chat;
    if (!chat) return;
    this.#patch({ recordState: "starting" });
    haptic("light");
    const hasStarted = await this.recorder.start(mode, this.state.get().facing, (take) => {
      // called when the recording reaches its longest duration
      if (take) haptic("light");
      this.#end(chat, take);
    });
    if (this.#chat !== chat) return; // the chat was left meanwhile
    if (!hasStarted) {
      this.#start = null; // lifting the finger is no tap
      this.#patch({ recordState: "idle", locked: false, lockProgress: 0, cancelArmed: false });
      toast.error(translate(mode === "video" ? "Нет доступа к камере" : "Нет доступа к микрофону"));
      return;
    }
    if (currentTrack()?.kind === "voice") pausePlayback();
    pauseVideoNote();
    this.#tellActivity(chat.chatId, mode);
    if (!this.#stopRequested) {
      this.#patch({ recordState: "idle" });
      haptic("medium");
      return;
    }
    const { cancelArmed } = this.state.get();
    const take = await this.recorder.stop(cancelArmed);
    if (!take && !cancelArmed) {
      toast(translate("Удерживайте кнопку, пока идёт запись"), { id: "record-hint" });
    }
    this.#end(chat, take);
  }

  async #finish(cancel: boolean, isHeld = false): Promise<void> {
    const chat = this.#chat;
    if (!chat) return;
    this.#patch({ cancelArmed: false, ...(!cancel && { recordState: "finishing" }) });
    const take = await this.recorder.stop(cancel);
    if (!cancel) haptic("light");
    this.#end(chat, take, isHeld);
  }

  /** Whatever was recorded goes to the chat where it began. */
  #end(chat: RecordingChat, take: Recording | null, isHeld = false): void {
    this.#stopActivity();
    const { flipped } = this.state.get();
    if (this.#chat === chat) {
      this.#justLocked = false;
      this.#start = null; // a finger that is still down has nothing more to end
      this.#patch({
        recordState: "idle",
        pressed: false,
        locked: false,
        lockProgress: 0,
        cancelArmed: false,
      });
      this.closeRecordPanel();
    }
    if (take) chat.send({ ...take, flip: take.kind === "video" && flipped }, isHeld);
  }

  #tellActivity(chatId: string, mode: "audio" | "video"): void {
    const kind = mode === "video" ? "video" : "voice";
    const tell = () => sendActivity(chatId, kind);
    tell();
    const stopTelling = every(ACTIVITY_MS, tell);
    this.#stopActivity = () => {
      stopTelling();
      sendActivity(chatId, "stop");
      this.#stopActivity = () => {};
    };
  }
}
