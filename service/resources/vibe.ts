/*
 * Serves people's scores: reading one, raising it by a point, adjusting it as an admin, and
 * keeping the levels and the ready-made reasons. The routes check the request and leave the change
 * itself to changeVibe, which alters the profile and writes the history. A record for each pair of
 * people remembers who has raised whom, and stateFor reads it to tell whether the viewer may still
 * vote. After a change the account is fetched again, because the one read earlier may hold the old
 * score.
 */
import { randomUUID } from "node:crypto";
import type { VibeLevel, VibeLevelSettings, VibeReason, VibeState } from "@/server/api/records";
import { tellNews } from "../chatting/news";
import { type Api, bodyOf, callerOf, Refusal, refuse, type Service, textOf } from "../context";
import { accountOf, accountsOf, ownProfile, publicProfile, requireAdmin } from "../profiles";
import type { Account } from "../records";
import { changeVibe } from "./vibe-history";

const LONGEST_REASON = 160;
const LONGEST_NAME = 40;

/** Who has raised whose score: once and for ever. */
interface Raise {
  /** `<whose>/<by whom>` */
  id: string;
  owner: string;
  by: string;
}

/**
 * The whole table is one record under a fixed id, so saving replaces all levels at once.
 */
const levelsOf = (service: Service) =>
  service.store.collection<VibeLevelSettings & { id: string }>("vibe-levels");

export function saveLevels(service: Service, { bar_length, levels }: VibeLevelSettings): VibeLevelSettings {
  levelsOf(service).put({ id: "levels", bar_length, levels });
  return { bar_length, levels };
}

const reasonsOf = (service: Service) => service.store.collection<VibeReason>("vibe-reasons");

export const keepReason = (service: Service, reason: Omit<VibeReason, "id">): VibeReason =>
  reasonsOf(service).put({ id: randomUUID(), ...reason });

/**
 * Refuses numbers sent as strings, fractions, NaN and whole numbers too large to be exact.
 */
const isWhole = (value: unknown): value is number => Number.isSafeInteger(value);

/** Points and what they are for, as both an adjustment and a template have them. */
function readReason(body: Record<string, unknown>, key: "reason" | "name"): Omit<VibeReason, "id"> {
  const { points } = body;
  const name = textOf(body, key).trim();
  // Negative points pass: they take from the score.
  if (!isWhole(points) || points === 0) return refuse(400, "Баллы — целое число, не ноль");
  // Measured after trimming, so a reason of spaces alone is empty.
  if (name === "" || name.length > LONGEST_REASON) refuse(400, "Причина — от 1 до 160 символов");
  return { name, points };
}

function readLevels({ bar_length, levels }: Record<string, unknown>): VibeLevelSettings {
  if (!isWhole(bar_length) || bar_length < 1) return refuse(400, "Длина шкалы — целое число от 1");
  if (!Array.isArray(levels)) return refuse(400, "Недопустимое значение");
  const read = (levels as Array<Partial<VibeLevel> | null>).map((level): VibeLevel => {
    // A null entry becomes an empty object and is refused for its missing name instead of throwing
    // on the destructuring.
    const { min_vibe, name = "", color = "", glow } = level ?? {};
    const trimmed = String(name).trim();
    if (trimmed === "" || trimmed.length > LONGEST_NAME) refuse(400, "Название уровня — от 1 до 40 символов");
    if (!isWhole(min_vibe) || min_vibe < 1) return refuse(400, "Порог уровня — целое число от 1");
    // Six digits in either case: "#A0b1C2" passes, "#fff" doesn't.
    if (!/^#[0-9a-f]{6}$/i.test(String(color))) refuse(400, "Цвет уровня задаётся как #rrggbb");
    return { min_vibe, name: trimmed, color, glow: glow === true };
  });
  // Thresholds 5, 10 and 5 make a set of two for three levels, and are refused.
  if (new Set(read.map(({ min_vibe }) => min_vibe)).size < read.length) {
    refuse(400, "Пороги уровней должны различаться");
  }
  return { bar_length, levels: read };
}

/** The score that people raise for each other, its levels, and what the staff may do to it. */
export function vibe(api: Api, service: Service): void {
  const raises = service.store.collection<Raise>("vibe-raises");
  // Clears both the raises that the person got and those that they gave.
  service.on("accountDeleted", (userId) =>
    raises.removeWhere(({ owner, by }) => owner === userId || by === userId),
  );

  const find = (id: string): Account => accountsOf(service).get(id) ?? refuse(404, "Такого человека нет");

  // What one person may see and do with another's score. One's own score and a bot's can't be
  // raised, and a score not yet set counts as 0.
  const stateFor = (owner: Account, viewer: Account): VibeState => {
    const isOwn = owner.id === viewer.id;
    const { vibe = 0 } = isOwn ? ownProfile(service, owner) : publicProfile(service, owner);
    // The order matters: first whose score, then who raised it. Turned round, it would find the
    // vote in the other direction.
    const voted = raises.get(`${owner.id}/${viewer.id}`) !== undefined;
    return {
      vibe,
      voted,
      can_vote: !voted && !isOwn && !owner.profile.is_bot,
      can_adjust: viewer.profile.is_admin === true,
    };
  };

  api.get("/vibe/:id/", (c) => {
    const viewer = accountOf(service, callerOf(c));
    return c.json(stateFor(find(c.req.param("id")), viewer));
  });

  api.post("/vibe/:id/", async (c) => {
    const viewer = accountOf(service, callerOf(c));
    // Read before the state is worked out: from the check to raises.put nothing awaits, so two
    // requests at once can't both pass.
    const { anonymous } = await bodyOf(c);
    const owner = find(c.req.param("id"));
    const state = stateFor(owner, viewer);
    // The refusal carries the current state too, so the client can correct what it shows.
    if (!state.can_vote) {
      throw new Refusal(409, {
        error: state.voted ? "Вы уже подняли вайб этому человеку" : "Здесь вайб не поднять",
        ...state,
      });
    }
    raises.put({ id: `${owner.id}/${viewer.id}`, owner: owner.id, by: viewer.id });
    // Only the history line goes without a name. The raise above keeps the voter, so an anonymous
    // vote also counts just once.
    changeVibe(service, owner.id, { kind: "profile", by: anonymous === true ? null : viewer.id, points: 1 });
    return c.json({ vibe: stateFor(find(owner.id), viewer).vibe });
  });

  api.post("/vibe/:id/adjust/", async (c) => {
    const viewer = accountOf(service, callerOf(c));
    requireAdmin(service, callerOf(c));
    const owner = find(c.req.param("id"));
    const { name: reason, points } = readReason(await bodyOf(c), "reason");
    // No raise is recorded, so an adjustment uses up nobody's vote, and the history gets no name
    // for it.
    changeVibe(service, owner.id, { kind: "admin", by: null, points, reason });
    // the notice of a changed score can only speak of a rise
    if (points < 0) await tellNews(service, owner.id, `Снято баллов вайба: ${-points}. Причина: ${reason}`);
    return c.json({ vibe: stateFor(find(owner.id), viewer).vibe });
  });

  api.get("/vibe-levels/", (c) => {
    callerOf(c);
    // Until levels are first saved, the bar is ten long and has none.
    const { bar_length = 10, levels = [] } = levelsOf(service).get("levels") ?? {};
    return c.json({ bar_length, levels } satisfies VibeLevelSettings);
  });

  api.put("/vibe-levels/", async (c) => {
    requireAdmin(service, callerOf(c));
    return c.json(saveLevels(service, readLevels(await bodyOf(c))));
  });

  // One handler for three methods: a change comes first, and the answer is then the list as it
  // stands after it.
  api.on(["GET", "POST", "DELETE"], "/vibe-reasons/", async (c) => {
    requireAdmin(service, callerOf(c));
    if (c.req.method === "POST") keepReason(service, readReason(await bodyOf(c), "name"));
    if (c.req.method === "DELETE") reasonsOf(service).remove(textOf(await bodyOf(c), "id"));
    return c.json({ items: reasonsOf(service).all() });
  });
}
