/*
 * Keeps the callbacks for each window event and calls them with the event's values.
 */
import type { WindowEvents } from "./host";

type Act<Name extends keyof WindowEvents> = (...values: WindowEvents[Name]) => void;

/** Who waits for a window's events; each adapter's window has one. */
export class WindowListeners {
  readonly #acts = new Map<keyof WindowEvents, Set<Act<never>>>();

  on<Name extends keyof WindowEvents>(name: Name, act: Act<Name>): () => void {
    const acts = this.#acts.get(name) ?? new Set();
    this.#acts.set(name, acts);
    acts.add(act as Act<never>);
    // A callback added twice for one event is held once, so a single removal ends both.
    return () => acts.delete(act as Act<never>);
  }

  emit = <Name extends keyof WindowEvents>(name: Name, ...values: WindowEvents[Name]): void => {
    // Goes over a copy, so a callback may add or remove others without changing the round under
    // way.
    for (const act of [...(this.#acts.get(name) ?? [])]) (act as Act<Name>)(...values);
  };
}
