/*
 * Drives the polling with fake time and answers given by hand, so that a connection can open while
 * a question is still unanswered.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { raise } from "@/platform/events";
import { waits } from "../waits";
import { keepPolling } from "./polling";

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal("window", new EventTarget());
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("asks no more often after a connection that came while it was asking", async () => {
  const answers: Array<(isAnswered: boolean) => void> = [];
  const sync = vi.fn(() => new Promise<boolean>((answer) => answers.push(answer)));
  const answerAll = () => {
    for (const answer of answers.splice(0)) answer(true);
  };
  const stop = keepPolling(sync);
  await vi.advanceTimersByTimeAsync(waits.poll);
  raise("velk:socket-open");
  expect(sync).toHaveBeenCalledTimes(2);
  // The connection has already begun a wait, and the first answer begins another. Unless that
  // replaced the earlier one, each round below would add two calls, not one.
  answerAll();
  for (let count = 1; count <= 3; count++) {
    await vi.advanceTimersByTimeAsync(waits.poll);
    answerAll();
    expect(sync).toHaveBeenCalledTimes(2 + count);
  }
  stop();
  await vi.advanceTimersByTimeAsync(10 * waits.poll);
  expect(sync).toHaveBeenCalledTimes(5);
});
