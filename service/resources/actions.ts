/*
 * Serves the list of actions and lets administrators create and change them. Both writing routes
 * lead through `save`, which lays the accepted fields of a request over a known or fresh action,
 * has gaps in English and Korean filled from the Russian texts, and stores the result.
 */
import { randomUUID } from "node:crypto";
import type { Action } from "@/server/api/records";
import { actionsOf, type KeptAction, offeredActions, sortActions } from "../actions";
import { type Api, bodyOf, callerOf, refuse, type Service } from "../context";
import { requireAdmin } from "../profiles";
import { translateText } from "../translator";

/**
 * `id` and `order` are neither here nor among the flags, so a request that sends them changes
 * nothing about them.
 */
const TEXTS = [
  ..."emoji name name_en name_ko verb fx phrase_en phrase_ko phrase_ru_self phrase_en_self".split(" "),
  ..."phrase_ko_self phrase_ru_you phrase_en_you phrase_ko_you".split(" "),
] as Array<keyof Action>;
const FLAGS = ["solo", "is_active", "premium", "adult"] as const satisfies ReadonlyArray<keyof Action>;
const LONGEST_TEXT = 300;
const ORDER_OF_NEW = 100;

/** Social actions: everybody sends them, administrators write them. */
export function actions(api: Api, service: Service): void {
  api.get("/actions/", (c) => {
    const caller = callerOf(c);
    // `all` also brings actions that aren't offered, such as inactive ones, so it takes an
    // administrator.
    if (!c.req.query("all")) return c.json({ actions: offeredActions(service, caller.userId) });
    requireAdmin(service, caller);
    return c.json({ actions: sortActions(actionsOf(service).all()) });
  });

  // A field of the wrong type is skipped, not refused, and keeps its known value. Name and verb
  // are checked after trimming and merging: a verb of blanks is refused, while a PATCH without
  // either passes with the old ones.
  const save = (known: KeptAction, body: Record<string, unknown>): KeptAction => {
    const texts = TEXTS.filter((key) => typeof body[key] === "string").map((key) => [
      key,
      String(body[key]).trim().slice(0, LONGEST_TEXT),
    ]);
    const flags = FLAGS.filter((key) => typeof body[key] === "boolean").map((key) => [key, body[key]]);
    const action: KeptAction = { ...known, ...Object.fromEntries([...texts, ...flags]) };
    if (!action.name || !action.verb) refuse(400, "Нужны название и глагол");
    return actionsOf(service).put(withTranslations(action));
  };

  api.post("/actions/", async (c) => {
    requireAdmin(service, callerOf(c));
    const fresh = { id: randomUUID(), order: ORDER_OF_NEW, emoji: "", name: "", verb: "" };
    return c.json(save(fresh, await bodyOf(c)), 201);
  });

  api.patch("/actions/:id/", async (c) => {
    requireAdmin(service, callerOf(c));
    // `refuse` throws, so `known` is an action from here on.
    const known = actionsOf(service).get(c.req.param("id")) ?? refuse(404, "Такого действия больше нет");
    return c.json(save(known, await bodyOf(c)));
  });
}

/** Fills what nobody wrote in the other languages. */
export function withTranslations(action: KeptAction): KeptAction {
  // The verb "вижу" gives the phrase "{who} вижу {whom}"; a solo action has no {whom}.
  const sources = {
    name: action.name,
    phrase: `{who} ${action.verb}${action.solo ? "" : " {whom}"}`,
    phrase_self: action.phrase_ru_self,
    phrase_you: action.phrase_ru_you,
  };
  const filled: Record<string, string> = {};
  for (const language of ["en", "ko"]) {
    for (const [source, text] of Object.entries(sources)) {
      // The language goes in after the first word: `name` becomes `name_en`, `phrase_self` becomes
      // `phrase_ko_self`.
      const key = source.replace(/^(name|phrase)/, `$1_${language}`) as keyof Action;
      // A text that is already there stays; sent as blanks, it is translated anew.
      if (text && !action[key]) filled[key] = translateText(text, language, "ru");
    }
  }
  return { ...action, ...filled };
}
