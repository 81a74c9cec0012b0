/*
 * Shows profiles and lets people change their own. Whichever way a person is looked up, the owner
 * gets the full own view and others the public one. A change compares how the online state shows
 * before and after, and tells the people the caller knows when it differs.
 */
import { acquaintancesOf } from "../chatting/rooms";
import { type Api, bodyOf, callerOf, refuse, type Service } from "../context";
import {
  accountOf,
  accountsOf,
  changeProfile,
  isSameName,
  ownProfile,
  publicProfile,
  showsOnline,
} from "../profiles";
import type { Account } from "../records";

/** The own profile, and other people's by id or nickname. */
export function profiles(api: Api, service: Service): void {
  const accounts = accountsOf(service);

  api.get("/profiles/current/", (c) => c.json(ownProfile(service, accountOf(service, callerOf(c)))));

  // Both lookups end here, so an unknown id and an unknown nickname get the same 404, and looking
  // oneself up by either gives the own profile.
  const seenBy = (userId: string, account: Account | undefined) => {
    if (!account) refuse(404, "Такого человека в OVK нет");
    return account.id === userId ? ownProfile(service, account) : publicProfile(service, account);
  };

  api.get("/profiles/by-username/:name/", (c) => {
    const name = c.req.param("name");
    const account = accounts.find(({ profile }) => isSameName(profile.username, name));
    return c.json(seenBy(callerOf(c).userId, account));
  });

  api.get("/profiles/:id/", (c) => c.json(seenBy(callerOf(c).userId, accounts.get(c.req.param("id")))));

  api.patch("/profiles/:id/", async (c) => {
    const caller = callerOf(c);
    if (c.req.param("id") !== caller.userId) refuse(403, "Менять можно только свой профиль");
    const body = await bodyOf(c);
    // read after the wait: another change may have come in meanwhile
    const before = accountOf(service, caller);
    // Has to be taken before changeProfile, as it is the state others have seen so far.
    const wasSeen = showsOnline(service, before.profile);
    const changed = changeProfile(service, before, body);
    const online = showsOnline(service, changed.profile);
    // Told just when the visible state flips, for instance when a change to the profile hides it.
    // Other edits push nothing.
    if (online !== wasSeen) {
      service.push(acquaintancesOf(service, caller.userId), {
        type: "presence",
        profile_id: caller.userId,
        online,
      });
    }
    return c.json(ownProfile(service, changed));
  });
}
