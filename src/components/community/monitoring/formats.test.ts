/*
 * Checks the texts made by the formatters and the thresholds of meterState. The formatter calls in
 * the first table run while the table is built, before any test body, so they use the language
 * that holds at load time.
 */
import { expect, it } from "vitest";
import { setLanguage } from "@/platform/i18n";
import { meterState, shareOf } from "./cards";
import { formatBytes, formatHourSpan, formatStep, formatUptime } from "./formats";

it.each([
  [formatBytes(1536), "1.5 КБ"],
  [formatBytes(123_400_000), "118 МБ"],
  [formatBytes(999), "999 Б"],
  [formatBytes(undefined), "—"],
  [formatUptime(86_400 + 3600 + 61), "1 д 1 ч"],
  [formatUptime(3700), "1 ч 1 мин"],
  [formatUptime(59), "0 мин"],
  [formatStep(300), "5 мин"],
  [formatStep(5400), "1.5 ч"],
  [formatHourSpan(23), "23:00–00:00"],
])("writes %s", (text, expected) => expect(text).toBe(expected));

it("writes sizes in the reader's units", () => {
  setLanguage("en");
  expect(formatBytes(1536)).toBe("1.5 KB");
  // Puts the language back, because setLanguage changes it for later calls too.
  setLanguage("ru");
});

// The last row joins both functions: a total of 0 gives null, and null gives "none".
it.each([
  [69.6, "calm"],
  [70, "warning"],
  [95, "critical"],
  [shareOf(5, 0), "none"],
])("warns by the true value: %s is %s", (percent, state) => expect(meterState(percent)).toBe(state));
