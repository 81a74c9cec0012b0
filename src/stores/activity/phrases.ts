import { translate } from "@/platform/i18n";
import type { ActivityEntry, ActivityKind } from "./store";

/** The first of each list is the plain one and comes up half of the time. */
export const ACTIVITY_PHRASES: Record<ActivityKind, readonly [string, ...string[]]> = {
  typing: [
    "печатает",
    "промахивается по клавиатуре",
    "подбирает слова",
    "стирает и пишет заново",
    "сочиняет поэму",
    "ищет нужную букву",
    "думает над ответом",
    "пишет что-то важное",
    "печатает со скоростью улитки",
    "строчит как из пулемёта",
  ],
  voice: [
    "записывает голосовое",
    "записывает подкаст",
    "разогревает голосовые связки",
    "надиктовывает мемуары",
    "репетирует речь",
    "записывает аудиокнигу",
    "поёт в микрофон",
  ],
  video: [
    "снимает треугольник",
    "снимает короткометражку",
    "ловит ракурс",
    "выставляет свет",
    "снимает кино",
    "репетирует перед камерой",
    "снимает влог",
  ],
};

const DRAWS = 6;

/** Another phrase than the current one, as far as a few draws find one. */
export function pickActivityPhrase(kind: ActivityKind, current?: string): string {
  const [plain, ...playful] = ACTIVITY_PHRASES[kind];
  for (let draw = 0; draw < DRAWS; draw++) {
    const isPlain = Math.random() < 0.5;
    const phrase = isPlain ? plain : (playful[Math.floor(Math.random() * playful.length)] ?? plain);
    if (phrase !== current) return phrase;
  }
  return plain;
}

/** "Борис печатает… и ещё 2" in a group, "печатает…" with one other person; null when nobody does anything. */
export function activityText(entries: readonly ActivityEntry[], isGroup: boolean): string | null {
  const [first] = entries;
  if (!first) return null;
  const phrase = translate(first.phrase);
  const others = entries.length - 1;
  // English phrases are written to follow a name
  const said = isGroup ? phrase : phrase.replace(/^is /, "");
  const who = isGroup && first.username ? `${first.username} ` : "";
  return `${who}${said}…${others > 0 ? ` ${translate("и ещё {n}", { n: others })}` : ""}`;
}
