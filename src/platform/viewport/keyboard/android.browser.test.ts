/*
 * Plays an Android host whose plugin records every `cut` request, then dispatches frames and reads
 * the outcome from `told`, the inline styles and `modes`. The steps depend on their order, because
 * focus and keyboard height carry over from one to the next.
 */
import { expect, it, vi } from "vitest";
import { type KeyboardEventDetail, on } from "@/platform/events";

const modes: boolean[] = [];

vi.stubGlobal("CapacitorCustomPlatform", {
  name: "android",
  plugins: {
    KeyboardSync: {
      enable: async () => {},
      setMode: async ({ cut }: { cut: boolean }) => modes.push(cut),
    },
  },
});
vi.stubGlobal("devicePixelRatio", 2);

const told: KeyboardEventDetail[] = [];

/**
 * `px` counts device pixels: with the ratio of 2, 400 becomes a height of 200.
 */
const frame = (px: number) => {
  const detail = { px, duration: 300, ease: [0, 0.123456, 1], ts: Date.now(), offset: 0 };
  window.dispatchEvent(new CustomEvent("velk:kbframe", { detail }));
};

it("lifts the composer, leaves hidden panes alone and cuts the page for fields that can't rise", async () => {
  const { keyboardSync } = await import("..");
  on("velk:keyboard", (detail) => told.push(detail));
  await keyboardSync();
  const { style } = document.documentElement;
  // Frames are dropped until `enable` has resolved; this property is written after that.
  await vi.waitFor(() => expect(style.getPropertyValue("--kb-height")).toBe("0px"));
  document.body.innerHTML = `
    <div class="kb-lift" id="composer"><input id="message"></div>
    <div inert><div class="kb-lift" id="hidden"></div></div>
    <input id="plain">`;
  const find = (id: string) => document.getElementById(id)!;

  find("message").focus();
  frame(400);
  expect(told).toMatchObject([{ height: 200, duration: 300, ease: "linear(0, 0.1235, 1)", translate: true }]);
  expect([find("composer").style.transform, find("hidden").style.transform]).toEqual([
    "translateY(-200px)",
    "",
  ]);

  // The keyboard stays 200 high, but this field has no lifted ancestor, so the page is cut and
  // listeners are told 0.
  find("plain").focus();
  await vi.waitFor(() => expect(modes).toEqual([true]));
  expect(told.at(-1)).toMatchObject({ height: 0, duration: 0 });
  expect(find("composer").style.transform).toBe("");

  find("message").focus();
  await vi.waitFor(() => expect(modes).toEqual([true, false]));
  expect(find("composer").style.transform).toBe("translateY(-200px)");

  // The release comes 500 ms later: 300 of movement plus 200.
  frame(0);
  await vi.waitFor(() => expect(find("composer").style.willChange).toBe(""));
});
