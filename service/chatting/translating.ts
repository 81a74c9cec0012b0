import type { Service } from "../context";
import { languageOf, translateText } from "../translator";
import { profileOf } from "./people";
import { memberOf, othersIn, type Room } from "./rooms";

export const languageOfPerson = (service: Service, userId: string): string =>
  profileOf(service, userId)?.language || "ru";

/** The switches of one chat, or what the person usually wants. */
export function translationChoices(service: Service, room: Room, userId: string) {
  const profile = profileOf(service, userId);
  const member = memberOf(room, userId);
  return {
    translate_out: member.translate_out ?? profile?.translate_out_default ?? false,
    translate_in: member.translate_in ?? profile?.translate_in_default ?? false,
  };
}

/** A text in the languages of those who read it, as far as they or its author asked for that. */
export function wantedTranslations(
  service: Service,
  room: Room,
  authorId: string,
  text: string,
): Record<string, string> {
  if (!text || (room.kind !== "direct" && room.kind !== "group")) return {};
  const isSentOut = translationChoices(service, room, authorId).translate_out;
  const from = languageOf(text, [languageOfPerson(service, authorId)]);
  const languages = othersIn(room, authorId)
    .filter((id) => isSentOut || translationChoices(service, room, id).translate_in)
    .map((id) => languageOfPerson(service, id))
    .filter((language) => language !== from);
  return Object.fromEntries(languages.map((language) => [language, translateText(text, language, from)]));
}
