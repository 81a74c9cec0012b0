/** An announcement that was on its way when its call ended here arrives within this time. */
const ECHO_MS = 3000;
/** Frames wait no longer than that for a socket. */
const QUEUED_MS = 20_000;

/**
 * Calls that have just ended here, whose late rings are ignored. A socket that opens again brings such a ring, since
 * the server hears only then that the call was declined. Later the same call may ring anew: people are called in a
 * second time.
 */
export class JustOver {
  readonly #calls = new Map<string, { endedAt: number; toldAt: number }>();

  add(callId: string): void {
    const now = Date.now();
    for (const [id, { endedAt }] of this.#calls) if (now - endedAt > QUEUED_MS) this.#calls.delete(id);
    this.#calls.set(callId, { endedAt: now, toldAt: now });
  }

  /** What was said meanwhile goes out now. */
  socketOpened(): void {
    const now = Date.now();
    for (const call of this.#calls.values()) if (now - call.endedAt <= QUEUED_MS) call.toldAt = now;
  }

  has(callId: string): boolean {
    return Date.now() - (this.#calls.get(callId)?.toldAt ?? 0) < ECHO_MS;
  }
}
