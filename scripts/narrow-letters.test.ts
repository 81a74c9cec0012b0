/*
 * Checks that escaping wide letters changes neither what a script evaluates to nor where its
 * source map leads, by comparing each result before and after.
 */
import { SourceMap } from "node:module";
import { minify } from "vite";
import { expect, it } from "vitest";
import { moveColumns, narrowLetters } from "./narrow-letters.mjs";

/**
 * Takes a single expression, since the code is put behind `return`.
 */
const run = (code: string): unknown => new Function(`return ${code}`)();

it.each([
  '"Привет \\\\—\\\\\\\\ 😀 é \\n"',
  // biome-ignore lint/suspicious/noTemplateCurlyInString: the code that is looked at
  "`${'я'} \\`…`",
  '["ё","—"].map((sign) => /^[\\—а-яё]$/.test(sign))',
  '["😀","я"].map((sign) => /^[а-я😀]$/u.test(sign))',
  "((имя) => имя)(3)",
])("says the same without wide letters: %s", (code) => {
  const narrowed = narrowLetters(code);
  // Without the `u` flag this looks at UTF-16 units, so both halves of an emoji must be gone,
  // while `é`, below 256, may stay.
  expect(narrowed).not.toMatch(/[\u0100-\uffff]/);
  expect(run(narrowed)).toEqual(run(code));
});

it("leads back to the same places of the source", async () => {
  const source = 'call("Привет", first);\nsay(`Пока\n…`, second, "ё", third);\n';
  const { code, map } = await minify("a.js", source, { sourcemap: true, mangle: false });
  const payload = { file: "", sources: ["a.js"], names: [], sourcesContent: [], sourceRoot: "", version: 3 };
  // Needs the code from before the escaping: each wide letter found there adds five columns, so
  // what follows `Привет` on its line moves by 30.
  const moved = moveColumns(map!.mappings, code);
  for (const word of ["call", "first", "say", "second", "third"]) {
    const find = (text: string, mappings: string) => {
      const before = text.slice(0, text.indexOf(word)).split("\n");
      const entry = new SourceMap({ ...payload, mappings }).findEntry(
        before.length - 1,
        before.at(-1)!.length,
      );
      return "originalLine" in entry && [entry.originalLine, entry.originalColumn];
    };
    const place = find(narrowLetters(code), moved);
    expect(place).toEqual(find(code, map!.mappings));
    expect(source.split("\n")[place ? place[0]! : 0]!.slice(place ? place[1] : 0)).toMatch(word);
  }
});
