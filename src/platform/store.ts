import { useSyncExternalStore } from "react";

export interface Store<T> {
  get(): T;
  /** Replaces the value; the same value (by identity) tells nobody. */
  set(next: T | ((current: T) => T)): void;
  subscribe(listener: () => void): () => void;
}

/** A store for those who only look. */
export type Readable<T> = Pick<Store<T>, "get" | "subscribe">;

/** The listeners to tell once the work of `tellAfter` is done. */
let untold: Set<() => void> | null = null;

/** Does the work before anybody is told of the values that it changes: drawing them would delay it. */
export function tellAfter<T>(work: () => T): T {
  if (untold) return work();
  const waiting = new Set<() => void>();
  untold = waiting;
  try {
    return work();
  } finally {
    untold = null;
    for (const listener of waiting) listener();
  }
}

/** A value that outlives screens. */
export function createStore<T>(initial: T): Store<T> {
  let value = initial;
  const listeners = new Set<() => void>();
  const get = () => value;
  const subscribe = (listener: () => void) => {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  };
  return {
    get,
    set(next) {
      const changed = typeof next === "function" ? (next as (current: T) => T)(value) : next;
      if (Object.is(changed, value)) return;
      value = changed;
      for (const listener of [...listeners]) {
        if (untold) untold.add(listener);
        else listener();
      }
    },
    subscribe,
  };
}

/** A store whose first value is read at its first use and not when its module loads. */
export function createLazyStore<T>(readFirst: () => T): Store<T> {
  let store: Store<T> | null = null;
  const use = () => {
    store ??= createStore(readFirst());
    return store;
  };
  return {
    get: () => use().get(),
    set: (next) => use().set(next),
    subscribe: (listener) => use().subscribe(listener),
  };
}

/** Re-renders its screen when the store's value, or the picked part of it, changes identity. */
export function useStore<T>(store: Readable<T>): T;
export function useStore<T, Part>(store: Readable<T>, pick: (value: T) => Part): Part;
export function useStore<T, Part>(store: Readable<T>, pick?: (value: T) => Part): T | Part {
  const read = () => (pick ? pick(store.get()) : store.get());
  return useSyncExternalStore(store.subscribe, read, read);
}
