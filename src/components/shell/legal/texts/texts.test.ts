/*
 * Holds the language versions of both documents together, taking Russian as the reference. One
 * check reduces each version to its numbers and kinds of lines and compares these outlines; the
 * other translates the labels quoted in Russian and expects to find them quoted in the same
 * paragraph of the other version. Wording as such isn't compared.
 */
import { describe, expect, it } from "vitest";
import { type Language, loadDictionary, setLanguage, translate } from "@/platform/i18n";
import { type LegalDocument, privacyText, termsText } from "./index";

/**
 * Each language has its own quotation marks. The inner class stops at the closing mark, so two
 * labels in one paragraph stay apart, and matchAll throws without the g flag.
 */
const QUOTED: Record<Language, RegExp> = { ru: /«([^»]+)»/g, en: /“([^”]+)”/g, ko: /‘([^’]+)’/g };
const LANGUAGES: Language[] = ["ru", "en", "ko"];

/** Which labels of the interface a paragraph names, in any order: grammar moves them. */
const labelsOf = (text: string, language: Language) =>
  [...text.matchAll(QUOTED[language])].flatMap(([, path = ""]) => path.split(" → ")).sort();

/** What a document states in numbers, lists and lines, paragraph by paragraph. */
const outline = ({ sections }: LegalDocument) =>
  sections.map(({ p }) =>
    p.map((text) => ({
      numbers: (text.match(/\d+/g) ?? []).sort(),
      lines: text.split("\n").map((line) => (line.startsWith("• ") ? "item" : "text")),
    })),
  );

describe.each([
  ["the terms", termsText],
  ["the privacy policy", privacyText],
])("%s", (_, versions) => {
  it("says the same in each language", () => {
    for (const language of LANGUAGES) {
      expect(outline(versions[language]), language).toEqual(outline(versions.ru));
      const headings = versions[language].sections.map(({ h }) => h);
      // A set drops duplicates, so a heading used twice makes it smaller than the list.
      expect(new Set(headings).size, language).toBe(headings.length);
    }
  });

  it("points to places by the names that the interface shows", async () => {
    const paragraphs = (language: Language) => versions[language].sections.flatMap(({ p }) => p);
    // Russian is left out because its labels are themselves the keys given to translate.
    for (const language of ["en", "ko"] as const) {
      setLanguage(language);
      // The dictionary has to be there before the labels are translated below.
      await loadDictionary(language);
      // The labels are sorted again after translation, because their order in Russian says nothing
      // about their order in the other language.
      const expected = paragraphs("ru").map((text) =>
        labelsOf(text, "ru")
          .map((label) => translate(label))
          .sort(),
      );
      expect(paragraphs(language).map((text) => labelsOf(text, language))).toEqual(expected);
      // If the patterns matched nothing, both sides would be equal lists of empty lists; this
      // keeps the comparison from passing on nothing.
      expect(expected.flat().length).toBeGreaterThan(0);
    }
  });
});

// The Korean version uses the Latin spelling, as the English one does; only the Russian version
// has the Cyrillic one.
it("names who answers for the data as each language writes it", () => {
  expect(privacyText.ru.sections[0]?.p[0]).toContain("Алексей Образцов");
  expect(privacyText.en.sections[0]?.p[0]).toContain("Aleksei Obraztsov");
  expect(privacyText.ko.sections[0]?.p[0]).toContain("Aleksei Obraztsov");
});
