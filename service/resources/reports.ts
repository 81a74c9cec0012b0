/*
 * Stores complaints about a user, message, theme or track in the "reports" collection. The target
 * type picks a finder, and that finder ends the request with 404 when the caller can't reach the
 * target, so a row is written after that check has passed. The first complaint from one person
 * about another user also costs that user one vibe point. Whether it is the first is judged by the
 * rows already stored, so the lookup has to stay ahead of the put.
 */
import { randomUUID } from "node:crypto";
import { findMessage } from "../chatting/posting";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { Library } from "../library";
import { accountsOf } from "../profiles";
import { themeFor } from "./themes";
import { changeVibe } from "./vibe-history";

const REASONS = ["sexual", "violence", "abuse", "spam", "illegal", "copyright", "other"];
const LONGEST_COMMENT = 2000;

interface Report {
  id: string;
  by: string;
  target_type: string;
  target_id: string;
  reason: string;
  comment: string;
  created_at: string;
}

/** What people tell the moderators. Nobody reads it here. */
export function reports(api: Api, service: Service): void {
  const kept = service.store.collection<Report>("reports");
  // Complaints go with the account that made them; those made about a deleted account are left in
  // place by this handler.
  service.on("accountDeleted", (userId) => kept.removeWhere(({ by }) => by === userId));
  const library = new Library(service);

  const findTrack = (userId: string, id: string) => {
    const track = library.tracks.get(id);
    if (!track || !library.hasFound(track, userId)) refuse(404, "Такого трека нет");
  };
  /** Each ends with 404 for what the caller can't see. */
  const finders = new Map<string, (userId: string, id: string) => unknown>([
    ["user", (_, id) => accountsOf(service).get(id) ?? refuse(404, "Такого человека нет")],
    ["message", (userId, id) => findMessage(service, userId, id)],
    ["theme", (userId, id) => themeFor(service, userId, id)],
    ["track", findTrack],
  ]);

  api.post("/reports/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    const target_type = textOf(body, "target_type");
    const target_id = textOf(body, "target_id");
    const reason = textOf(body, "reason");
    const { comment = "" } = body;
    const find = finders.get(target_type);
    if (!find || !REASONS.includes(reason)) return refuse(400, "Такую жалобу не принять");
    if (typeof comment !== "string" || comment.length > LONGEST_COMMENT) {
      return refuse(400, "Слишком длинный комментарий");
    }
    // Called for its refusal alone; the record it returns isn't used.
    find(userId, target_id);
    // The reason plays no part here: a second complaint by the same person about the same target
    // is stored and answered with 201 too, but takes no further point.
    const isFirst = !kept.find((known) => known.by === userId && known.target_id === target_id);
    if (target_type === "user" && target_id !== userId && isFirst) {
      changeVibe(service, target_id, { kind: "report", by: null, points: -1 });
    }
    const { id } = kept.put({
      id: randomUUID(),
      by: userId,
      target_type,
      target_id,
      reason,
      comment,
      created_at: service.now(),
    });
    return c.json({ id }, 201);
  });
}
