/*
 * Checks that beforePaint acts once, whichever trigger comes first, with frames and tasks held in
 * lists that the test runs by hand.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { beforePaint } from "./own-task";

let frames: Array<() => void>;
let tasks: Array<() => void>;
let done: string[];

beforeEach(() => {
  [frames, tasks, done] = [[], [], []];
  vi.stubGlobal("requestAnimationFrame", (act: () => void) => frames.push(act));
  // Push returned a count, so frames are numbered from 1; forEach skips the hole a deletion
  // leaves.
  vi.stubGlobal("cancelAnimationFrame", (frame: number) => delete frames[frame - 1]);
  vi.stubGlobal("scheduler", { postTask: async (act: () => void) => tasks.push(act) });
});

it("acts once: in a task of its own, or in the frame that comes before it", async () => {
  beforePaint(() => done.push("task"));
  tasks.forEach((act) => void act());
  frames.forEach((act) => void act());
  expect(done).toEqual(["task"]);

  beforePaint(() => done.push("frame"));
  frames.forEach((act) => void act());
  // The first call's task is still listed too; both find themselves undone.
  tasks.forEach((act) => void act());
  expect(done).toEqual(["task", "frame"]);
  await Promise.resolve();
});
