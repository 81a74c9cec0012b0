/*
 * Sends real DOM events through a file field and checks that a reload is held back from the click
 * until the chooser is known to be closed.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { isSafeToApplyOta, watchOtaApply } from "./watching";

const home = location.href;
// The path must be a calm screen, or `isSafeToApplyOta` would be false with no chooser open.
beforeEach(() => history.replaceState(null, "", "/chat"));
afterEach(() => {
  history.replaceState(null, "", home);
  vi.unstubAllGlobals();
});

it("keeps the page while the system's file chooser is open", () => {
  // Without `otaApply` or a phone updater `watchOtaApply` returns before it listens to anything.
  vi.stubGlobal("desktopBridge", { otaApply: async () => false });
  watchOtaApply();
  document.body.innerHTML = `<input type="file"><button type="button">Назад</button>`;
  const field = document.querySelector("input")!;
  const tell = (type: string, target: Element = field) =>
    target.dispatchEvent(new Event(type, { bubbles: true }));
  for (const end of ["change", "cancel"]) {
    tell("click");
    expect(isSafeToApplyOta()).toBe(false);
    tell(end);
    expect(isSafeToApplyOta()).toBe(true);
  }
  // an engine that doesn't tell of a chooser that was closed
  tell("click");
  tell("pointerdown", document.querySelector("button")!);
  expect(isSafeToApplyOta()).toBe(true);
});
