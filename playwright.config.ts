import { defineConfig } from "@playwright/test";
import { testBrowser } from "./scripts/chromium.mjs";
import { atMost } from "./scripts/patience.mjs";

/** `scripts/test.mjs` counts the flows by this file. */
const report = process.env.PLAYWRIGHT_JSON_OUTPUT_NAME;

export default defineConfig({
  testDir: "e2e",
  testMatch: "**/*.spec.ts",
  globalSetup: "./e2e/lab/build.ts",
  fullyParallel: true,
  workers: 4,
  timeout: atMost(60_000),
  expect: { timeout: atMost(10_000) },
  // a test that passes at its second try doesn't fail the run; `npm test` lists it as a fault to mend
  retries: 1,
  forbidOnly: Boolean(process.env.CI),
  reporter: [["list"], ...(report ? ([["json"]] as const) : [])],
  use: {
    locale: "ru-RU",
    viewport: { width: 1280, height: 800 },
    actionTimeout: atMost(10_000),
    trace: "off",
    launchOptions: testBrowser(),
  },
});
