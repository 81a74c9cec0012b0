/** Collects the undo of everything that was started; `run` undoes it once, last started first. */
export class Cleanup {
  #undos: Array<() => void> = [];

  add(undo: () => void): void {
    this.#undos.push(undo);
  }

  run(): void {
    for (const undo of this.#undos.splice(0).reverse()) undo();
  }
}

/** Calls `act` every `ms` until undone. */
export function every(ms: number, act: () => void): () => void {
  const timer = setInterval(act, ms);
  return () => clearInterval(timer);
}

/** Calls `act` once after `ms` unless undone before. */
export function after(ms: number, act: () => void): () => void {
  const timer = setTimeout(act, ms);
  return () => clearTimeout(timer);
}

/**
 * Calls `act` when the page has nothing else to do, at the latest after `deadlineMs`; after `withoutIdleMs` in browsers
 * that can't tell. Returns the undo.
 */
export function whenIdle(deadlineMs: number, withoutIdleMs: number, act: () => void): () => void {
  if (typeof requestIdleCallback !== "function") return after(withoutIdleMs, act); // Safari
  const request = requestIdleCallback(act, { timeout: deadlineMs });
  return () => cancelIdleCallback(request);
}

/** Listens to a DOM event until undone. */
export function listen<T extends EventTarget, E extends Event = Event>(
  target: T,
  type: string,
  handler: (event: E) => void,
  options?: AddEventListenerOptions,
): () => void {
  const listener = handler as (event: Event) => void;
  target.addEventListener(type, listener, options);
  return () => target.removeEventListener(type, listener, options);
}
