/*
 * Checks the document viewer and its route page in a real browser, with the app's styles loaded
 * because several cases measure layout: scroll offsets, heading widths, line breaks in a
 * selection. Before each test the interface goes back to Russian on a phone-sized viewport, since
 * a test may leave another language set. The viewer reads that language when it mounts, so a case
 * sets it before calling the render helper. From there the tests act through button names, which
 * themselves tell which language is on screen.
 */
import "@/styles/index.css";
import { cleanup, render, screen } from "@testing-library/react";
import { MemoryRouter, useLocation } from "react-router";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { type Language, setLanguage } from "@/platform/i18n";
import LegalRoutePage, { LANGUAGE_SWITCH_LABELS, type LegalKind, LegalView } from "./LegalView";
import { privacyText, termsText } from "./texts";

beforeEach(async () => {
  setLanguage("ru");
  await page.viewport(390, 844);
});
// The role queries throw when two elements match, so no viewer may outlive its test. Restoring the
// mocks gives the browser back its real history length.
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

/**
 * The viewer takes its height from its parent. The fixed box gives it the viewport's height, so
 * the text overflows inside the scroller and not in the page.
 */
const show = (kind: LegalKind) =>
  render(
    <div className="fixed inset-0">
      <LegalView kind={kind} onClose={() => {}} />
    </div>,
  );
const title = () => screen.getByRole("heading", { level: 1 }).textContent;
/**
 * Looked up anew at each call: switching to the other document replaces this element, and a stored
 * reference would point to the removed one.
 */
const scroller = () => document.querySelector("[data-scroll]") as HTMLElement;
const press = (name: string) => userEvent.click(screen.getByRole("button", { name }));

// For Korean: shown "ko" equals the interface's "ko", so the target is "en"; once "en" is shown it
// differs from "ko", and the target is "ko" again.
it.each<[Language, Language]>([
  ["ru", "en"],
  ["en", "ru"],
  ["ko", "en"],
])("with a %s interface the button leads to %s and back", async (own, other) => {
  setLanguage(own);
  show("terms");
  expect(title()).toBe(termsText[own].title);
  await press(LANGUAGE_SWITCH_LABELS[other].label);
  expect(title()).toBe(termsText[other].title);
  await press(LANGUAGE_SWITCH_LABELS[own].label);
  expect(title()).toBe(termsText[own].title);
  expect(screen.getByRole("button", { name: LANGUAGE_SWITCH_LABELS[other].label })).toBeTruthy();
});

it("opens the other document at its top, in the language that is read", async () => {
  show("terms");
  await press("Switch to English");
  // The link to the other document lies below the last section and carries its title in the
  // language being read, so finding it by its English name already proves that the choice of
  // language holds.
  await press("Privacy Policy");
  expect(title()).toBe("Privacy Policy");
  expect(scroller().scrollTop).toBe(0);
  expect(screen.getByText("Last updated: 2026-10-25")).toBeTruthy();
  expect(screen.getByRole("button", { name: "Terms of Use" })).toBeTruthy();
});

it("keeps the reader's place when the language changes", async () => {
  show("privacy");
  // Index 6 is the same section in both versions, so its heading can be followed although its
  // wording changes.
  const place = (language: Language) =>
    screen.getByText(privacyText[language].sections[6]!.h).getBoundingClientRect().top;
  screen.getByText(privacyText.ru.sections[6]!.h).scrollIntoView();
  const before = place("ru");
  await press("Switch to English");
  // The text above the heading differs in length between languages, so a small shift either way is
  // allowed, and polling gives the layout time to settle.
  await expect.poll(() => Math.abs(place("en") - before)).toBeLessThan(40);
});

it("shows what is prohibited as five lines of one paragraph", () => {
  show("terms");
  const list = screen.getByText(/порнография/).closest("p")!;
  // The component splits the text at its line breaks and drops them, so textContent would run the
  // items together. A selection's string follows the rendered blocks and shows what a reader would
  // copy.
  getSelection()!.selectAllChildren(list);
  const lines = getSelection()!.toString().split("\n").filter(Boolean);
  expect(lines).toHaveLength(5);
  expect(lines.every((line) => line.startsWith("• "))).toBe(true);
});

it.each([termsText, privacyText])("has titles that fit into the header of a phone", (versions) => {
  for (const language of ["ru", "en", "ko"] as const) {
    setLanguage(language);
    // The table row is the object of versions itself, so its kind is found by identity.
    show(versions === termsText ? "terms" : "privacy");
    const heading = screen.getByRole("heading", { level: 1 });
    expect(heading.textContent).toBe(versions[language].title);
    expect(heading.scrollWidth).toBeLessThanOrEqual(heading.clientWidth);
    // Without this the next language would add a second level 1 heading, and the query would
    // throw.
    cleanup();
  }
});

/**
 * An output element has the implicit role "status", by which the test below finds the path.
 */
const Path = () => <output>{useLocation().pathname}</output>;

// The memory router starts at its last entry, "/privacy". With a length of 2 the page goes one
// step back to "/profile/privacy"; with 1 it replaces the entry with "/".
it.each([
  [1, "/"],
  [2, "/profile/privacy"],
])("with %i entries in the history the page closes to %s", async (entries, target) => {
  // The page asks the window's history, which the memory router doesn't touch, so the length has
  // to be set apart from the entries.
  vi.spyOn(history, "length", "get").mockReturnValue(entries);
  render(
    <MemoryRouter initialEntries={["/profile/privacy", "/privacy"]}>
      <LegalRoutePage kind="privacy" />
      <Path />
    </MemoryRouter>,
  );
  await press("Назад");
  await expect.poll(() => screen.getByRole("status").textContent).toBe(target);
});
