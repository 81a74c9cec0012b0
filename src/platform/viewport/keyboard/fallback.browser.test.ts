/*
 * Without a `KeyboardSync` plugin nothing reports native frames, so the height has to come from
 * measuring. The stubbed `Keyboard` plugin keeps its listeners in a map, through which the test
 * announces the keyboard itself.
 */
import { expect, it, vi } from "vitest";
import { type KeyboardEventDetail, on } from "@/platform/events";

const keyboard = new Map<string, (event?: unknown) => void>();

// an app without frames of its own
vi.stubGlobal("CapacitorCustomPlatform", {
  name: "android",
  plugins: {
    Insets: {
      // Halved by the pixel ratio: 48 gives 24, 30 gives 15 and 20 gives 10. A negative `ime` is
      // kept as -1, so the plugin's height counts.
      get: async () => ({ top: 48, bottom: 30, left: 0, right: 0, below: 20, ime: -5, webHeight: 0 }),
    },
    Keyboard: {
      setResizeMode: async () => {},
      addListener: async (event: string, listener: () => void) => {
        keyboard.set(event, listener);
        return { remove: () => {} };
      },
    },
  },
});
vi.stubGlobal("devicePixelRatio", 2);

const style = (name: string) => document.documentElement.style.getPropertyValue(name);

it("measures the keyboard of an app that sends no frames", async () => {
  const { imeHeight, keyboardSync, syncAndroidInsets } = await import("..");
  const told: KeyboardEventDetail[] = [];
  on("velk:keyboard", (detail) => told.push(detail));
  await keyboardSync();
  syncAndroidInsets();
  await vi.waitFor(() => expect([style("--sat"), style("--sab")]).toEqual(["24.00px", "15.00px"]));
  expect(imeHeight()).toBe(-1);

  // While the viewport stays unmoved, equal readings don't count as settled, and publishing waits
  // for the last poll.
  keyboard.get("keyboardWillShow")?.({ keyboardHeight: 250 });
  // less what lies below the page
  await vi.waitFor(() => expect(style("--kb-height")).toBe("240px"));
  expect(style("--kb-sab")).toBe("0px");
  keyboard.get("keyboardWillHide")?.();
  await vi.waitFor(() => expect(style("--kb-height")).toBe("0px"));
  expect(style("--kb-sab")).toBe("var(--sab)");
  // Only the last two, since a height of 0 may have been told before.
  expect(told.slice(-2)).toEqual([
    { height: 240, duration: 250 },
    { height: 0, duration: 250 },
  ]);
});
