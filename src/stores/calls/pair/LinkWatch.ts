import { after, Cleanup } from "@/platform/cleanup";
import { appLog } from "@/platform/log";

export const LINK_LOST_TIMEOUT_MS = 15_000;
export const ICE_RESTART_DELAY_MS = 3_000;
export const MAX_ICE_RESTARTS = 2;
/** How long a taken call may need to connect before it ends. */
const CONNECT_TIMEOUT_MS = 30_000;
/** When it is tried once more: what the two said of their network paths may have got lost, and isn't said again. */
const CONNECT_AGAIN_MS = 10_000;

interface LinkEvents {
  /** Of the link, if there is one. */
  state: () => RTCPeerConnectionState | undefined;
  /** The peer has answered the last offer. */
  isConnecting: () => boolean;
  /** Only the caller restarts the connection, since only that side makes offers. */
  mayRestart: () => boolean;
  restart: () => void;
  lost: () => void;
}

/** Gives a broken link some time, and two more tries, before the call ends. */
export class LinkWatch {
  #timers = new Cleanup();
  #isLosing = false;
  #isRestarting = false;
  #restarts = 0;

  constructor(private readonly events: LinkEvents) {}

  /** The call was taken: from now on it has to connect. */
  begin(): void {
    this.clear();
    this.#timers.add(after(CONNECT_TIMEOUT_MS, () => this.#endUnlessUp()));
    this.#timers.add(
      after(CONNECT_AGAIN_MS, () => {
        if (this.events.mayRestart() && this.events.isConnecting()) this.#restart();
      }),
    );
  }

  /** The link holds, or there is none any more. */
  end(): void {
    this.clear();
    this.#restarts = 0;
  }

  down(state: "failed" | "disconnected"): void {
    appLog.warn(`⚠️ [CallService] Соединение ${state} — ждём восстановления`);
    if (!this.#isLosing) {
      this.#isLosing = true;
      this.#timers.add(after(LINK_LOST_TIMEOUT_MS, () => this.#endUnlessUp()));
    }
    if (this.#isRestarting || !this.events.mayRestart()) return;
    this.#isRestarting = true;
    this.#timers.add(after(state === "failed" ? 0 : ICE_RESTART_DELAY_MS, () => this.#restart()));
  }

  clear(): void {
    this.#timers.run();
    this.#isLosing = false;
    this.#isRestarting = false;
  }

  #endUnlessUp(): void {
    if (this.events.state() === "connected") return;
    appLog.error("❌ [CallService] Связь не восстановилась");
    this.events.lost();
  }

  #restart(): void {
    this.#isRestarting = false;
    const state = this.events.state();
    if (!state || state === "connected" || state === "closed" || this.#restarts >= MAX_ICE_RESTARTS) return;
    this.#restarts += 1;
    appLog.info(`🔁 [CallService] ICE-рестарт ${this.#restarts}`);
    this.events.restart();
  }
}
