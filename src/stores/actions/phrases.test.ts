/*
 * Pins how a verb phrase becomes a sentence for its sender, for the person meant and for others.
 * The first table checks the two Russian builders on the bare verb, the second checks which stored
 * phrase or fallback wins.
 */
import { expect, it } from "vitest";
import type { Language } from "@/platform/i18n";
import type { Action } from "@/server/api/records";
import { type ActionView, actionPhrase, russianAddresseePhrase, russianSelfPhrase } from "./phrases";

// Outer spaces go, but a trailing comma is dropped only for the lookup of the preposition and
// stays in the sentence. In the last row "на" opens the phrase, so it decides nothing.
it.each([
  ["подмигивает", "Вы подмигиваете {whom}", "Вам подмигивает {who}"],
  ["улыбается", "Вы улыбаетесь {whom}", "Вам улыбается {who}"],
  ["обнял", "Вы обняли {whom}", "Вам обнял {who}"],
  ["поёт", "Вы поёте {whom}", "Вам поёт {who}"],
  ["смотрит на", "Вы смотрите на {whom}", "{who} смотрит на вас"],
  [" идёт гулять с, ", "Вы идёте гулять с, {whom}", "{who} идёт гулять с, вами"],
  ["на всё согласен", "Вы на всё согласен {whom}", "Вам на всё согласен {who}"],
])("%j reads differently for its sender and for who is meant", (verb, self, you) => {
  expect([russianSelfPhrase(verb), russianAddresseePhrase(verb)]).toEqual([self, you]);
});

const wink: Action = {
  emoji: "😉",
  name: "Подмигнуть",
  verb: "подмигивает",
  phrase_en: "{who} winks at {whom}",
  phrase_en_self: " ",
  phrase_ru_you: "Вас заметил {who}",
};

// A blank own phrase counts as none, hence English "self" falls to phrase_en, and with that null
// too, to the bare verb.
it.each<[Language, ActionView, Partial<Action>, string]>([
  ["ru", "third", { phrase_en: "x" }, "{who} подмигивает {whom}"],
  ["ru", "you", {}, "Вас заметил {who}"],
  ["ru", "you", { solo: true }, "{who} подмигивает"],
  ["ru", "self", { solo: true }, "Вы подмигиваете"],
  ["en", "self", {}, "{who} winks at {whom}"],
  ["en", "self", { phrase_en: null }, "{who} подмигивает {whom}"],
  ["ko", "you", { phrase_ko_you: "{who}님이 윙크해요" }, "{who}님이 윙크해요"],
])("in %s, for %s, with %j", (language, view, changes, phrase) => {
  expect(actionPhrase({ ...wink, ...changes }, language, view)).toBe(phrase);
});
