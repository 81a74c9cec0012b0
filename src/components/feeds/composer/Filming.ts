import { on } from "@/platform/events";
import { translate } from "@/platform/i18n";
import { createStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import type { Recording } from "@/stores/conversation";
import { type CameraFacing, Recorder, type Recording as Take } from "@/stores/recorder";

/** Films video messages: one tap begins, the next one publishes. */
export class Filming {
  readonly recorder = new Recorder();
  readonly state = createStore({ isBusy: false, isFlipped: false });
  #facing: CameraFacing = "user";
  #isHere = false;
  /** A call began while the camera was being opened. */
  #isUnwanted = false;

  /** `isHeld`: the recording was broken off, and stands in the feed as not sent. */
  constructor(private readonly publish: (recording: Recording, isHeld: boolean) => void) {}

  /** Filming ends when its feed is left: nobody would see that the camera is on. */
  attend = (): (() => void) => {
    this.#isHere = true;
    const stopListening = on("velk:call-taken", () => void this.#breakOff());
    return () => {
      stopListening();
      this.#isHere = false;
      // what was filmed so far stands in the feed as not sent
      void this.#breakOff();
      this.recorder.release();
    };
  };

  toggleVideoRecording = async (): Promise<void> => {
    if (this.state.get().isBusy) return;
    this.#setBusy(true);
    this.#isUnwanted = false;
    try {
      if (this.recorder.state.get().recording) this.#finish(await this.recorder.stop());
      // also ends by itself, at its longest duration
      else if (!(await this.recorder.start("video", this.#facing, this.#finish)) && this.#isHere) {
        toast.error(translate("Нет доступа к камере"));
      }
      if (this.#isUnwanted) await this.recorder.stop(true);
    } catch {
      toast.error(translate("Не удалось записать видео"));
    } finally {
      this.#setBusy(false);
    }
  };

  async #breakOff(): Promise<void> {
    this.#isUnwanted = true;
    if (this.state.get().isBusy || !this.recorder.state.get().recording) return;
    this.#finish(await this.recorder.stop(), true);
  }

  cancel = (): void => void this.recorder.stop(true);

  flip = (): void => this.state.set((held) => ({ ...held, isFlipped: !held.isFlipped }));

  switchCamera = async (): Promise<void> => {
    this.#facing = (await this.recorder.switchCamera()) ?? this.#facing;
  };

  /** Nothing comes of a recording that was cancelled, or too short. */
  #finish = (take: Take | null, isHeld = false): void => {
    if (take) this.publish({ ...take, flip: this.state.get().isFlipped }, isHeld);
  };

  #setBusy(isBusy: boolean): void {
    this.state.set((held) => ({ ...held, isBusy }));
  }
}
