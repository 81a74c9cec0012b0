/*
 * Stubs Capacitor's global as an iOS shell, applies the second offered theme and checks the plugin
 * calls that follow, in order.
 */
import { expect, it, vi } from "vitest";

it("dresses the phone's status bar and puts the app's own icon back", async () => {
  const calls: unknown[] = [];
  vi.stubGlobal("CapacitorCustomPlatform", {
    name: "ios",
    plugins: {
      StatusBar: { setStyle: async (style: unknown) => calls.push(style) },
      AppIcon: {
        getName: async () => ({ value: "neo" }),
        reset: async (options: unknown) => calls.push(options),
      },
    },
  });
  // Loaded after the stub, so that code reading the global while it loads finds it.
  const { applyThemeToDocument } = await import("./apply");
  const { OFFERED_THEMES } = await import("./catalog");
  applyThemeToDocument(OFFERED_THEMES[1]!);
  await vi.waitFor(() => expect(calls).toEqual([{ style: "DARK" }, { suppressNotification: false }]));
});
