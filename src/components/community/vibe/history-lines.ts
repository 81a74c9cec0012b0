/*
 * Turns one entry of the score's history into what its line shows: a sentence, an icon with a
 * tone, the points and the time. The functions are independent of each other and keep no state
 * here. The sentence and the icon both depend on the entry's kind, so a new kind needs a look at
 * both; until then it gets an empty sentence and the plain person icon.
 */
import { Flag, Image, Lightbulb, type LucideIcon, PawPrint, ShieldCheck, User } from "lucide-react";
import { cachedDateFormat, dayFirstLocale } from "@/platform/dates";
import { translate } from "@/platform/i18n";
import type { VibeHistoryItem } from "@/server/api/records";

/**
 * Without `who` the pet is the user's own. Whatever action isn't "feed" reads as petting.
 */
function careText({ who, pet, action }: VibeHistoryItem): string {
  const values = { name: who?.username ?? "", pet: pet || translate("питомца") };
  if (action === "feed") {
    return who
      ? translate("Вы покормили питомца {name} — {pet}", values)
      : translate("Вы покормили своего питомца — {pet}", values);
  }
  return who
    ? translate("Вы погладили питомца {name} — {pet}", values)
    : translate("Вы погладили своего питомца — {pet}", values);
}

/** What happened, in a sentence; empty for a kind that is newer than this client. */
export function lineText(item: VibeHistoryItem): string {
  const { kind, who, points, reason } = item;
  const name = who?.username ?? "";
  switch (kind) {
    case "profile":
      return who ? translate("{name} поднял(а) ваш вайб", { name }) : translate("Кто-то поднял ваш вайб");
    case "saved":
      return who
        ? translate("{name} лайкнул(а) вашу сохранёнку", { name })
        : translate("Лайк вашей сохранёнки");
    case "idea_like":
      return translate("Лайк вашей идеи");
    case "idea_vote":
      return translate("Вы проголосовали за идею");
    case "report":
      return translate("Жалоба на вас");
    case "playlist_like":
      return who ? translate("{name} лайкнул(а) ваш плейлист", { name }) : translate("Лайк вашего плейлиста");
    case "admin":
      // A written reason takes the place of the stock sentence; an empty one falls through to it,
      // as null does.
      return reason || translate(points > 0 ? "Начисление от команды OVK" : "Снятие баллов командой OVK");
    case "pet_care":
      return careText(item);
    default:
      return "";
  }
}

/**
 * Partial, so that a lookup can come out undefined and lineMark has to supply its own fallback.
 */
const ICONS: Partial<Record<string, LucideIcon>> = {
  report: Flag,
  saved: Image,
  admin: ShieldCheck,
  pet_care: PawPrint,
};

/** For a line without a person: its picture, and whether it is good or bad news. */
export function lineMark({ kind, points }: VibeHistoryItem): {
  icon: LucideIcon;
  tone: "bad" | "good" | "plain";
} {
  const isBad = kind === "report" || (kind === "admin" && points < 0);
  // The prefix covers both idea kinds, so they need no entries in the table.
  const icon = kind.startsWith("idea") ? Lightbulb : (ICONS[kind] ?? User);
  return { icon, tone: isBad ? "bad" : kind === "admin" ? "good" : "plain" };
}

/** With a true minus sign. */
export const pointsText = (points: number): string => (points > 0 ? `+${points}` : `−${Math.abs(points)}`);

export function lineTime(at: string, now = new Date()): string {
  // Both years are read in the local time zone, so around New Year the answer follows the user's
  // own calendar.
  const isThisYear = new Date(at).getFullYear() === now.getFullYear();
  return cachedDateFormat(
    dayFirstLocale(),
    {
      day: "numeric",
      month: "short",
      ...(!isThisYear && { year: "numeric" }),
      hour: "2-digit",
      minute: "2-digit",
    },
    isThisYear ? "vibe" : "vibe-year",
    at,
  );
}
