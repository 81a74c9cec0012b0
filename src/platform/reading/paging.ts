/** For so long after a failure scrolling alone doesn't ask for the page again. */
export const AFTER_FAILURE_MS = 3000;

/** Asks for a feed's older pages as its reader comes near them. */
export class Paging {
  #failedAt = Number.NEGATIVE_INFINITY;

  /** `ask` returns whether anything came or is about to. */
  constructor(private readonly ask: () => Promise<boolean>) {}

  /** Asks at once, also right after a failure: for presses of a button. */
  load = async (): Promise<void> => {
    if (!(await this.ask())) this.#failedAt = performance.now();
  };

  loadByScrolling(): void {
    if (performance.now() - this.#failedAt > AFTER_FAILURE_MS) void this.load();
  }
}
