/*
 * Checks the wording, tone, points and dates of history lines, and the arithmetic behind editing
 * levels. All of it runs on plain functions, with no rendering or server.
 */
import { expect, it } from "vitest";
import type { VibeHistoryItem } from "@/server/api/records";
import { barLengthIn, newLevel, previewOf, settingsOf, withKeys } from "./editing";
import { lineMark, lineText, lineTime, pointsText } from "./history-lines";

const boris = { id: "b", username: "Борис" };
/**
 * The defaults describe a gain of 5 from the team, so each case names only what differs from that.
 */
const line = (fields: Partial<VibeHistoryItem>): VibeHistoryItem => ({
  ...{ kind: "admin", who: null, points: 5, at: "2026-05-04T10:00:00Z" },
  ...fields,
});

it.each<[string, Partial<VibeHistoryItem>, string]>([
  ["Начисление от команды OVK", {}, "good"],
  ["Снятие баллов командой OVK", { points: -5 }, "bad"],
  ["Спам", { points: -5, reason: "Спам" }, "bad"],
  ["Кто-то поднял ваш вайб", { kind: "profile" }, "plain"],
  ["Борис поднял(а) ваш вайб", { kind: "profile", who: boris }, "plain"],
  ["Вы покормили питомца Борис — питомца", { kind: "pet_care", who: boris, action: "feed" }, "plain"],
  ["Вы погладили своего питомца — Кекс", { kind: "pet_care", pet: "Кекс", action: "pet" }, "plain"],
  ["", { kind: "newer" as never }, "plain"],
])("says “%s”", (text, fields, tone) => {
  expect([lineText(line(fields)), lineMark(line(fields)).tone]).toEqual([text, tone]);
});

it("writes points with a true minus sign, and the year of other years only", () => {
  expect([pointsText(3), pointsText(-3)]).toEqual(["+3", "−3"]);
  // The entry's date stays fixed and the current year moves. Taking July keeps time zones from
  // shifting the year.
  const timeIn = (year: number) => lineTime("2026-05-04T10:00:00Z", new Date(year, 6, 1));
  expect([timeIn(2026).includes("2026"), timeIn(2027).includes("2026")]).toEqual([false, true]);
});

it("sends all levels in the order they were made, and previews the whole ones", () => {
  const rows = withKeys([
    { min_vibe: 120, name: "B", color: "#112233", glow: false },
    { min_vibe: 50, name: "", color: "#112233", glow: false },
  ]);
  // The new threshold is the highest one plus 10, so 120 gives 130 although 50 comes last; with no
  // rows it starts from 0 and gives 10.
  expect([newLevel(rows).min_vibe, newLevel([]).min_vibe]).toEqual([130, 10]);
  expect(settingsOf("7", rows)).toEqual({
    bar_length: 7,
    levels: rows.map(({ key: _, ...level }) => level),
  });
  expect(previewOf("7", rows).levels).toHaveLength(1);
  // The first three count as 0 and fall back to the usual length of 10, while -5 is a real number
  // and is only lifted to the minimum of 1.
  expect(["0", "", "abc", "-5"].map(barLengthIn)).toEqual([10, 10, 10, 1]);
});
