/*
 * Turns the details of a live event into the translated sentence that its toast shows. The
 * functions keep no state and show nothing themselves.
 */
import { translate } from "@/platform/i18n";
import type { ChatKind } from "@/server/api/records";
import type { PetEvent } from "./frames";

export function removedChatText(reason: unknown, kind: ChatKind | undefined): string {
  // The two known reasons go before the kind: "removed" gives the group's text even for a channel.
  // Any other reason leaves the choice to the kind, and an unknown kind ends at the text for two
  // people.
  if (reason === "declined") return translate("Собеседник отклонил запрос на переписку");
  if (reason === "removed") return translate("Владелец удалил вас из группы");
  if (kind === "channel") return translate("Владелец удалил этот канал");
  if (kind === "group") return translate("Владелец удалил эту группу");
  return translate("Собеседник удалил этот чат");
}

export const vibeText = (name: string | undefined): string =>
  name ? translate("{name} поднял(а) ваш вайб", { name }) : translate("Кто-то поднял ваш вайб");

/** What happened to the user's pet; null when they did it themselves. */
export function petText({ by, pet, action, reason, chat }: PetEvent, ownId: string): string | null {
  const who = by?.username ?? "";
  const name = pet?.name || translate("ваш питомец");
  if (action === "home") {
    const place = chat?.name || translate("группы");
    if (reason === "admin" && by) {
      return translate("{who} отправил(а) {name} домой из «{chat}»", { who, name, chat: place });
    }
    return pet?.sex === "f"
      ? translate("В «{chat}» стало меньше мест для питомцев — {name} вернулась домой", { name, chat: place })
      : translate("В «{chat}» стало меньше мест для питомцев — {name} вернулся домой", { name, chat: place });
  }
  // Checked only after "home", so a pet's return is told even when `by` is missing or is the user.
  // From here on, any action but "feed" reads as stroking.
  if (!by || String(by.id) === ownId) return null;
  return action === "feed"
    ? translate("{who} покормил(а) питомца — {name}", { who, name })
    : translate("{who} погладил(а) питомца — {name}", { who, name });
}
