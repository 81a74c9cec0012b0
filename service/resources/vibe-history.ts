import { randomUUID } from "node:crypto";
import type { VibeHistory, VibeHistoryItem } from "@/server/api/records";
import { faceOf, nameOf, profileOf } from "../chatting/people";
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

/** Points for the user's own actions: the reply to the action tells them already, so no event follows. */
const OWN_DOING: ReadonlyArray<VibeLine["kind"]> = ["idea_vote", "pet_care"];

/** Changes somebody's vibe, says in their history why, and tells them when others raised it. */
export function changeVibe(
  service: Service,
  owner: string,
  change: Omit<VibeLine, "id" | "owner" | "at"> & { at?: string },
): void {
  const account = accountsOf(service).get(owner);
  if (!account) return;
  const vibe = (account.profile.vibe ?? 0) + change.points;
  changeOwn(service, account, { vibe });
  linesOf(service).put({ at: service.now(), ...change, id: randomUUID(), owner });
  if (change.points <= 0 || OWN_DOING.includes(change.kind)) return;
  const from = change.by === null ? undefined : { username: nameOf(service, change.by) };
  service.push([owner], { type: "vibe", from, vibe });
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
        who: by && profileOf(service, by) ? faceOf(service, by) : null,
      })),
    };
    return c.json(history);
  });
}
