/*
 * Registers accounts, trades a login and password for tokens, renews them, and lets people end
 * sessions on their devices. Ending a session takes three steps in a fixed order: end it in the
 * store, tell the live connections, then close them by session id. Registration guards a name with
 * a set in memory while the account is being created, because creation is asynchronous. Refusals
 * here often use their own body, keyed by field or "detail", and so throw Refusal directly.
 */
import type { DeviceInfo } from "@/server/api/records";
import { type Api, bodyOf, type Caller, callerOf, Refusal, refuse, type Service, textOf } from "../context";
import { isPassword } from "../passwords";
import { accountsOf, createAccount, isSameName, isUsername, NAME_FAULT } from "../profiles";
import { SESSION_ENDED } from "../sessions";

/**
 * The message in passwordFault spells this number out, so the two must change together.
 */
export const SHORTEST_PASSWORD = 6;
const LONGEST_PASSWORD = 1000;

/**
 * Null means the length is acceptable: 5 characters are too few, 6 and 1000 pass, 1001 are too
 * many.
 */
export function passwordFault(password: string): { error: string } | null {
  if (password.length < SHORTEST_PASSWORD) {
    return { error: "Пароль слишком короткий: нужно хотя бы 6 символов" };
  }
  return password.length > LONGEST_PASSWORD ? { error: "Пароль слишком длинный" } : null;
}

/** Ends every session of the caller but this one; gives how many there were. */
export function endOtherSessions({ sessions, live }: Service, caller: Caller): number {
  const others = sessions.ofUser(caller.userId).filter(({ id }) => id !== caller.sessionId);
  for (const session of others) sessions.end(session);
  const ended = new Set(others.map(({ id }) => id));
  // a session without a device has no name that the others could compare with their own
  const notices = caller.deviceId
    ? [{ all_except: caller.deviceId }]
    : others.filter(({ device }) => device !== "").map(({ device }) => ({ device_id: device }));
  // A caller with a device sends one notice that covers the others. Without one, each other
  // session that has a device is named separately, and those without a device get no notice.
  for (const notice of notices) live.tellRevoked(caller.userId, notice);
  // Goes by session id, so it also reaches sessions that no notice could name. It follows the
  // notices because a closed connection could no longer receive one.
  live.closeSessions(ended);
  return others.length;
}

/** Accounts being made: hashing the password takes a moment, in which the same name could come again. */
const takenForNow = new Set<string>();

/** Creating accounts, signing in, and the list of devices. */
export function sessions(api: Api, service: Service): void {
  const accounts = accountsOf(service);

  api.post("/auth/register/", async (c) => {
    const body = await bodyOf(c);
    const login = textOf(body, "username").trim();
    const password = textOf(body, "password");
    if (!isUsername(login)) {
      throw new Refusal(400, { username: [NAME_FAULT.error] });
    }
    const fault = passwordFault(password);
    if (fault) throw new Refusal(400, { password: [fault.error] });
    // The set belongs to the module, so services in one process share it; the folder keeps their
    // names apart. Lower case makes "Anna" and "anna" the same key.
    const key = `${service.store.folder}\n${login.toLowerCase()}`;
    // A new login must differ from other people's profile usernames as well as their logins.
    const isTaken =
      takenForNow.has(key) ||
      accounts.find((other) => isSameName(other.login, login) || isSameName(other.profile.username, login));
    if (isTaken) throw new Refusal(400, { username: ["Это имя уже занято"] });
    // Nothing is awaited between the check and this line, so two requests for one name can't both
    // get through. An await placed between them would break that.
    takenForNow.add(key);
    try {
      const account = await createAccount(service, {
        login,
        password,
        acceptsTerms: body.accept_terms === true,
      });
      return c.json({ id: account.id, username: login }, 201);
    } finally {
      // Released on failure as well, or the name would stay taken until the process restarts.
      // After success the stored account guards it.
      takenForNow.delete(key);
    }
  });

  api.post("/token/", async (c) => {
    const body = await bodyOf(c);
    const login = textOf(body, "username").trim();
    const account = accounts.find((other) => isSameName(other.login, login));
    // An unknown login and a wrong password give the same answer, so the reply doesn't tell which
    // it was.
    if (!account || !(await isPassword(textOf(body, "password"), account.password))) {
      throw new Refusal(401, { detail: "Неверный логин или пароль" });
    }
    // These values come from the client and are cut to length; the cast on platform checks nothing
    // when the code runs.
    const device: Partial<DeviceInfo> = {
      device_id: textOf(body, "device_id").slice(0, 200),
      device_name: textOf(body, "device_name").slice(0, 200),
      platform: textOf(body, "platform").slice(0, 20) as DeviceInfo["platform"],
      app_version: textOf(body, "app_version").slice(0, 50),
    };
    return c.json(service.sessions.open(account.id, device));
  });

  api.post("/token/refresh/", async (c) => {
    const verdict = service.sessions.check(textOf(await bodyOf(c), "refresh"), "refresh");
    // A verdict holds either the reason for refusal or the session, and this test tells the two
    // apart.
    if ("detail" in verdict) throw new Refusal(401, { detail: verdict.detail });
    return c.json({ access: service.sessions.renew(verdict.session) });
  });

  api.get("/account/devices/", (c) => c.json({ devices: service.sessions.list(callerOf(c)) }));

  api.post("/account/devices/revoke-others/", (c) => {
    const caller = callerOf(c);
    // Taken before the others are ended, because this is the session whose tokens are replaced at
    // the end.
    const own = service.sessions.get(caller.sessionId);
    if (!own) throw new Refusal(401, SESSION_ENDED);
    const revoked = endOtherSessions(service, caller);
    return c.json({ revoked, ...service.sessions.replaceTokens(own) });
  });

  api.post("/account/devices/:id/revoke/", (c) => {
    const caller = callerOf(c);
    const device = c.req.param("id");
    // signing out names the own device, which a session opened without one doesn't know
    const session =
      service.sessions.ofDevice(caller.userId, device) ??
      (caller.deviceId === "" ? service.sessions.get(caller.sessionId) : undefined);
    if (!session) refuse(404, "Такого устройства нет");
    service.sessions.end(session);
    service.live.tellRevoked(caller.userId, { device_id: device });
    // The session closed may be the caller's own, which is how signing out works.
    service.live.closeSessions(new Set([session.id]));
    return c.json({});
  });
}
