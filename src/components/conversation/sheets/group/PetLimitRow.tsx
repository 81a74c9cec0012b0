/*
 * Shows a group's pet limit and, for those who may change it, buttons that lower or raise it by
 * one. Presses go to a PetLimit, which shows the new number at once and saves it through
 * configure; a refused save brings the number back and raises a toast. Changes of the chat record
 * flow into the same object through an effect.
 */
import { Minus, PawPrint, Plus } from "lucide-react";
import { useEffect, useState } from "react";
import { IconButton, SettingsRow } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toastFailure } from "@/platform/toast";
import type { Chat } from "@/server/api/records";
import { configure } from "./changing";
import { FEWEST_PETS, MAX_GROUP_PET_LIMIT, PetLimit } from "./PetLimit";

const USUAL_LIMIT = 3;

/** How many pets may walk in the group at a time. */
export function PetLimitRow({ chat, mayChange }: { chat: Chat; mayChange: boolean }) {
  const t = useT();
  // The default stands in for a missing limit only: a stored 0 stays 0 and is shown as switched
  // off.
  const { id, pet_limit: confirmed = USUAL_LIMIT } = chat;
  // The initializer runs once per mount, so presses and a running save survive renders. The save
  // callback also keeps the first chat id, so a row must be mounted anew for another chat.
  const [limit] = useState(
    () =>
      new PetLimit(
        confirmed,
        (petLimit) => configure(id, { petLimit }),
        (error) => toastFailure(error, "Не получилось"),
      ),
  );
  // PetLimit ignores this while it is saving, so an older record can't overwrite newer presses.
  useEffect(() => limit.accept(confirmed), [limit, confirmed]);
  const shown = useStore(limit.shown);
  return (
    <SettingsRow
      icon={PawPrint}
      label={t("Питомцы в группе")}
      hint={
        shown === 0 ? t("Выключены — позвать питомца сюда нельзя") : t("Одновременно — до {n}", { n: shown })
      }
      trailing={
        mayChange && (
          <span className="flex items-center">
            <IconButton
              label={t("Меньше питомцев")}
              disabled={shown === FEWEST_PETS}
              onClick={() => limit.change(-1)}
            >
              <Minus size={18} />
            </IconButton>
            <span className="figures w-6 text-center font-semibold">{shown}</span>
            <IconButton
              label={t("Больше питомцев")}
              disabled={shown === MAX_GROUP_PET_LIMIT}
              onClick={() => limit.change(1)}
            >
              <Plus size={18} />
            </IconButton>
          </span>
        )
      }
    />
  );
}
