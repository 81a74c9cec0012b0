/*
 * Drives the whole wizard in a real browser, from the first step to the page it leads to. A small
 * router stands in for the client's root, and a stubbed fetch plays the server with one profile
 * record that changes can be read back from. Tests press buttons by their visible names, so the
 * language in force decides which names they use. The wizard's state lives outside the components,
 * hence the reset before each test.
 */
import "@/styles/index.css";
import { act, cleanup, render, screen } from "@testing-library/react";
import { Suspense, useEffect, useState } from "react";
import { MemoryRouter, Route, Routes, useLocation } from "react-router";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { on } from "@/platform/events";
import { currentLanguage, loadDictionary, setLanguage } from "@/platform/i18n";
import type { ProfileRecord } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { ownProfile } from "@/stores/profile";
import { Onboarding } from ".";
import "./Onboarding"; // loaded beforehand: the tests needn't wait for it
import { wizard } from "./wizard";

/** The own profile as the server has it. */
let profile: ProfileRecord;

// Storage is cleared before the token is put in, since without a token the page would leave for
// /auth. English is loaded beforehand so that a test can switch to it without waiting for the
// dictionary.
beforeEach(async () => {
  forgetSharedReads();
  localStorage.clear();
  localStorage.setItem("access_token", "token");
  setLanguage("ru");
  await loadDictionary("en");
  wizard.set({ step: "language", hasLanguage: false, auraColor: null });
  profile = { id: "1", username: "anna", language: "ru" };
  vi.stubGlobal("fetch", async (_: string, { method, body }: RequestInit = {}) => {
    // A change is merged into the record, and whatever the request, the reply is the whole record.
    // Tests can therefore look at the variable to see what the account has kept.
    if (method === "PATCH") Object.assign(profile, JSON.parse(String(body)));
    return new Response(JSON.stringify(profile));
  });
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

/**
 * An output element has the role "status", by which isAt finds it and reads the address, query
 * included.
 */
function Elsewhere() {
  const { pathname, search } = useLocation();
  return <output>{pathname + search}</output>;
}
/** Like the client's root, it builds everything anew when the language changes. */
function Root({ address }: { address: string }) {
  // A new key makes React drop the router with its whole tree, which then starts again at the
  // given address. What the page kept in component state is lost with it.
  const [build, setBuild] = useState(0);
  useEffect(() => on("velk:lang", () => setBuild((count) => count + 1)), []);
  return (
    <MemoryRouter key={build} initialEntries={[address]}>
      <Suspense>
        <Routes>
          <Route path="/onboarding" element={<Onboarding />} />
          <Route path="*" element={<Elsewhere />} />
        </Routes>
      </Suspense>
    </MemoryRouter>
  );
}
const press = async (name: string) => userEvent.click(await screen.findByRole("button", { name }));
const isAt = async (path: string) => expect((await screen.findByRole("status")).textContent).toBe(path);

it("leads through all choices, which the account keeps", async () => {
  // The second question mark belongs to the value: a query is split at "&" and the first "=", so
  // next reads as "/u/boris?from=link".
  render(<Root address="/onboarding?next=/u/boris?from=link" />);
  await press("English");
  await press("Next");
  await press("Dark mint");
  await press("Next");
  await press("#b44dff");
  await press("Next");
  await screen.findByLabelText("Email address");
  expect(localStorage.getItem("velk:email-prompt-shown")).toBe("1");
  await press("Later");

  await isAt("/u/boris?from=link");
  expect(localStorage.getItem("velk:onboarded")).toBe("1");
  const choices = { language: "en", active_theme: "mint-dark", aura_color: "#b44dff" };
  // Polled, because the wizard sends its changes without waiting for them before it moves on.
  await expect.poll(() => profile).toMatchObject(choices);
  expect(ownProfile.get()).toMatchObject({ language: "en", active_theme: "mint-dark" });
});

it("asks only for what is missing, and skips one step at a time", async () => {
  Object.assign(profile, { email_verified: true, aura_color: "#35d07f" });
  // Put into the store before rendering, so that the first render already knows the address is
  // verified. The aura step is then the last one, and its button says "Готово".
  ownProfile.set(profile);
  render(<Root address="/onboarding" />);
  await press("Пропустить");
  await screen.findByRole("heading", { name: "Выберите тему" });
  await press("Пропустить");
  await press("#ff2d2d");
  await press("Готово");
  await isAt("/chat");
  await expect.poll(() => localStorage.getItem("velk:pending-aura")).toBeNull();
  // The colour picked in the wizard gives way to the one the account already had, and the pending
  // one is dropped.
  expect(profile.aura_color).toBe("#35d07f");
});

it("stays at its step when a language arrives late", async () => {
  render(<Root address="/onboarding" />);
  await press("Далее");
  await press("Далее");
  await press("#ff2d2d");
  // The switch builds the tree anew at the third step; both the step and the picked colour must
  // come back from the wizard's store.
  act(() => setLanguage("en"));
  expect((await screen.findByRole("button", { name: "#ff2d2d" })).ariaPressed).toBe("true");
  expect(currentLanguage()).toBe("en");
});

it("begins with what the account has chosen on other devices", async () => {
  Object.assign(profile, { language: "en", active_theme: "mint-dark" });
  render(<Root address="/onboarding" />);
  await screen.findByRole("button", { name: "English", pressed: true });
  await press("Next");
  await screen.findByRole("button", { name: "Dark mint", pressed: true });
});

it("takes a double tap for one press", async () => {
  // on a phone the next step's button lies at the same place
  await page.viewport(390, 844);
  render(
    <div style={{ height: 844 }}>
      <Root address="/onboarding" />
    </div>,
  );
  // Were both clicks counted, the wizard would already be at the aura step.
  await userEvent.dblClick(await screen.findByRole("button", { name: "Далее" }));
  await screen.findByRole("heading", { name: "Выберите тему" });
  expect(getSelection()?.toString()).toBe("");
});

it("takes a key that is held down for one press", async () => {
  render(<Root address="/onboarding" />);
  (await screen.findByRole("button", { name: "Далее" })).focus();
  // Enter goes down three times before it is released, as when a keyboard repeats a held key.
  await userEvent.keyboard("{Enter>3/}");
  await screen.findByRole("heading", { name: "Выберите тему" });
});

it("has nothing for people who aren't signed in", async () => {
  // This also removes the token that the setup had stored.
  localStorage.clear();
  render(<Root address="/onboarding" />);
  await isAt("/auth");
});
