/**
 * Asks for what is new: one question at a time, and one more for all who ask meanwhile, since the running one may have
 * missed their reason. What `ask` does with a failure is its own: a promise that is refused is refused to all.
 */
export class Refresher<T> {
  #running: Promise<T> | null = null;
  #following: Promise<T> | null = null;

  constructor(private readonly ask: () => Promise<T>) {}

  /** The answer to a question that is put after this call. */
  refresh = (): Promise<T> => {
    if (!this.#running) return this.#start();
    const next = () => {
      this.#following = null;
      return this.refresh();
    };
    this.#following ??= this.#running.then(next, next);
    return this.#following;
  };

  /** The answer that is on its way, or else that to a new question: enough when one knows of nothing new. */
  join = (): Promise<T> => this.#running ?? this.#start();

  #start(): Promise<T> {
    this.#running = this.ask().finally(() => {
      this.#running = null;
    });
    return this.#running;
  }
}
