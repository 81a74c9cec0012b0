/*
 * Checks which mute records count as muted and how the label words them, with the clock held at
 * one local evening.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { isChatMuted, muteStatusLabel } from "./muting";

/**
 * Local time, since the label compares calendar days as the user has them: one hour on is 21:00
 * today, eight hours on 04:00 tomorrow.
 */
const evening = new Date(2026, 0, 10, 20, 0);
const hoursLater = (hours: number) => new Date(evening.getTime() + hours * 3_600_000).toISOString();
/** The system's own way to write a time. */
const clock = (hour: number) =>
  new Date(2026, 0, 1, hour).toLocaleTimeString([], { hour: "2-digit", minute: "2-digit" });

// Both functions read the clock, so it is set before each case.
beforeEach(() => void vi.useFakeTimers({ now: evening }));
afterEach(() => void vi.useRealTimers());

it.each([
  ["no record", undefined, false, "Уведомления включены"],
  ["a chat that isn't muted", { muted: false, muted_until: hoursLater(1) }, false, "Уведомления включены"],
  ["a span that has ended", { muted: true, muted_until: hoursLater(-1) }, false, "Уведомления включены"],
  ["no end", { muted: true, muted_until: null }, true, "Без уведомлений"],
  ["an end today", { muted: true, muted_until: hoursLater(1) }, true, `Без уведомлений до ${clock(21)}`],
  [
    "an end after midnight",
    { muted: true, muted_until: hoursLater(8) },
    true,
    `Без уведомлений до завтра, ${clock(4)}`,
  ],
])("reads %s", (_, chat, isMuted, label) => {
  expect(isChatMuted(chat)).toBe(isMuted);
  expect(muteStatusLabel(chat)).toBe(label);
});
