/*
 * Checks the part of theming that works on plain values: how raw data is completed and limited,
 * which offered theme a retired id leads to, and which custom properties and attributes a theme
 * yields. The last two tests also read style sheets from disk, by paths relative to the working
 * directory, and compare them with the computed values. A change to the colours or shape of mint
 * or dark may therefore need the same change in those sheets.
 */
import { readFileSync } from "node:fs";
import { describe, expect, it } from "vitest";
import type { Theme } from "@/server/api/records";
import { OFFERED_THEMES, resolveOfferedTheme } from "./catalog";
import { contrastRatio } from "./colors";
import { normalizeTheme } from "./normalize";
import { BUILTIN_THEMES } from "./retired";
import { themeCssVariables, themeDataAttributes } from "./variables";

const builtin = (id: string) => BUILTIN_THEMES.find((theme) => theme.id === id)!;
const mint = builtin("mint");

describe("normalizeTheme", () => {
  it("completes a theme without colours, deriving the two that follow from others", () => {
    const { colors } = normalizeTheme({ id: "7" });
    expect(colors).toEqual({ ...mint.colors, triRim: "#C7F964", pet: "#2F5B53" });
  });

  it("takes well-formed colours only", () => {
    // Only a hash with six digits passes, and comes out in upper case. The short form, the missing
    // hash and the number each fall back to mint's colour.
    const colors = { background: "#c7f964", foreground: "#FFF", primary: "C7F964", ring: 7, pet: "#abcdef" };
    expect(normalizeTheme({ colors }).colors).toMatchObject({
      background: "#C7F964",
      foreground: mint.colors.foreground,
      primary: mint.colors.primary,
      ring: mint.colors.ring,
      pet: "#ABCDEF",
    });
  });

  it("keeps a shape's own numbers within their limits, in the soft style", () => {
    const shape = {
      style: "outlined",
      radius: 30,
      radiusField: -5,
      borderWidth: 0,
      shadowOffset: 3,
      iconStroke: 3,
    };
    // Radius 30 comes down to 24, the field's -5 goes up to 0, the border's 0 up to 1 and the
    // stroke's 3 down to 2.5, while the offset of 3 is within its limits and stays.
    expect(normalizeTheme({ shape: { ...shape, rowCards: true, floatingNav: false } }).shape).toEqual({
      style: "soft",
      radius: 24,
      radiusField: 0,
      borderWidth: 1,
      shadowOffset: 3,
      iconStroke: 2.5,
      rowCards: true,
      floatingNav: false,
    });
    // Values of the wrong type aren't converted but count as missing, so mint's shape remains.
    expect(normalizeTheme({ shape: { radius: "12", rowCards: 1 } }).shape).toEqual(mint.shape);
  });

  // Names end at 40 UTF-16 units. After 39 letters the leaf would take units 40 and 41; cutting
  // between them would leave half a character, so it is dropped whole.
  it.each([
    ["  Осень ", "Осень"],
    ["х".repeat(50), "х".repeat(40)],
    [`${"х".repeat(39)}🍂`, "х".repeat(39)],
    ["   ", "Мята"],
    [42, "Мята"],
  ])("names %j %j", (name, expected) => expect(normalizeTheme({ name }).name).toBe(expected));

  it("replaces what is no theme at all, and drops what a theme doesn't hold", () => {
    expect(normalizeTheme(null)).toMatchObject({ id: "mint", base: "light", author: null, builtin: false });
    const theme = normalizeTheme({
      id: 42,
      base: "Dark",
      is_public: true,
      author: 1,
      mine: 1,
      installs: "3",
    });
    expect(theme).toMatchObject({ id: "mint", base: "light", author: null, mine: true });
    expect(Object.keys(theme)).not.toContain("is_public");
    expect(Object.keys(theme)).not.toContain("installs");
    // A second pass must change nothing, since a stored record goes through here again at the next
    // start.
    expect(normalizeTheme(theme)).toEqual(theme);
  });
});

it("gives users of retired themes their successors", () => {
  const ids = [
    "mint",
    "mint-dark",
    "light",
    "neo",
    "glass-light",
    "dark",
    "glass-dark",
    "constructor",
    "",
    null,
  ];
  // The word "constructor" must lead nowhere, though a bare lookup in a plain object would find an
  // inherited member of that name.
  expect(ids.map((id) => resolveOfferedTheme(id)?.id)).toEqual([
    ...["mint", "mint-dark", "mint", "mint", "mint", "mint-dark", "mint-dark"],
    ...[undefined, undefined, undefined],
  ]);
  expect(OFFERED_THEMES.map((theme) => theme.name)).toEqual(["Мята", "Мята тёмная"]);
});

describe("custom properties", () => {
  // Mint's colours in neo's shape, with width and offset fixed so that the numbers expected below
  // don't hang on neo's own.
  const outlined: Theme = { ...mint, shape: { ...builtin("neo").shape, borderWidth: 3, shadowOffset: 4 } };

  it("carry outlines and hard shadows in the outlined style only", () => {
    const ink = "hsl(168 33.3% 20.6%)";
    // An offset of 4 gives 4px for the normal shadow, 3px for the small one and for the press, and
    // 5px for the card.
    expect(themeCssVariables(outlined)).toMatchObject({
      "--ui-bw": "3px",
      "--ui-line": "168 33.3% 20.6%",
      "--ui-shadow": `4px 4px 0 0 ${ink}`,
      "--ui-shadow-sm": `3px 3px 0 0 ${ink}`,
      "--ui-shadow-focus": "4px 4px 0 0 hsl(169.1 31.9% 27.1%)",
      "--ui-press": "3px",
      "--shadow-card": `5px 5px 0 0 ${ink}`,
    });
    expect(themeCssVariables({ ...outlined, shape: { ...outlined.shape, style: "soft" } })).toMatchObject({
      "--ui-bw": "1px",
      "--ui-line": "95 20.7% 88.6%",
      "--ui-shadow": "none",
      "--ui-shadow-sm": "none",
      "--ui-shadow-focus": "none",
      "--ui-press": "0px",
      "--shadow-card": "none",
    });
  });

  /** Of "H S% L%", as `contrastRatio` takes it. */
  const toHex = (value = "") => {
    // A missing property holds no numbers, and so turns into black.
    const [hue = 0, saturation = 0, lightness = 0] = (value.match(/[\d.]+/g) ?? []).map(Number);
    const light = lightness / 100;
    // The usual conversion from HSL, where the shifts 0, 8 and 4 give red, green and blue. For "0
    // 0% 100%" the light is 1 and the share 0, so each channel becomes 255.
    const channel = (shift: number) => {
      const k = (shift + hue / 30) % 12;
      const share = (saturation / 100) * Math.min(light, 1 - light);
      const part = light - share * Math.max(-1, Math.min(k - 3, 9 - k, 1));
      return Math.round(part * 255)
        .toString(16)
        .padStart(2, "0");
    };
    return `#${channel(0)}${channel(8)}${channel(4)}`;
  };

  it.each(BUILTIN_THEMES.map((theme) => [theme.id, theme] as const))(
    "of %s have words and focus lines that can be told from their ground",
    (_, theme) => {
      const values = themeCssVariables(theme);
      // Takes the worse of the two grounds, so a colour has to hold on both.
      const least = (name: string) =>
        Math.min(
          ...[theme.colors.background, theme.colors.surface1].map((ground) =>
            contrastRatio(toHex(values[name]), ground),
          ),
        );
      for (const name of ["--primary-text", "--destructive-text", "--success-text"])
        expect(least(name)).toBeGreaterThan(4.4); // the text form rounds
      expect(least("--ring-line")).toBeGreaterThan(2.9);
    },
  );

  it("come with attributes that name the theme's kind", () => {
    const attributes = { "data-base": "light", "data-shape": "outlined", "data-rows": "cards" };
    expect(themeDataAttributes(outlined)).toEqual({
      ...attributes,
      "data-theme": "mint",
      "data-nav": "floating",
    });
    const own = { ...outlined, builtin: false, shape: { ...outlined.shape, floatingNav: false } };
    expect(themeDataAttributes(own)).toEqual({ ...attributes, "data-theme": "custom", "data-nav": "bar" });
  });

  const declarations = (file: string, selector: string) => {
    const css = readFileSync(file, "utf8");
    // Reads from the first exact match to the next closing brace, so the block can't hold nested
    // rules. If the selector isn't found, the result is empty and the tests below fail.
    const block = css.slice(css.indexOf(`${selector} {`)).split("}")[0]!;
    return Object.fromEntries(
      [...block.matchAll(/(--[\w-]+):\s*([^;]+);/g)].map((found) => [found[1], found[2]]),
    );
  };

  it("stand in the style sheet for the theme that leaves the root bare", () => {
    const sheet = declarations("src/stores/theme/theme.css", '[data-theme="dark"]');
    expect(sheet).toEqual(themeCssVariables(builtin("dark")));
  });

  it("agree with what the page shows before a theme is applied", () => {
    // The two leading spaces belong to the search: they match a rule that is indented.
    const sheet = declarations("src/styles/index.css", "  :root");
    const values = themeCssVariables(mint);
    const shared = Object.keys(sheet).filter((name) => name in values);
    // Keeps the loop below from passing because it had next to nothing to compare.
    expect(shared.length).toBeGreaterThan(20);
    const numbers = (text = "") => (text.match(/[\d.]+/g) ?? []).map(Number);
    for (const name of shared) {
      // Gaps below 0.2 count as rounding, such as 94.3 against 94.4. A number that the sheet lacks
      // gives NaN, which fails as well.
      const gaps = numbers(values[name]).map((value, at) => Math.abs(value - numbers(sheet[name])[at]!));
      expect([name, Math.max(0, ...gaps) < 0.2]).toEqual([name, true]);
    }
  });
});
