/*
 * Runs the binding form and the delayed offer in a real browser against a stubbed fetch, with the
 * real stores and localStorage beneath them. The stub records request bodies in sent and answers
 * from profile, which a test may change before the component loads it. Fake timers stand in for
 * the wait before the offer.
 */
import { act, cleanup, render, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { setLanguage } from "@/platform/i18n";
import { toasts } from "@/platform/toast";
import type { ProfileRecord } from "@/server/api/records";
import { ownProfile } from "@/stores/profile";
import { EmailBindForm, EmailPromptSheet } from ".";
import "./EmailPrompt"; // loaded beforehand: the tests needn't wait for it

/**
 * The profile as cached at the start: no address and no refusal, so the offer isn't ruled out by
 * it.
 */
const anna: ProfileRecord = { id: "1", username: "anna" };
/** The own profile as the server has it. */
let profile: ProfileRecord;
/**
 * Parsed bodies in the order of the requests; those without a body leave no entry.
 */
let sent: unknown[];

beforeEach(() => {
  localStorage.clear();
  localStorage.setItem("access_token", "token");
  setLanguage("ru");
  // A copy, because a test below assigns fields to it and anna must stay the same for the next
  // one.
  profile = { ...anna };
  sent = [];
  ownProfile.set(anna);
  // Answers by the end of the URL: the address is echoed, the code 123456 is accepted and others
  // get a 400, and what remains is answered with the profile.
  vi.stubGlobal("fetch", async (url: string, { body }: RequestInit = {}) => {
    const fields = body ? JSON.parse(String(body)) : {};
    if (body) sent.push(fields);
    if (url.endsWith("/email/")) return Response.json({ email: fields.email });
    if (url.endsWith("/confirm/")) {
      return fields.code === "123456"
        ? Response.json({ email: "anna@example.com", email_verified: true })
        : Response.json({ error: "Неверный код" }, { status: 400 });
    }
    return Response.json(profile);
  });
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  toasts.set([]);
});

const press = (name: string) => userEvent.click(screen.getByRole("button", { name }));

it("binds an address with the code that went there", async () => {
  const onBound = vi.fn();
  render(<EmailBindForm onBound={onBound} />);
  await userEvent.fill(screen.getByLabelText("Адрес почты"), " Anna@Example.com");
  await press("Отправить код");
  await screen.findByText("Код из письма на anna@example.com. Действует 15 минут.");

  await userEvent.fill(screen.getByLabelText("Код из письма"), "65 43-21");
  // CodeInput has dropped the blank and the dash, so "65 43-21" counts as six digits and the
  // button is enabled.
  await press("Подтвердить");
  await expect.poll(() => toasts.get().at(-1)?.text).toBe("Неверный код");
  await press("Другой адрес");
  // The address field isn't filled again: going back keeps what was typed.
  await press("Отправить код");
  await userEvent.fill(await screen.findByLabelText("Код из письма"), "123456");
  await press("Подтвердить");

  const bound = { email: "anna@example.com", email_verified: true };
  // One call with one argument: the refused code must not have reached onBound.
  await expect.poll(() => onBound.mock.calls).toEqual([[bound]]);
  expect(ownProfile.get()).toEqual({ ...anna, ...bound });
  const address = { email: "anna@example.com" };
  expect(sent).toEqual([address, { code: "654321" }, address, { code: "123456" }]);
});

async function arrive() {
  // Just the two timeout functions are faked, and real ones return before the caller goes on, as
  // the queries and clicks that follow wait in real time. The 2500 ms match the delay of the
  // offer.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  render(<EmailPromptSheet />);
  await act(() => vi.advanceTimersByTimeAsync(2500));
  vi.useRealTimers();
}

it("offers the address once after a sign-in", async () => {
  localStorage.setItem("velk:onboarded", "1");
  await arrive();
  await screen.findByRole("dialog", { name: "Почта для восстановления" });
  expect(document.activeElement?.tagName).not.toBe("INPUT");
  await press("Больше не показывать");
  expect(ownProfile.get()).toEqual({ ...anna, email_prompt_off: true });
  await expect.poll(() => screen.queryByRole("dialog")).toBeNull();
  expect(localStorage.getItem("velk:email-prompt-shown")).toBe("1");
});

it("lets people write to the end first", async () => {
  localStorage.setItem("velk:onboarded", "1");
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  render(
    <>
      <textarea autoFocus defaultValue="Я уже" />
      <EmailPromptSheet />
    </>,
  );
  // The bio serves as a marker: once it shows up in the store, the fresh profile has been loaded.
  profile = { ...anna, bio: "known" };
  await act(() => vi.advanceTimersByTimeAsync(2500));
  await expect.poll(() => ownProfile.get()?.bio).toBe("known");
  // With the dialog's code loaded too, a missing dialog can be put down to the text being written.
  await act(() => vi.dynamicImportSettled());
  expect(screen.queryByRole("dialog")).toBeNull();
  // Without focus in a text field the next check, another 2500 ms on, lets the offer through.
  screen.getByRole("textbox").blur();
  await act(() => vi.advanceTimersByTimeAsync(2500));
  vi.useRealTimers();
  await screen.findByRole("dialog");
});

// Each row gives the name, the fields the server adds and whether the first run is over. The first
// row fails on the device's flag alone; the other two pass it and are stopped by the fresh
// profile.
it.each([
  ["the first run isn't over", {}, false],
  ["there is one by now", { email_verified: true }, true],
  ["the terms come first", { terms_accepted_at: null }, true],
])("offers nothing while %s", async (_, fields, isOnboarded) => {
  if (isOnboarded) localStorage.setItem("velk:onboarded", "1");
  Object.assign(profile, fields);
  await arrive();
  expect(screen.queryByRole("dialog")).toBeNull();
  // it may still come at another time
  expect(localStorage.getItem("velk:email-prompt-shown")).toBeNull();
});
