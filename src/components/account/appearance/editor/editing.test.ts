/*
 * Checks how drafts are derived, restarted and renamed. The tests share one draft, which works
 * because the editing functions return a new draft and leave the given one as it was.
 */
import { expect, it } from "vitest";
import { BUILTIN_THEMES, deriveThemeColors, OFFERED_THEMES } from "@/stores/theme";
import { draftOf, newTheme, rename, setBase, setColor, setQuick, setStyle, startFrom } from "./editing";

const [mint] = OFFERED_THEMES;
const neo = BUILTIN_THEMES.find(({ id }) => id === "neo")!;
const draft = draftOf(newTheme(mint!));

it("derives every colour anew from three, also those that were set by hand", () => {
  const byHand = setColor(draft, "pet", "#123456");
  expect(byHand.theme.colors).toEqual({ ...mint!.colors, pet: "#123456" });
  const dark = setQuick(byHand, { base: "dark" });
  // The three colours the draft took from its first theme. The pet colour set by hand is not among
  // them, so it is gone after deriving.
  const quick = { background: "#F4F8F1", accent: "#C7F964", bubbleOwn: "#2F5B53" };
  expect(dark.theme.colors).toEqual(deriveThemeColors({ base: "dark", ...quick }));
  expect(setQuick(dark, { accent: "#FF0000" }).theme).toMatchObject({
    base: "dark",
    colors: { accent: "#FF0000" },
  });
  // set one by one, colours don't follow the base
  expect(setBase(draft, "dark").theme.colors).toBe(draft.theme.colors);
});

it("goes on from a built-in theme under its own name, and leaves that theme as it was", () => {
  const started = startFrom(rename(draft, "Моя"), neo);
  expect(started.theme).toMatchObject({ id: "new", name: "Моя", base: "light", shape: neo.shape });
  expect(started.quick).toEqual({ background: "#F5F5EB", accent: "#D9C7FF", bubbleOwn: "#21C45D" });
  const soft = setStyle(setColor(started, "ink", "#000000"), "soft");
  expect(soft.theme.shape).toMatchObject({ style: "soft", borderWidth: 1, floatingNav: true });
  // Setting the ink on the started draft must not reach the shared built-in theme.
  expect(neo.colors.ink).toBe("#121212");
});

it("cuts a name after 40 letters, and no emoji in half", () => {
  // The leading space counts too: one space and 39 letters make 40.
  expect(rename(draft, ` ${"я".repeat(50)}`).theme.name).toBe(` ${"я".repeat(39)}`);
  // After 39 letters only half of the emoji, two UTF-16 units long, would fit, so it is dropped
  // whole.
  expect(rename(draft, `${"я".repeat(39)}🌿`).theme.name).toBe("я".repeat(39));
});
