/*
 * Checks the wording of "last seen" at the borders between units, and the fallback for a nameless
 * device.
 */
import { expect, it } from "vitest";
import { deviceLabel, formatLastSeen } from "./texts";

const now = Date.parse("2026-05-04T12:00:00Z");

// 59.6 minutes round to 60 but stay minutes, and 23.9 hours stay hours.
it.each([
  [1.5, "только что"],
  [59.6, "60 мин назад"],
  [60, "1 ч назад"],
  [23.9 * 60, "24 ч назад"],
])("says of a device seen %s minutes ago: %s", (minutes, text) => {
  expect(formatLastSeen(new Date(now - minutes * 60_000).toISOString(), now)).toBe(text);
});

it("names the day of what is longer ago, and a device without a name by its platform", () => {
  expect(formatLastSeen("2026-05-02T12:00:00Z", now)).toMatch(/^2 мая \d\d:00$/);
  expect(deviceLabel({ name: "", platform: "web" })).toBe("web");
});
