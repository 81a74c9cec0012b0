/*
 * Sends an opening and a closing frame through the iOS path and compares what listeners are told
 * with the styles on the elements. The plugin stub only has to accept a listener, as the frames
 * arrive as window events.
 */
import { expect, it, vi } from "vitest";
import { type KeyboardEventDetail, on } from "@/platform/events";

vi.stubGlobal("CapacitorCustomPlatform", {
  name: "ios",
  plugins: { KeyboardSync: { addListener: async () => ({ remove: () => {} }) } },
});

const told: KeyboardEventDetail[] = [];
const root = document.documentElement;

it("moves the marked elements in step with the system's keyboard", async () => {
  const { keyboardSync } = await import("..");
  on("velk:keyboard", (detail) => told.push(detail));
  document.body.innerHTML = `<div class="kb-lift"></div><div class="chat-scroll"></div><div id="other"></div>`;
  const [composer, feed, other] = document.body.children as unknown as HTMLElement[];
  root.style.setProperty("--sab", "34px");
  await keyboardSync();
  await vi.waitFor(() => expect(root.style.getPropertyValue("--kb-sab")).toBe("var(--sab)"));

  // Dated 100 ms back, so the transition must start at least 0.1 s into its course.
  const ts = Date.now() - 100;
  const frame = (height: number) =>
    window.dispatchEvent(new CustomEvent("velk:kbframe", { detail: { height, ts } }));
  frame(300);
  // Rounds to 300 again and is dropped, hence a single entry in `told`.
  frame(300.2);
  const opening = { duration: 375, ease: "cubic-bezier(0.38, 0.8, 0.125, 1)" };
  expect(told).toEqual([{ height: 300, ...opening, ts, translate: true }]);
  // The inset of 34 is taken off: 300 - 34 = 266.
  expect([composer!.style.transform, feed!.style.transform]).toEqual([
    "translateY(-266px)",
    "translateY(-266px)",
  ]);
  expect(Number.parseFloat(composer!.style.transitionDelay)).toBeLessThanOrEqual(-0.1);
  expect(other!.getAttribute("style")).toBeNull();

  // the whole window: the system's way of saying that the keyboard is gone
  frame(window.innerHeight);
  expect(told[1]).toMatchObject({ height: 0, duration: 425 });
  expect(composer!.style.transform).toBe("");
  // The transition outlasts the transform: it is cleared 425 + 200 = 625 ms after the frame.
  await vi.waitFor(() => expect(composer!.style.transition).toBe(""));
});
