/*
 * Drives the terms gate against a server played by hand: the stubbed fetch parks every request,
 * and a helper settles it with a chosen status when the test is ready. That makes the states in
 * between visible, such as the disabled button or a refusal made while a request is running. The
 * gate is mounted beside a text field in one div, because it shuts off the element that it is
 * mounted in; the field stands for the page behind. Each test starts once the dialog is on screen.
 */
import "@/styles/index.css";
import { cleanup, render, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { setLanguage } from "@/platform/i18n";
import { toasts } from "@/platform/toast";
import { TermsGate } from "./index";
import "./GateScreen"; // loaded beforehand: the tests needn't wait for it

const onAccepted = vi.fn();
const onLogout = vi.fn();
/**
 * Resolvers of the requests that haven't been answered yet.
 */
let waiting: Array<(reply: Response) => void>;
/** Lets the server answer the running request, as soon as it has come. */
async function answer(status: number, body: object = {}): Promise<void> {
  // Exactly one request may be pending: a click that sent two would fail here. Taking it out
  // afterwards makes the next call wait for a new request.
  await vi.waitFor(() => expect(waiting).toHaveLength(1));
  waiting.pop()!(new Response(JSON.stringify(body), { status }));
}

beforeEach(async () => {
  setLanguage("ru");
  localStorage.setItem("access_token", "token");
  waiting = [];
  // The stub reads the variable at call time, so requests land in the array made for the current
  // test.
  vi.stubGlobal("fetch", () => new Promise<Response>((resolve) => waiting.push(resolve)));
  render(
    <div>
      <input aria-label="composer" />
      <TermsGate onAccepted={onAccepted} onLogout={onLogout} />
    </div>,
  );
  await screen.findByRole("dialog", { name: "Правила OVK" });
});
afterEach(() => {
  cleanup();
  // The two callbacks are shared by the whole file, and their recorded calls would otherwise count
  // in the next test.
  vi.clearAllMocks();
  vi.unstubAllGlobals();
  localStorage.clear();
  // The toasts live outside React, so unmounting doesn't empty them.
  toasts.set([]);
});

const ACCEPT = "Мне есть 17, принимаю";
const button = (name: string) => screen.getByRole<HTMLButtonElement>("button", { name });
/**
 * Waits for the button, unlike the helper above, which throws at once when it isn't there.
 */
const press = async (name: string) => userEvent.click(await screen.findByRole("button", { name }));

it("takes an acceptance once the server has it", async () => {
  await press(ACCEPT);
  expect(button("Сохраняю…").disabled).toBe(true);
  await answer(500);
  // A failed save shows a toast and brings the accept button back under its first name, which is
  // what lets the second press below find it.
  await expect.poll(() => toasts.get().map(({ text }) => text)).toEqual(["Не удалось сохранить согласие"]);
  expect(onAccepted).not.toHaveBeenCalled();

  await press(ACCEPT);
  const reply = { terms_accepted_at: "2026-11-01T10:00:00Z" };
  await answer(200, reply);
  // The nested array stands for one call with one argument, so a second call would fail as well.
  await expect.poll(() => onAccepted.mock.calls).toEqual([[reply]]);
});

// Both outcomes matter: a late 200 must not let the user in, and a late 500 must not raise a
// toast.
it.each([200, 500])("ignores an answer %i that comes after the user declined", async (status) => {
  await press(ACCEPT);
  await press("Не принимаю — выйти");
  expect(onLogout).toHaveBeenCalledOnce();
  await answer(status);
  // The button's return marks that the late answer has been handled. Without this wait the two
  // checks below could pass merely by running too early.
  await screen.findByRole("button", { name: ACCEPT });
  expect(onAccepted).not.toHaveBeenCalled();
  expect(toasts.get()).toEqual([]);
});

it("shows a document in its place, in the interface's language each time", async () => {
  await press("политика конфиденциальности");
  expect(screen.queryByRole("button", { name: ACCEPT })).toBeNull();
  await press("Switch to English");
  await press("Назад");
  expect(button(ACCEPT)).toBeTruthy();
  await press("политика конфиденциальности");
  // The switch to English belonged to the first visit. Opened again, the document is in Russian,
  // and so the button offers English once more.
  expect(button("Switch to English")).toBeTruthy();
  // Escape closes only the document: the gate is still there, with focus back on the button that
  // opened it.
  await userEvent.keyboard("{Escape}");
  expect(button(ACCEPT)).toBeTruthy();
  expect(document.activeElement).toBe(button("политика конфиденциальности"));
});

it("keeps focus, typing and Escape from the page behind it", async () => {
  const composer = document.querySelector("input")!;
  const escapes: boolean[] = [];
  // Records, for each Escape that reaches the window, whether its default action had been
  // prevented by then.
  const watch = (event: KeyboardEvent) => event.key === "Escape" && escapes.push(event.defaultPrevented);
  window.addEventListener("keydown", watch);
  composer.focus();
  await userEvent.keyboard("hello{Escape}");
  // Several steps of Tab, then a letter: wherever the focus has moved, the letter must not end up
  // in the field.
  await userEvent.keyboard("{Tab}{Tab}{Tab}{Tab}{Tab}x");
  window.removeEventListener("keydown", watch);
  expect(composer.value).toBe("");
  expect(escapes).toEqual([true]);
  expect(screen.getByRole("dialog").contains(document.activeElement)).toBe(true);

  // Setting the inert property also sets the attribute, so the selector finds the closed-off
  // parent. This holds apart from where the focus happens to be.
  expect(composer.closest("[inert]")).not.toBeNull();
});
