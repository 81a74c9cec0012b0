/*
 * Pins the colour arithmetic, the palette derived from three colours, and the contrast warnings to
 * exact values. The expected numbers depend on rounding and on the built-in themes, so a change to
 * either shows up here.
 */
import { describe, expect, it } from "vitest";
import { contrastRatio, ensureContrast, hexToHsl, mixColors, readableOn } from "./colors";
import { deriveThemeColors, themeContrastWarnings } from "./derive";
import { BUILTIN_THEMES } from "./retired";

describe("colour arithmetic", () => {
  // For #F4F8F1 the channels are 244, 248 and 241: the spread is 7 and the sum 489, so lightness
  // is 48900 / 510, or 95.9, and saturation 700 / 21, or 33.3. Whatever isn't six hex digits
  // becomes middle grey, the short form "#FFF" included.
  it.each([
    ["#F4F8F1", "94.3 33.3% 95.9%"],
    ["  #f4f8f1 ", "94.3 33.3% 95.9%"],
    ["F4F8F1", "94.3 33.3% 95.9%"],
    ["#23463F", "168 33.3% 20.6%"],
    ["#C7F964", "80.1 92.5% 68.4%"],
    ["#FFFFFF", "0 0% 100%"],
    ["#000000", "0 0% 0%"],
    ["#FFF", "0 0% 50%"],
    ["", "0 0% 50%"],
    ["red", "0 0% 50%"],
  ])("writes %j as %j", (color, hsl) => expect(hexToHsl(color)).toBe(hsl));

  it("measures contrast from 1 to 21, whichever comes first", () => {
    expect(contrastRatio("#123456", "#123456")).toBe(1);
    expect(contrastRatio("#FFFFFF", "#000000")).toBeCloseTo(21, 10);
    expect(contrastRatio("#2F5B53", "#FFFFFF")).toBe(contrastRatio("#FFFFFF", "#2F5B53"));
  });

  it("mixes per channel, halves upwards", () => {
    expect(mixColors("#a1b2c3", "#000000", 0)).toBe("#A1B2C3");
    expect(mixColors("#a1b2c3", "#0d0e0f", 1)).toBe("#0D0E0F");
    // The exact channels are 0.5, 1.5 and 2.5, which become 1, 2 and 3.
    expect(mixColors("#000000", "#010305", 0.5)).toBe("#010203");
  });

  it("prefers light text wherever it is good enough", () => {
    expect(readableOn("#789184", "#FFFFFF", "#1C1C1C", 3)).toBe("#FFFFFF");
    expect(readableOn("#789184", "#FFFFFF", "#1C1C1C", 4.5)).toBe("#1C1C1C");
    // No pair reaches 21 and both texts are equally good: a tie goes to the light one, returned as
    // it was written.
    expect(readableOn("#808080", "#ABCDEF", "#abcdef", 21)).toBe("#ABCDEF");
  });

  it("pulls a colour no further than needed", () => {
    expect(ensureContrast("#2F5B53", "#FFFFFF", "#000000", 3)).toBe("#2F5B53");
    // The target can't be reached, so after ten steps the result is the pulling colour itself.
    expect(ensureContrast("#FFFFFF", "#FFFFFF", "#DDDDDD", 3)).toBe("#DDDDDD");
  });
});

describe("a derived palette", () => {
  it("follows from three colours and the base", () => {
    const quick = { base: "light", background: "#F4F8F1", accent: "#C7F964", bubbleOwn: "#2F5B53" };
    const colors = deriveThemeColors(quick);
    expect(colors).toMatchObject({
      foreground: "#283214",
      primary: "#78963C",
      primaryForeground: "#1C1C1C",
      bubbleIn: "#92AAA2",
      chatCanvas: "#E8EFDF",
      triRim: "#C7F964",
    });
    // Compares the order of the keys too, so a new colour needs the same place in the derived
    // palette as in the built-in themes.
    expect(Object.keys(colors)).toEqual(Object.keys(BUILTIN_THEMES[0]!.colors));
    expect(deriveThemeColors({ ...quick, base: "sepia" })).toEqual(
      deriveThemeColors({ ...quick, base: "dark" }),
    );
  });

  it("lightens an incoming bubble on which no text could be read", () => {
    const colors = deriveThemeColors({
      base: "light",
      background: "#ffffff",
      accent: "#c7f964",
      bubbleOwn: "#000000",
    });
    // Half-way lies #808080, on which dark text reaches only about 4.3. The next step, 55 percent,
    // gives #8C8C8C and about 5.1.
    expect([colors.bubbleIn, colors.bubbleInFg]).toEqual(["#8C8C8C", "#1C1C1C"]);
  });
});

describe("contrast warnings", () => {
  it.each([
    ["mint", [["Входящие сообщения", 3.4]]],
    ["mint-dark", [["Входящие сообщения", 3.4]]],
    ["light", [["Входящие сообщения", 4.1]]],
    ["dark", []],
    ["neo", []],
    ["glass-light", []],
    ["glass-dark", [["Свои сообщения", 3.5]]],
  ])("of %s", (id, expected) => {
    const theme = BUILTIN_THEMES.find((builtin) => builtin.id === id)!;
    // Compares the whole list, so a warning about any other pair fails as well.
    expect(themeContrastWarnings(theme.colors).map(({ pair, ratio }) => [pair, ratio])).toEqual(expected);
  });

  it("call next to invisible text fatal", () => {
    const colors = { ...BUILTIN_THEMES[0]!.colors, bubbleOwn: "#EEEEEE", bubbleOwnFg: "#FFFFFF" };
    // The exact ratio is about 1.16, below the limit of 2. The palette may hold other warnings, so
    // only this one is looked for.
    expect(themeContrastWarnings(colors)).toContainEqual({ pair: "Свои сообщения", ratio: 1.2, fatal: true });
  });
});
