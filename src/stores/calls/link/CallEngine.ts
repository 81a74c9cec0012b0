import { translate } from "@/platform/i18n";
import { appLog } from "@/platform/log";
import { patience } from "../patience";
import type { IceServer } from "../quality";
import type { SignalSink } from "../signals";
import { type CallDevices, CallIsOver } from "./CallLink";

export interface EngineOptions<Media> {
  wsService: SignalSink;
  userId: string;
  /** Refilled in place when better ones are known. */
  iceServers: IceServer[];
  /** A text for people. */
  onError: (text: string) => void;
  onMedia: (media: Media) => void;
}

/**
 * One's own side of a call, of two or of many. Every call has devices of its own, so that nothing which arrives late can
 * reach the next one.
 */
export abstract class CallEngine<Devices extends CallDevices, Media> {
  #devices: Devices;
  /** The devices whose microphone is being opened: a second press mustn't open it again. */
  #preparing: Devices | null = null;

  constructor(protected readonly options: EngineOptions<Media>) {
    this.#devices = this.newDevices();
    this.use(this.#devices);
  }

  protected abstract newDevices(): Devices;
  /** What this side gives, for the others. */
  protected abstract ownFlags(): Record<string, unknown>;
  /** Ends a call that has no microphone. */
  protected abstract fail(): void;
  /**
   * Tells the others what this side gives: also whenever the socket opens anew, so that the server knows who is still
   * there.
   */
  abstract sendMedia(): void;
  abstract getMedia(): Media;
  abstract getState(): string;

  /** Those of the running call, or of the next one. */
  get devices(): Devices {
    return this.#devices;
  }

  protected use(devices: Devices): void {
    this.#devices = devices;
    devices.onChange = () => {
      this.sendMedia();
      this.emitMedia();
    };
  }

  isMuted = (): boolean => this.devices.isMuted();

  async setVideo(isOn: boolean): Promise<void> {
    if (this.getState() !== "idle") await this.devices.setVideo(isOn); // else the press came as the call ended
  }

  async flipCamera(): Promise<void> {
    await this.devices.flipCamera();
    this.emitMedia();
  }

  protected emitMedia = (): void => this.options.onMedia(this.getMedia());

  /** The microphone is being opened: nobody has heard yet that the call was made, or taken, here. */
  protected isPreparing = (): boolean => this.#preparing === this.devices;

  /** An own call waits for the microphone. */
  isAttempting = (): boolean => this.isPreparing() && this.getState() === "idle";

  /**
   * Sends what the call begins with. After a change of networks the socket may only look open, and swallows it: without
   * an answer it goes out again through the next one. Without a socket nobody would ever hear of the call, so it ends.
   */
  protected async sendFirst(send: () => void, isUnanswered: () => boolean): Promise<void> {
    const { wsService, onError } = this.options;
    const wasOpen = wsService.isConnected();
    send();
    // sockets keep their order: whatever answers a later question has had the frame as well
    if (wasOpen && (await wsService.measureRtt(patience.deafMs)) !== null) return;
    await wsService.waitOpen(patience.cutOffMs);
    if (!isUnanswered()) return;
    if (!wsService.isConnected()) {
      onError(translate("Нет соединения с сервером"));
      this.fail();
    } else if (wasOpen) send();
  }

  /**
   * A change of networks breaks links and socket together. Asked for an answer, the socket notices it in time for a new
   * way to be found; else that may take it longer than a broken call lasts.
   */
  protected doubtSocket = (): void => void this.options.wsService.measureRtt(patience.deafMs);

  /** Opens the microphone; false when the call is another one, or over, by the time it is there. */
  protected async prepare(): Promise<boolean> {
    const { devices } = this;
    const state = this.getState();
    if (this.#preparing === devices) return false;
    this.#preparing = devices;
    try {
      await devices.openVoice();
      if (devices !== this.devices || this.getState() !== state) return false;
      this.emitMedia();
      return true;
    } catch (error) {
      if (error instanceof CallIsOver || devices !== this.devices) return false;
      appLog.error(`❌ [CallService] Ошибка при звонке: ${error}`);
      this.options.onError(translate("Не удалось получить доступ к микрофону"));
      this.fail();
      return false;
    } finally {
      if (this.#preparing === devices) this.#preparing = null;
    }
  }
}
