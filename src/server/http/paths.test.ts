/*
 * Pins down how awkward values turn into paths and queries. Reserved characters are escaped within
 * one piece, while dot pieces, empty or missing values and half a surrogate pair make the path
 * null. A query drops missing values but keeps 0.
 */
import { expect, test } from "vitest";
import { safePath, safeQuery } from "./paths";

test.each([
  ["5f0c-77", "/profiles/5f0c-77/"],
  [7, "/profiles/7/"],
  ["a?b=1#c", "/profiles/a%3Fb%3D1%23c/"],
  ["a/b", "/profiles/a%2Fb/"],
  ["..a", "/profiles/..a/"],
  ["%2e%2e", "/profiles/%252e%252e/"],
  ["Маша", "/profiles/%D0%9C%D0%B0%D1%88%D0%B0/"],
  ["..", null],
  [".", null],
  ["../profiles/current", null],
  ["a\\..\\b", null],
  ["", null],
  [undefined, null],
  [null, null],
  ["\uD83D", null],
])("the path of %j", (value, path) => {
  expect(safePath`/profiles/${value}/`).toBe(path);
});

test("a query holds the given values in their order", () => {
  expect(safeQuery({ q: "a b&c=d+", chat: undefined, before: null, tz: 0 })).toBe("?q=a%20b%26c%3Dd%2B&tz=0");
  expect(safeQuery({ q: undefined })).toBe("");
  expect(safeQuery({ q: "half \uD83D" })).toBe("?q=half%20%EF%BF%BD");
});
