import { defineConfig } from "@playwright/test";
import { findChromium } from "./scripts/chromium.mjs";

/** `scripts/test.mjs` counts the flows by this file. */
const report = process.env.PLAYWRIGHT_JSON_OUTPUT_NAME;

export default defineConfig({
  testDir: "e2e",
  testMatch: "**/*.spec.ts",
  globalSetup: "./e2e/lab/build.ts",
  fullyParallel: true,
  workers: 4,
  // a busy machine is no fault of the code
  timeout: 120_000,
  expect: { timeout: 30_000 },
  // one race lost against a crowded machine shows as "flaky" in the report; a fault fails twice
  retries: 1,
  forbidOnly: Boolean(process.env.CI),
  reporter: [["list"], ...(report ? ([["json"]] as const) : [])],
  use: {
    locale: "ru-RU",
    viewport: { width: 1280, height: 800 },
    actionTimeout: 30_000,
    trace: "off",
    launchOptions: { executablePath: findChromium() },
  },
});
