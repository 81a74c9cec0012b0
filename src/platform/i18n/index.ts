import { useSyncExternalStore } from "react";
import { after } from "@/platform/cleanup";
import { on, raise } from "@/platform/events";
import { isLanguage, type Language } from "@/platform/languages";
import { readStored, writeStored } from "@/platform/storage";
import type { ProfileRecord } from "@/server/api/records";
import { isLoaded, loadDictionary, lookUp } from "./dictionaries";
import { announceToHosts } from "./hosts";

export { isLanguage, type Language, SUPPORTED_LANGUAGES } from "@/platform/languages";
export { loadDictionary } from "./dictionaries";
export const LANGUAGE_NAMES: Record<Language, string> = { ru: "Русский", en: "English", ko: "한국어" };
type TextValues = Record<string, string | number>;

const STORAGE_KEY = "velk:lang";
/** When texts that the line has lost are asked for again. */
const RETRY_MS = 3000;

function initialLanguage(): Language {
  const stored = readStored(STORAGE_KEY);
  if (isLanguage(stored)) return stored;
  // without a page nobody reads: newer Node versions name a language too, which would differ by machine
  const preferred = typeof document === "undefined" ? "ru" : navigator.language;
  const code = (preferred || "ru").slice(0, 2).toLowerCase();
  return code === "ko" || code === "en" ? code : "ru";
}

let language = initialLanguage();
/** Rises with every `velk:lang`, so that screens which use `useT` draw anew. */
let revision = 0;
on("velk:lang", () => {
  revision += 1;
});

function tellSurroundings(): void {
  if (typeof document !== "undefined") document.documentElement.lang = language;
  announceToHosts(language);
}
tellSurroundings();

export const currentLanguage = (): Language => language;

/** Replaces all placeholders in one pass: a nickname that reads "{title}" must not be replaced in turn. */
function fill(text: string, values?: TextValues): string {
  if (!values) return text;
  return text.replace(/\{(\w+)\}/g, (slot, name) =>
    Object.hasOwn(values, name) ? String(values[name]) : slot,
  );
}

/** The text in the interface's language, or as it is when nobody translated it. */
export function translate(text: string, values?: TextValues): string {
  return fill(lookUp(language, text) ?? text, values);
}

/** For the few texts that need another translation in one place: the entry "context:text" goes first. */
export function translateInContext(context: string, text: string, values?: TextValues): string {
  const special = lookUp(language, `${context}:${text}`);
  return special === undefined ? translate(text, values) : fill(special, values);
}

function russianForm(count: number, one: string, few: string, many: string): string {
  const lastTwo = count % 100;
  const last = lastTwo % 10;
  if (lastTwo > 10 && lastTwo < 20) return many;
  if (last >= 2 && last <= 4) return few;
  return last === 1 ? one : many;
}

/** A counted phrase: `{n}` in the chosen form becomes the number. */
export function plural(n: number, one: string, few: string, many: string): string {
  const count = Math.abs(n);
  const entry = lookUp(language, `${one}|${few}|${many}`);
  let form = russianForm(count, one, few, many);
  if (entry !== undefined) {
    const [first = "", second = first] = entry.split("|");
    form = language === "en" && count !== 1 ? second : first;
  }
  return form.replaceAll("{n}", String(n));
}

const subscribe = (redraw: () => void) => on("velk:lang", redraw);
const readRevision = () => revision;

/** Re-renders its screen when the language changes, and gives `translate`. */
export function useT(): typeof translate {
  useSyncExternalStore(subscribe, readRevision, readRevision);
  return translate;
}

export function setLanguage(next: Language): void {
  if (!isLanguage(next) || next === language) return;
  language = next;
  writeStored(STORAGE_KEY, next, "device");
  tellSurroundings();
  const missing = !isLoaded(next);
  raise("velk:lang", next);
  if (missing) void redrawWhenLoaded(next);
}

/** Languages whose texts are loading: tapping back and forth meanwhile must redraw once, not once for each tap. */
const awaited = new Set<Language>();

async function redrawWhenLoaded(next: Language): Promise<void> {
  if (awaited.has(next) || isLoaded(next)) return;
  awaited.add(next);
  await loadDictionary(next);
  awaited.delete(next);
  if (language !== next) return;
  if (isLoaded(next)) raise("velk:lang", next);
  else after(RETRY_MS, () => void redrawWhenLoaded(next));
}

/** Loads the texts of the language in which the client starts. Without them it starts, too, and shows them later. */
export async function loadFirstTexts(): Promise<void> {
  await loadDictionary(language);
  void redrawWhenLoaded(language);
}

/** The profile's language holds on every device of the account. */
export function adoptProfileLanguage(profile: Pick<ProfileRecord, "language"> | null | undefined): void {
  const code = profile?.language?.slice(0, 2);
  if (isLanguage(code)) setLanguage(code);
}
