import type { Service } from "./context";

/** Allows so many tries in a span for each key; a reset of the service forgets them. */
export class Limit {
  readonly #tries = new Map<string, number[]>();

  constructor(
    service: Pick<Service, "on">,
    private readonly times: number,
    private readonly spanMs: number,
  ) {
    service.on("reset", () => this.#tries.clear());
  }

  /** Counts this try, and tells whether it is still within the limit. */
  allows(key: string): boolean {
    const recent = (this.#tries.get(key) ?? []).filter((at) => at > Date.now() - this.spanMs);
    if (recent.length >= this.times) return false;
    this.#tries.set(key, [...recent, Date.now()]);
    return true;
  }
}
