/*
 * Answers searches for people and keeps the records of who has blocked whom. Both search routes
 * share one lookup that filters, ranks and cuts the accounts, and they differ in the shape they
 * give a hit. A block is stored under an id made of both people, and it goes when either account
 * is deleted.
 */
import type { PersonHit } from "@/server/api/records";
import { blocks, personOf } from "../chatting/people";
import { sharesRoom } from "../chatting/rooms";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { accountsOf, publicProfile } from "../profiles";
import type { Account } from "../records";

const HITS = 50;

/** Finding people, and keeping some of them away. */
export function people(api: Api, service: Service): void {
  const accounts = accountsOf(service);

  /** Names that begin with the text come first. People who hide from the search are found by those they know. */
  const find = (userId: string, query: string): Account[] => {
    const wanted = query.trim().replace(/^@/, "").toLowerCase();
    if (!wanted) return [];
    const placeOf = ({ profile }: Account) => profile.username.toLowerCase().indexOf(wanted);
    // Misses (-1) are filtered out first, so the sign is 0 for a name that begins with the text
    // and 1 for a later match: for "an", "anna" gives 0 and "diana" gives 1. The cut comes after
    // the sorting, so it drops the lowest ranked.
    return accounts
      .filter(
        (account) =>
          account.id !== userId &&
          placeOf(account) >= 0 &&
          (!account.profile.hide_from_search || sharesRoom(service, userId, account.id)),
      )
      .sort(
        (a, b) =>
          Math.sign(placeOf(a)) - Math.sign(placeOf(b)) ||
          a.profile.username.localeCompare(b.profile.username, "ru"),
      )
      .slice(0, HITS);
  };

  api.get("/people/search/", (c) => {
    const hits = find(callerOf(c).userId, c.req.query("q") ?? "").map((account): PersonHit => {
      const { id, username, avatar_url, is_bot, aura_color, aura_text } = personOf(service, account);
      return { id, username, avatar_url, bio: account.profile.bio ?? "", is_bot, aura_color, aura_text };
    });
    return c.json(hits);
  });

  api.get("/profiles/", (c) =>
    c.json(
      find(callerOf(c).userId, c.req.query("search") ?? "").map((account) => publicProfile(service, account)),
    ),
  );

  api.get("/blocks/", (c) => {
    const { userId } = callerOf(c);
    const blocked = blocks(service)
      .filter(({ by }) => by === userId)
      .flatMap(({ whom }) => accounts.get(whom) ?? [])
      .map((account) => personOf(service, account));
    return c.json({ blocked });
  });

  api.post("/blocks/", async (c) => {
    const { userId } = callerOf(c);
    const whom = textOf(await bodyOf(c), "profile_id");
    if (!accounts.get(whom) || whom === userId) refuse(404, "Такого человека нет");
    // The DELETE route rebuilds this same id from the caller and profile_id, so both must keep the
    // format.
    blocks(service).put({ id: `${userId}/${whom}`, by: userId, whom });
    return c.json({});
  });

  api.delete("/blocks/", async (c) => {
    const { userId } = callerOf(c);
    blocks(service).remove(`${userId}/${textOf(await bodyOf(c), "profile_id")}`);
    return c.json({});
  });

  service.on("accountDeleted", (userId) =>
    blocks(service).removeWhere(({ by, whom }) => by === userId || whom === userId),
  );
}
