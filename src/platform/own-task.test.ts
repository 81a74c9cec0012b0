import { beforeEach, expect, it, vi } from "vitest";
import { beforePaint } from "./own-task";

let frames: Array<() => void>;
let tasks: Array<() => void>;
let done: string[];

beforeEach(() => {
  [frames, tasks, done] = [[], [], []];
  vi.stubGlobal("requestAnimationFrame", (act: () => void) => frames.push(act));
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
  tasks.forEach((act) => void act());
  expect(done).toEqual(["task", "frame"]);
  await Promise.resolve();
});

it("leaves nothing of a frame for the next one, nor acts before it can be called off", async () => {
  beforePaint(() => {
    // as React draws, right behind what was changed
    queueMicrotask(() => {
      beforePaint(() => done.push("scrolled"));
      const stop = beforePaint(() => done.push("called off"));
      done.push("drawn");
      stop();
    });
  });
  frames[0]!();
  expect(done).toEqual([]);
  for (let turn = 0; turn < 5; turn++) await Promise.resolve();
  expect(done).toEqual(["drawn", "scrolled"]);
  expect(tasks).toHaveLength(1);
});
