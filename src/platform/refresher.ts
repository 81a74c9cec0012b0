/**
 * Runs `ask` once at a time. Calls during a run share one more run after it, since the current one may have read the
 * server too early. A failure reaches everybody who waits for that run.
 */
export class Refresher<T> {
  #running: Promise<T> | null = null;
  #following: Promise<T> | null = null;

  constructor(private readonly ask: () => Promise<T>) {}

  /** The result of a run that starts after this call. */
  refresh = (): Promise<T> => {
    if (!this.#running) return this.#start();
    const next = () => {
      this.#following = null;
      return this.refresh();
    };
    this.#following ??= this.#running.then(next, next);
    return this.#following;
  };

  /**
   * The result of the current run, or of a new one if there is none: for callers who know of no change since it began.
   */
  join = (): Promise<T> => this.#running ?? this.#start();

  #start(): Promise<T> {
    this.#running = this.ask().finally(() => {
      this.#running = null;
    });
    return this.#running;
  }
}
