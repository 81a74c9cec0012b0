/** Presence, typing and pings are worth nothing later. */
const NEVER_QUEUED = new Set(["ping", "active", "viewing", "activity", "rov"]);
const QUEUE_CAPACITY = 200;
const QUEUE_MAX_AGE_MS = 20_000;

/** What was to be sent while the connection was down, oldest first. */
export class FrameQueue {
  #frames: Array<{ data: string; at: number }> = [];

  /** False for a frame that isn't worth sending late. */
  add(type: string | undefined, data: string): boolean {
    if (NEVER_QUEUED.has(type ?? "")) return false;
    this.#frames.push({ data, at: Date.now() });
    if (this.#frames.length > QUEUE_CAPACITY) this.#frames.shift();
    return true;
  }

  /** Empties it and sends what still means something. */
  flush(send: (data: string) => void): void {
    const oldest = Date.now() - QUEUE_MAX_AGE_MS;
    for (const { data, at } of this.#frames.splice(0)) if (at > oldest) send(data);
  }

  clear(): void {
    this.#frames = [];
  }
}
