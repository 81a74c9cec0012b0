/*
 * Shows whether the pet is in a chat or at home, with a button that sends it home and a row that
 * deletes it for good. Both actions go through the `ShownPet` in `state`, which asks the server
 * and then publishes the new state to its readers.
 */
import { House } from "lucide-react";
import { askConfirm, Button, SettingsCard, SettingsRow, useBusy } from "@/components/kit";
import { translate, useT } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import type { Pet } from "@/server/api/records";
import { bySex } from "@/stores/pet-packs";
import type { ShownPet } from "./ShownPet";

interface WhereaboutsProps {
  pet: Pet;
  name: string;
  /**
   * Must belong to the user's own pet: `save` and `delete` change that one, whatever profile the
   * state was made for.
   */
  state: ShownPet;
}

/** Where the pet is, and whether it stays. */
export function Whereabouts({ pet: { sex, chat_id, chat }, name, state }: WhereaboutsProps) {
  const t = useT();
  const [isLeaving, run] = useBusy();
  // Uses `save`, not `restyle`, so the pet counts as home only once the server has agreed. A
  // refusal skips the toast and rejects into `run`.
  const sendHome = async () => {
    await state.save({ chat_id: null });
    toast.success(translate(bySex(sex, "{name} ушёл домой", "{name} ушла домой"), { name }));
  };
  const remove = async () => {
    const question = t("{name} будет скучать по вам. Удалить питомца насовсем?", { name });
    if (!(await askConfirm(question, { ok: t("Удалить"), danger: true }))) return;
    // Caught here because the row drops the promise with `void`, so a failure would otherwise go
    // unhandled.
    try {
      await state.delete();
      const text = bySex(sex, "{name} ушёл. Мы тоже будем скучать", "{name} ушла. Мы тоже будем скучать");
      toast.success(translate(text, { name }));
    } catch (error) {
      toastFailure(error, "Не получилось");
    }
  };
  return (
    <SettingsCard>
      {chat_id ? (
        <SettingsRow
          label={t("Сейчас в чате: {title}", { title: chat?.title || t("Чат") })}
          hint={t("Его видят все в этом чате — спит на сообщениях, царапает их, если голоден")}
          trailing={
            <Button variant="secondary" size="small" disabled={isLeaving} onClick={() => void run(sendHome)}>
              <House size={15} />
              {t("Домой")}
            </Button>
          }
        />
      ) : (
        <SettingsRow label={t("Сейчас дома")} hint={t("Позвать в чат — в меню чата: «Позвать питомца»")} />
      )}
      <SettingsRow danger label={t("Удалить питомца")} onClick={() => void remove()} trailing={null} />
    </SettingsCard>
  );
}
