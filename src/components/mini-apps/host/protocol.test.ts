/*
 * Checks how messages from a page are read, which pages may be framed, how the launch address is
 * put together, and the two limits on links and calls. The functions are called directly with
 * literal values. Time is passed in as plain numbers, so no test has to wait or fake a clock.
 */
import { expect, it, test } from "vitest";
import { linkRule, rateLimit } from "./limits";
import {
  launchAddress,
  pageOrigin,
  readRequest,
  relativeLuminance,
  type WebAppThemeParams,
} from "./protocol";

/**
 * Adds the mark that `readRequest` demands; without it each row would give null before its method
 * was looked at.
 */
const ask = (method: unknown, params?: unknown) => readRequest({ ovk: "webapp", method, params });

it.each([
  [
    "a long button text",
    "setMainButton",
    { text: "я".repeat(70) },
    { button: { text: "я".repeat(64), active: true } },
  ],
  ["a number for a colour", "setMainButton", { color: 5, visible: 1 }, { button: { visible: true } }],
  [
    "only false switches off",
    "setMainButton",
    { active: false },
    { button: { active: false, visible: false } },
  ],
  ["an id that is no number", "showPopup", { id: "abc" }, { popup: { id: 0, kind: "alert", message: "" } }],
  ["an unknown kind", "showPopup", { id: "7", kind: "x" }, { popup: { id: 7, kind: "alert" } }],
  ["an object for a text", "openLink", { url: { toString: "x" } }, { url: "" }],
  ["no type of touch", "haptic", null, { type: "impact", style: "" }],
  ["zero as data", "sendData", { data: 0 }, { data: "0" }],
])("reads %s", (_, method, params, read) => {
  const request = ask(method, params);
  // Compares just the fields that a row names, so a row may leave out `progress` or `message`.
  expect(request).toMatchObject({ method, ...read });
  // The colour 5 must leave no key behind, since a colour is copied only when it is a string.
  expect(request).not.toHaveProperty("button.color");
});

it.each([
  [null],
  ["text"],
  [{ method: "close" }],
  [{ ovk: "webapp", method: "constructor" }],
  [{ ovk: "webapp" }],
])("drops %j", (message) => expect(readRequest(message)).toBeNull());

// Plain http passes for a local host alone. The client's own origin is refused even over https,
// and the blob address already fails on its protocol.
it.each([
  ["https://bot.example/app#/shop", "https://bot.example"],
  ["http://localhost:81/", "http://localhost:81"],
  ["http://bot.example/", null],
  ["https://ovk.example/chat", null],
  ["javascript:alert(1)", null],
  ["blob:https://ovk.example/1", null],
  ["", null],
  [undefined, null],
])("shows the page %j from %j", (address, origin) =>
  expect(pageOrigin(address, "https://ovk.example")).toBe(origin),
);

test("a page's own fragment stays in front of what it is told", () => {
  const theme = { bg_color: "#0f0f10", color_scheme: "dark" } as WebAppThemeParams;
  // The launch data is encoded once more as a parameter: "%7B" becomes "%257B", so a page that
  // decodes its fragment once gets the data back as it was given.
  expect(launchAddress("https://a.example/#/shop?x=1", "user=%7B%7D", "web", theme)).toBe(
    `https://a.example/#/shop?x=1&ovkWebAppData=user%3D%257B%257D&ovkWebAppVersion=1.0&ovkWebAppPlatform=web&ovkWebAppThemeParams=${encodeURIComponent(JSON.stringify(theme))}`,
  );
  expect(launchAddress("https://a.example/", "x", "web", theme)).toContain("/#ovkWebAppData=x&");
  // "#0f0f10" gives about 0.06, which counts as dark; the half-transparent black isn't six hex
  // digits and falls back to 1.
  expect([relativeLuminance("#0f0f10") < 0.5, relativeLuminance("rgba(0, 0, 0, 0.5)")]).toEqual([true, 1]);
});

test("links open one at a time, and without a tap only once", () => {
  const may = linkRule();
  const asked = [
    [false, 0], // without a tap
    [false, 5000],
    [true, 6000],
    [true, 6001], // the tap is still fresh, but one page is enough
    [true, 8000],
    [false, 10_000],
    [false, 12_000],
  ] as const;
  expect(asked.map(([hasTapped, now]) => may(hasTapped, now))).toEqual([
    true,
    false,
    true,
    false,
    true,
    true,
    false,
  ]);
});

test("a limit counts what came lately", () => {
  const isWithin = rateLimit(2, 1000);
  // With two calls per 1000 ms, 0 and 1 use up the limit and 2 is refused. By 1500 those have aged
  // out, so 1500 and 1501 pass and 1502 is refused.
  expect([0, 1, 2, 1500, 1501, 1502].map(isWithin)).toEqual([true, true, false, true, true, false]);
});
