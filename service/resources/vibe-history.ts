import { randomUUID } from "node:crypto";
import type { VibeHistory, VibeHistoryItem } from "@/server/api/records";
import { profileOf, senderOf } from "../chatting/people";
import { type Api, callerOf, type Service } from "../context";
import { accountOf, accountsOf, changeOwn } from "../profiles";
import type { Collection } from "../store";

interface VibeLine extends Omit<VibeHistoryItem, "who"> {
  id: string;
  owner: string;
  /** Null when it was done without a name. */
  by: string | null;
}

const linesOf = (service: Service): Collection<VibeLine> =>
  service.store.collection<VibeLine>("vibe-history");

/** Changes somebody's vibe, and says in their history why. */
export function changeVibe(
  service: Service,
  owner: string,
  change: Omit<VibeLine, "id" | "owner" | "at">,
): void {
  const account = accountsOf(service).get(owner);
  if (!account) return;
  changeOwn(service, account, { vibe: (account.profile.vibe ?? 0) + change.points });
  linesOf(service).put({ ...change, id: randomUUID(), owner, at: service.now() });
}

export function vibeHistory(api: Api, service: Service): void {
  const lines = linesOf(service);
  service.on("accountDeleted", (userId) => lines.removeWhere(({ owner }) => owner === userId));

  api.get("/vibe/history/", (c) => {
    const { id: userId, profile } = accountOf(service, callerOf(c));
    const items = lines.filter(({ owner }) => owner === userId).reverse();
    const history: VibeHistory = {
      vibe: profile.vibe ?? 0,
      silent: profile.notify_silent === true,
      items: items.map(({ id: _, owner: __, by, ...item }) => ({
        ...item,
        who: by && profileOf(service, by) ? whoOf(service, by) : null,
      })),
    };
    return c.json(history);
  });
}

function whoOf(service: Service, userId: string): VibeHistoryItem["who"] {
  const { id, username = "", avatar_url } = senderOf(service, userId);
  return { id, username, avatar_url };
}
