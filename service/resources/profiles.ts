import { type Api, bodyOf, callerOf, Refusal, refuse, type Service } from "../context";
import { accountsOf, changeProfile, isSameName, ownProfile, publicProfile } from "../profiles";
import type { Account } from "../records";
import { SESSION_ENDED } from "../sessions";

/** The own profile, and other people's by id or nickname. */
export function profiles(api: Api, service: Service): void {
  const accounts = accountsOf(service);

  api.get("/profiles/current/", (c) => {
    const account = accounts.get(callerOf(c).userId);
    if (!account) throw new Refusal(401, { detail: SESSION_ENDED });
    return c.json(ownProfile(service, account));
  });

  const seenBy = (userId: string, account: Account | undefined) => {
    if (!account) refuse(404, "Такого пользователя нет");
    return account.id === userId ? ownProfile(service, account) : publicProfile(service, account);
  };

  api.get("/profiles/by-username/:name/", (c) => {
    const name = c.req.param("name");
    const account = accounts.find(({ profile }) => isSameName(profile.username, name));
    return c.json(seenBy(callerOf(c).userId, account));
  });

  api.get("/profiles/:id/", (c) => c.json(seenBy(callerOf(c).userId, accounts.get(c.req.param("id")))));

  api.patch("/profiles/:id/", async (c) => {
    const { userId } = callerOf(c);
    const account = accounts.get(userId);
    if (c.req.param("id") !== userId || !account) refuse(403, "Менять можно только свой профиль");
    return c.json(ownProfile(service, changeProfile(service, account, await bodyOf(c))));
  });
}
