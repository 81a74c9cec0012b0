/*
 * Checks the helpers of message search that need no rendering: marking a query, labelling a date
 * and keeping a jump for a chat. The date and jump tests share a fake clock, since their results
 * depend on the present moment.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { setLanguage } from "@/platform/i18n";
import { searchDateLabel } from "./date-label";
import { setPendingSearchJump, takePendingSearchJump } from "./jump";
import { markQuery } from "./marking";

// Marked parts stand in brackets. Matches don't overlap: "аа" is found in "ааааа" at 0 and 2, and
// the search from 4 on finds no more. "İ" becomes longer in lower case, yet is marked whole or not
// at all.
it.each([
  ["Чай? Чайник, чай!", " чай ", "[Чай]? [Чай]ник, [чай]!"],
  ["ааааа", "аа", "[аа][аа]а"],
  ["Nothing here", "xyz", "Nothing here"],
  ["As it is", " ", "As it is"],
  ["🙂 ok 🙂", "🙂", "[🙂] ok [🙂]"],
  // these letters are longer in lower case
  ["İİİ Tea in İzmir", "tea", "İİİ [Tea] in İzmir"],
  ["İzmir", "i", "[İ]zm[i]r"],
  ["İzmir", "İZ", "[İz]mir"],
])("marks in %j the query %j: %s", (text, query, expected) => {
  const parts = markQuery(text, query);
  expect(parts.map((part) => (part.isMarked ? `[${part.text}]` : part.text)).join("")).toBe(expected);
});

describe("with a clock", () => {
  beforeEach(() => {
    // Months count from zero, so this is 5 March, 18:30 local time.
    vi.useFakeTimers({ now: new Date(2026, 2, 5, 18, 30) });
  });
  afterEach(() => {
    vi.useRealTimers();
    setLanguage("ru");
  });

  // The calendar day decides, not the hours passed: 23:59 of the day before is under 19 hours ago
  // and still gets a date.
  it.each([
    ["ru", new Date(2026, 2, 5, 0, 7), "00:07"],
    ["ru", new Date(2026, 2, 4, 23, 59), "4 мар."],
    ["ru", new Date(2025, 11, 31), "31 дек. 2025 г."],
    ["en", new Date(2026, 2, 5, 16, 5), "16:05"],
    ["en", new Date(2025, 11, 31), "31 Dec 2025"],
    ["ko", new Date(2026, 2, 4), "3월 4일"],
  ] as const)("dates a hit in %s of %s as %s", (language, date, label) => {
    setLanguage(language);
    expect(searchDateLabel(date.toISOString())).toBe(label);
  });

  it("leaves a damaged date out", () => expect(searchDateLabel("soon")).toBe(""));

  it("keeps a jump for its chat, once and for a minute", () => {
    setPendingSearchJump("a", "old");
    setPendingSearchJump("a", "message");
    expect(takePendingSearchJump("b")).toBeNull();
    // An age of exactly 60,000 ms is still accepted; one millisecond more, as below, is not.
    vi.advanceTimersByTime(60_000);
    expect(takePendingSearchJump("a")).toBe("message");
    expect(takePendingSearchJump("a")).toBeNull();

    setPendingSearchJump("a", "message");
    vi.advanceTimersByTime(60_001);
    expect(takePendingSearchJump("a")).toBeNull();
  });
});
