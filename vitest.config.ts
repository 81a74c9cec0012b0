import { fileURLToPath } from "node:url";
import tailwindcss from "@tailwindcss/vite";
import react from "@vitejs/plugin-react";
import { playwright } from "@vitest/browser-playwright";
import { defineConfig } from "vitest/config";
import { testBrowser } from "./scripts/chromium.mjs";
import { atMost } from "./scripts/patience.mjs";

const alias = { "@": fileURLToPath(new URL("./src", import.meta.url)) };

const patience = {
  // a test that passes at its second try doesn't fail the run; `npm test` lists it as a fault to mend
  retry: 1,
  testTimeout: atMost(30_000),
  hookTimeout: atMost(30_000),
  expect: { poll: { timeout: atMost(10_000) } },
  // for `scripts/vitest`, also in the browser
  provide: { waitingLimitMs: atMost(10_000) },
};

/** Logic runs in Node, what only a browser does (focus, scrolling, storage, drawing) in Chromium. */
export default defineConfig({
  test: {
    silent: "passed-only",
    // of all projects; the browser's own entry below doesn't count here
    browser: { enabled: false, connectTimeout: 600_000 },
    // a line logged while its test file closes raises this error, though no test has failed
    onUnhandledError: ({ message }) => !message.includes('"onUserConsoleLog" was pending'),
    projects: [
      {
        resolve: { alias },
        test: {
          name: "logic",
          ...patience,
          setupFiles: ["scripts/vitest/patience.ts"],
          include: ["{src,desktop,service,scripts}/**/*.test.{ts,tsx}"],
          exclude: ["**/*.browser.test.*"],
          environment: "node",
        },
      },
      {
        plugins: [react(), tailwindcss()],
        resolve: { alias },
        optimizeDeps: {
          // found later, these packages would be bundled anew and bring a second React
          include: [
            "react",
            "react-dom",
            "react-dom/client",
            "react/jsx-dev-runtime",
            "react-router",
            "@testing-library/react",
            "idb",
            "lottie-web/build/player/lottie_light",
            "lottie-web/build/player/lottie_light_canvas",
            "radix-ui",
            "lucide-react",
            "uplot",
            "uqr",
          ],
        },
        test: {
          name: "browser",
          ...patience,
          setupFiles: ["scripts/vitest/patience.ts", "scripts/vitest/screens.ts"],
          include: ["src/**/*.browser.test.{ts,tsx}"],
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({ launchOptions: testBrowser() }),
            instances: [{ browser: "chromium" }],
          },
        },
      },
    ],
  },
});
