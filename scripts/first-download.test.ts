/*
 * Runs `pickRules` on small sheets, with `namedIn` reading one sample script, and checks which
 * rules are kept.
 */
import { expect, it } from "vitest";
import { namedIn, pickRules } from "./first-download.mjs";

const SCRIPT = 'a("px-2 group-hover:flex md:w-[1.5rem]",`m-1`+b+`before:content-["}"]`,"card group ring-1")';

it.each([
  ["a named class", ".px-2{a:b}", true],
  ["a part of a named class", ".px{a:b}.hover\\:flex{a:b}", false],
  ["escaped signs", ".md\\:w-\\[1\\.5rem\\]{a:b}", true],
  ["a quoted bracket", '.before\\:content-\\[\\"\\}\\"\\]:before{content:"}"}', true],
  ["a class in a class", ".group-hover\\:flex:is(:where(.group):hover *){a:b}", true],
  ["a class in one that nobody has", ".peer .px-2{a:b}", false],
  ["one rule for two utilities", ".ring,.ring-1{a:b}", true],
])("the first sheet and %s", (_, rule, isKept) => {
  // The rule stands two at-rules deep as well, so the recursion must keep it there or drop both
  // emptied wrappers with it.
  const nested = `@media print{@supports (a:b){${rule}}}`;
  expect(pickRules(`.z-9{a:b}${rule}${nested}.z-8{a:b}`, namedIn(SCRIPT))).toBe(isKept ? rule + nested : "");
});
