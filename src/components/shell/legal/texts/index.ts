/*
 * Gathers the documents into one table per kind, keyed by language, so that a caller picks first
 * the kind and then the language; a language without its version fails the type check. The imports
 * are static, so whoever loads one version loads them all.
 */
import type { Language } from "@/platform/i18n";
import type { LegalDocument } from "./document";
import privacyEn from "./privacy.en";
import privacyKo from "./privacy.ko";
import privacyRu from "./privacy.ru";
import termsEn from "./terms.en";
import termsKo from "./terms.ko";
import termsRu from "./terms.ru";

export type { LegalDocument } from "./document";

export const termsText: Record<Language, LegalDocument> = { ru: termsRu, en: termsEn, ko: termsKo };
export const privacyText: Record<Language, LegalDocument> = { ru: privacyRu, en: privacyEn, ko: privacyKo };
