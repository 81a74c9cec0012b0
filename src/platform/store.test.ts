/*
 * Checks that nested `tellAfter` calls wait for the outermost one: the listener hears 2 but not 1,
 * despite the error. The later 3 arrives at once, as nothing is held back any more.
 */
import { expect, it } from "vitest";
import { createStore, tellAfter } from "./store";

it("tells of changes once the work is done, each listener once, also when the work fails", () => {
  const store = createStore(0);
  const heard: number[] = [];
  store.subscribe(() => heard.push(store.get()));
  const work = () =>
    tellAfter(() => {
      store.set(1);
      tellAfter(() => store.set(2));
      expect(heard).toEqual([]);
      throw new Error("broken off");
    });
  expect(work).toThrow("broken off");
  store.set(3);
  expect(heard).toEqual([2, 3]);
});
