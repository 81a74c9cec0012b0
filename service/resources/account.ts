/*
 * Lets people accept the terms, bind a recovery address, replace a forgotten password and delete
 * their account. Binding and resetting take two requests each: the first has a code sent for a
 * purpose, "bind" or "reset", and the second hands it back to `spendCode` under the same user and
 * purpose. Only a verified address counts: no other kind keeps somebody else from binding it,
 * finds an account or receives a reset letter.
 */
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { Limit } from "../limit";
import { hashPassword, isPassword } from "../passwords";
import { accountOf, accountsOf, changeOwn, isSameName } from "../profiles";
import type { Account } from "../records";
import { endOtherSessions, passwordFault } from "./sessions";

const MINUTE_MS = 60_000;
/** Plain on purpose: only the letter proves that an address exists. */
const ADDRESS = /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/;

/** Terms, the recovery address, a forgotten password, and the end of an account. */
export function account(api: Api, service: Service): void {
  const accounts = accountsOf(service);
  // Asked with a user id when binding and with "forgot" and the login when resetting, so the two
  // are counted under different keys.
  const letters = new Limit(service, 5, MINUTE_MS);
  const guesses = new Limit(service, 20, MINUTE_MS);

  // Leaves out the user's own account, so they can confirm the same address again, and addresses
  // that were never confirmed.
  const isBoundElsewhere = (address: string, userId: string) =>
    accounts.find(
      ({ id, profile }) =>
        id !== userId && profile.email_verified === true && isSameName(profile.email ?? "", address),
    ) !== undefined;

  api.post("/account/accept-terms/", (c) => {
    const own = accountOf(service, callerOf(c));
    // The first acceptance stands: a repeated request gets the old time back.
    const terms_accepted_at = own.profile.terms_accepted_at ?? service.now();
    changeOwn(service, own, { terms_accepted_at });
    return c.json({ terms_accepted_at });
  });

  api.post("/account/email/", async (c) => {
    const { userId } = callerOf(c);
    const email = textOf(await bodyOf(c), "email").trim();
    // The part after the @ needs a dot with something on both sides: "b.c" passes there, "b" and
    // "b..c" don't. Both checks come before the limit is asked, so a mistyped address doesn't
    // count against it.
    if (email.length > 254 || !ADDRESS.test(email)) refuse(400, "Проверьте адрес почты");
    if (isBoundElsewhere(email, userId)) refuse(400, "Эта почта привязана к другому аккаунту");
    if (!letters.allows(userId)) refuse(429, "Слишком много писем — подождите минуту");
    service.mail.sendCode(userId, "bind", email);
    return c.json({ email });
  });

  api.post("/account/email/confirm/", async (c) => {
    const own = accountOf(service, callerOf(c));
    const email = service.mail.spendCode(own.id, "bind", textOf(await bodyOf(c), "code").trim());
    // somebody else may have confirmed the address while the letter was on its way
    if (email === null || isBoundElsewhere(email, own.id)) refuse(400, "Неверный код");
    changeOwn(service, own, { email, email_verified: true });
    return c.json({ email, email_verified: true });
  });

  api.delete("/account/email/", (c) => {
    const unbound = { email: "", email_verified: false };
    changeOwn(service, accountOf(service, callerOf(c)), unbound);
    return c.json(unbound);
  });

  // The order decides when names collide: a login wins over somebody else's username, and that
  // over an address. Both password routes look people up here, so the letter and the code concern
  // the same account.
  const findByAnyName = (name: string): Account | undefined =>
    accounts.find(({ login }) => isSameName(login, name)) ??
    accounts.find(({ profile }) => isSameName(profile.username, name)) ??
    accounts.find(({ profile }) => profile.email_verified === true && isSameName(profile.email ?? "", name));

  api.post("/auth/password/forgot/", async (c) => {
    const login = textOf(await bodyOf(c), "login").trim();
    // Asked before the lookup, so a 429 says nothing about whether the account exists.
    if (!letters.allows(`forgot ${login.toLowerCase()}`))
      refuse(429, "Слишком много писем — подождите минуту");
    const found = findByAnyName(login);
    if (found?.profile.email_verified && found.profile.email) {
      service.mail.sendCode(found.id, "reset", found.profile.email);
    }
    // The same answer whether or not a letter went out.
    return c.json({});
  });

  api.post("/auth/password/reset/", async (c) => {
    const body = await bodyOf(c);
    const login = textOf(body, "login").trim();
    const password = textOf(body, "password");
    // Comes before `spendCode`, so a refused password doesn't cost the user their code.
    const fault = passwordFault(password);
    if (fault) refuse(400, fault.error);
    // Past the limit the lookup is skipped, and even the right code gets the ordinary refusal.
    const found = guesses.allows(`reset ${login.toLowerCase()}`) ? findByAnyName(login) : undefined;
    if (!found || service.mail.spendCode(found.id, "reset", textOf(body, "code").trim()) === null) {
      // one text for a wrong code, an old one and an unknown name: it must not tell who has an account
      refuse(400, "Код неверный или устарел");
    }
    accounts.patch(found.id, { password: await hashPassword(password, service.settings.passwordCost) });
    return c.json({});
  });

  api.post("/account/delete/", async (c) => {
    const caller = callerOf(c);
    const own = accountOf(service, caller);
    if (!(await isPassword(textOf(await bodyOf(c), "password"), own.password)))
      refuse(400, "Неверный пароль");
    endOtherSessions(service, caller);
    accounts.remove(own.id);
    // Bug reports and calls, among others, clean up after the user on this event.
    service.tell("accountDeleted", own.id);
    service.sessions.removeUser(own.id);
    service.mail.removeUser(own.id);
    service.files.removeOf(own.id);
    service.live.cut(own.id);
    return c.body(null, 204);
  });
}
