/**
 * One document in one language. Its three versions say the same, paragraph by paragraph, with the same numbers.
 * Quotation marks hold labels of the interface and nothing else: a test compares them with the dictionaries.
 */
export interface LegalDocument {
  title: string;
  updated: string;
  intro: string;
  sections: readonly LegalSection[];
}

interface LegalSection {
  h: string;
  /** A line that begins with "• " is an item of a list. */
  p: readonly string[];
}
