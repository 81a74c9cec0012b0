/*
 * Plays a small server through a stubbed fetch, with accounts in a map and a switch that cuts the
 * connection after a sign-up has been recorded. A repeated sign-up must then open the account if
 * the password fits, and report the taken name if it doesn't.
 */
import { afterEach, expect, it, vi } from "vitest";
import { enterAccount } from "./signing-in";

afterEach(() => vi.unstubAllGlobals());

it("finds the account whose sign-up was never answered, but takes no other's", async () => {
  const accounts = new Map([["boris", "his own"]]);
  let isCut = true;
  const stored = new Map<string, string>();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text),
    removeItem: (key: string) => stored.delete(key),
  });
  vi.stubGlobal("fetch", async (url: string, { body }: RequestInit = {}) => {
    if (url.endsWith("/health")) return new Response();
    const { username, password } = JSON.parse(String(body));
    if (url.endsWith("/token/")) {
      const isRight = accounts.get(username) === password;
      return Response.json(isRight ? { access: "a", refresh: "r" } : {}, { status: isRight ? 200 : 401 });
    }
    const isTaken = accounts.has(username);
    if (!isTaken) accounts.set(username, password);
    // Throws after the account was stored, so the server knows a name whose sign-up looks failed
    // to the client.
    if (isCut) throw new TypeError("Failed to fetch");
    return Response.json({ username: ["taken"] }, { status: isTaken ? 400 : 201 });
  });

  const signUp = (login: string) => enterAccount("sign-up", login, "secret", true);
  await expect(signUp("anna")).rejects.toThrow("Нет соединения с сервером");
  isCut = false;
  // Registering again answers 400, but anna's earlier attempt went unanswered, so her password is
  // tried and fits.
  await signUp("anna");
  expect(stored.get("access_token")).toBe("a");

  isCut = true;
  await expect(signUp("boris")).rejects.toThrow("Нет соединения с сервером");
  isCut = false;
  // "secret" isn't boris's password, so the sign-in behind the scenes gets 401. The caller must
  // still see the 400 of the sign-up, which names the real reason.
  await expect(signUp("boris")).rejects.toMatchObject({ status: 400 });
});
