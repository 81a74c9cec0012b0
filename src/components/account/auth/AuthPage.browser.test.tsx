/*
 * Runs the sign-in page in a real browser against a stubbed `fetch`, from the typed name to the
 * address the user ends up at. Each test may put replies into `server` before acting, then checks
 * the requests in `sent`, the toasts and the route. The page is mounted in a memory router whose
 * catch-all route prints the address, so leaving the page can be seen as text. Storage, replies
 * and requests start fresh before each test, toasts and globals are reset after it.
 */
import { cleanup, render, screen } from "@testing-library/react";
import { MemoryRouter, Route, Routes, useLocation } from "react-router";
import { afterEach, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { LegalView } from "@/components/shell/legal";
import { setLanguage } from "@/platform/i18n";
import { toasts } from "@/platform/toast";
import AuthPage from "./AuthPage";
import "./ForgotPasswordSheet"; // loaded beforehand: the tests needn't wait for them
import "./LegalLayer";

type Reply = [status: number, body: unknown];
/** Answers by path, each list used up from its start but for its last; everything else is answered with {}. */
let server: Record<string, Reply[]>;
/**
 * POST requests only, in the order they were made, with "/api" taken off the path.
 */
let sent: Array<[path: string, body: Record<string, unknown>]>;

const SIGNED_IN: Reply = [200, { access: "access", refresh: "refresh" }];

beforeAll(LegalView.prefetch);
// The language is fixed because the tests find fields, buttons and toasts by their Russian words.
beforeEach(() => {
  localStorage.clear();
  setLanguage("ru");
  sent = [];
  server = { "/token/": [SIGNED_IN] };
  // `new URL` without a base throws on a relative address, so requests must use absolute ones. A
  // POST must also carry JSON, or parsing its body throws.
  vi.stubGlobal("fetch", async (url: string, options: RequestInit = {}) => {
    const path = new URL(url).pathname.replace("/api", "");
    if (options.method === "POST") sent.push([path, JSON.parse(String(options.body))]);
    const replies = server[path] ?? [[200, {}]];
    // With a 500 and then SIGNED_IN listed, the first request fails and every later one succeeds,
    // since the last reply is never shifted off.
    const [status, body] = (replies.length > 1 ? replies.shift() : replies[0]) as Reply;
    return new Response(JSON.stringify(body), { status });
  });
});
afterEach(() => {
  cleanup();
  // Toasts live in a module-wide store; left there, they would show up in the next test's
  // `isSaid`.
  vi.unstubAllGlobals();
  toasts.set([]);
});

/**
 * An output element has the implicit role "status", by which `isAt` finds it.
 */
function Elsewhere() {
  const { pathname, search } = useLocation();
  return <output>{pathname + search}</output>;
}
function open(address = "/auth") {
  render(
    <MemoryRouter initialEntries={[address]}>
      <Routes>
        <Route path="/auth" element={<AuthPage />} />
        <Route path="*" element={<Elsewhere />} />
      </Routes>
    </MemoryRouter>,
  );
}
const field = (label: string) => screen.getByLabelText<HTMLInputElement>(label);
const button = (name: string) => screen.getByRole<HTMLButtonElement>("button", { name });
const press = (name: string) => userEvent.click(button(name));
/**
 * Polled, like the two helpers below, because the page reacts some time after the key or click.
 */
const hasFocus = (label: string) => expect.poll(() => document.activeElement).toBe(field(label));
const isAt = (path: string) => expect.poll(() => screen.queryByRole("status")?.textContent).toBe(path);
/**
 * Compares the whole list, so a second, unexpected toast fails the test too.
 */
const isSaid = (text: string) => expect.poll(() => toasts.get().map((toast) => toast.text)).toEqual([text]);

it("leads from the name to the password, and only from there into the account", async () => {
  // The second question mark belongs to the value of `next`, which therefore is /c/news?post=5 and
  // must arrive encoded at the onboarding page.
  open("/auth?next=/c/news?post=5");
  field("Логин").focus();
  await userEvent.keyboard("{Enter}");
  await isSaid("Введите логин");

  // a password manager fills both fields at once
  await userEvent.fill(field("Пароль"), "secret");
  // The spaces around the name must be gone in the request checked at the end.
  await userEvent.fill(field("Логин"), " anna ");
  await userEvent.keyboard("{Enter}");
  await hasFocus("Пароль");
  // The password is already filled in, yet the first Enter only moves on to its field and sends
  // nothing.
  expect(sent).toEqual([]);

  await userEvent.keyboard("{Enter}");
  await isAt(`/onboarding?next=${encodeURIComponent("/c/news?post=5")}`);
  expect(sent[0]).toMatchObject(["/token/", { username: "anna", password: "secret" }]);
});

it("goes straight on where the first run is over, but never to another host", async () => {
  // With this mark the page skips onboarding, so the final address shows what became of `next`
  // itself.
  localStorage.setItem("velk:onboarded", "1");
  localStorage.setItem("velk:email-prompt-shown", "1");
  // Browsers read a backslash in such an address as a slash, which would make it //evil.example,
  // another host. The page falls back to /chat.
  open(`/auth?next=${encodeURIComponent("/\\evil.example")}`);
  await userEvent.fill(field("Логин"), "anna");
  await press("Далее");
  await userEvent.fill(field("Пароль"), "secret");
  await press("Войти в OVK");
  await isAt("/chat");
  expect(localStorage.getItem("velk:email-prompt-shown")).toBeNull();
});

// The first reply has a message for a field, which is shown as it is; the second is a bare string
// and leads to the general message.
it.each([
  { reply: { username: ["Неверный логин или пароль"] }, said: "Неверный логин или пароль" },
  { reply: "Internal Server Error", said: "Произошла ошибка" },
])("says why the server refused and keeps what was typed: $said", async ({ reply, said }) => {
  server["/token/"] = [[400, reply]];
  open();
  await userEvent.fill(field("Логин"), "anna");
  await press("Далее");
  await userEvent.fill(field("Пароль"), "wrong");
  await press("Войти в OVK");
  await isSaid(said);
  expect(field("Пароль").value).toBe("wrong");
  // The button has to be usable again, or the user couldn't try another password.
  expect(button("Войти в OVK").disabled).toBe(false);
});

it("takes itself for no target, neither at a sign-in nor for those who are signed in", async () => {
  localStorage.setItem("velk:onboarded", "1");
  // A stored token makes this user signed in: the page leaves by itself, without a form being
  // sent. As `next` points back to the sign-in page, /chat is taken instead.
  localStorage.setItem("access_token", "access");
  server["/profiles/current/"] = [[200, { id: "1" }]];
  open(`/auth?next=${encodeURIComponent("/auth?next=/wall")}`);
  await isAt("/chat");
});

it("says when the browser has no room for the session", async () => {
  open();
  await userEvent.fill(field("Логин"), "anna");
  await press("Далее");
  await userEvent.fill(field("Пароль"), "secret");
  // Put in place only after the form is filled, so that just the storing of the session fails.
  const full = vi.spyOn(Storage.prototype, "setItem").mockImplementation(() => {
    throw new DOMException("full", "QuotaExceededError");
  });
  await press("Войти в OVK");
  await isSaid("Браузер не дал запомнить вход: освободите место или разрешите сайту хранить данные");
  // `unstubAllGlobals` doesn't undo a spy; without this, `setItem` would go on throwing in later
  // tests.
  full.mockRestore();
  expect(localStorage.getItem("access_token")).toBeNull();
});

it("creates an account once, also when the sign-in after it fails and the password is changed then", async () => {
  // Registration gets the default 200, the sign-in right after it fails once, and the next one
  // succeeds.
  server["/token/"] = [[500, {}], SIGNED_IN];
  open();
  await userEvent.fill(field("Логин"), "newcomer");
  await press("Далее");
  await userEvent.fill(field("Пароль"), "old");
  await press("Зарегистрируйтесь");
  // Going over to registration keeps the name but empties the password.
  expect([field("Имя пользователя").value, field("Пароль").value]).toEqual(["newcomer", ""]);

  await press("Далее");
  await userEvent.fill(field("Пароль"), "secret");
  expect(button("Создать аккаунт").disabled).toBe(true);
  await press("правила");
  await userEvent.click(await screen.findByRole("button", { name: "Назад" }));
  // Opening the rules and coming back must not count as accepting them.
  expect(screen.getByRole<HTMLInputElement>("checkbox").checked).toBe(false);
  await userEvent.click(screen.getByRole("checkbox"));

  await press("Создать аккаунт");
  // Waits for the failed sign-in to be reported before the password is changed.
  await expect.poll(() => toasts.get()).toHaveLength(1);
  await userEvent.fill(field("Пароль"), "corrected");
  await press("Создать аккаунт");
  await isAt("/onboarding?next=%2Fchat");
  // One registration, two sign-ins: the account already exists with "secret", so the second
  // attempt signs in with that and not with "corrected".
  expect(sent.map(([path, { password }]) => [path, password])).toEqual([
    ["/auth/register/", "secret"],
    ["/token/", "secret"],
    ["/token/", "secret"],
  ]);
  expect(sent[0]?.[1]).toEqual({ username: "newcomer", password: "secret", accept_terms: true });
});

it("sets a new password with the code from the letter and asks for it", async () => {
  open();
  await press("Забыли пароль?");
  await userEvent.fill(await screen.findByLabelText("Ник или почта"), "anna ");
  await press("Отправить код");
  // Only digits count: this makes 12345, one short of six, and the button stays disabled. Typing
  // "x6" adds just the 6, which gives the 123456 sent below.
  await userEvent.fill(await screen.findByLabelText("Код из письма"), "12-34 5");
  await userEvent.fill(field("Новый пароль"), "secret");
  expect(button("Сменить пароль").disabled).toBe(true);
  await userEvent.type(field("Код из письма"), "x6");
  await press("Сменить пароль");
  await hasFocus("Пароль");
  // No request to /token/ follows the reset: the user is led back to the password field and signs
  // in from there.
  expect(sent).toEqual([
    ["/auth/password/forgot/", { login: "anna" }],
    ["/auth/password/reset/", { login: "anna", code: "123456", password: "secret" }],
  ]);
  // The login typed for the reset, without its trailing space, is now the name on the sign-in
  // form.
  expect(button("anna")).toBeTruthy();
});
