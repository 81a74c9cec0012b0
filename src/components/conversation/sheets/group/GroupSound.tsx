/*
 * Shows the group's notification sound and lets those with the right pick another or return to the
 * usual one. A choice is put into the chat store first and then sent to the server; if that fails,
 * the former sound is put back.
 */
import { Music2 } from "lucide-react";
import { useState } from "react";
import { SettingsRow } from "@/components/kit";
import { SoundPicker } from "@/components/stickers/sounds";
import { useT } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import type { Chat, NotificationSound } from "@/server/api/records";
import { acceptChange } from "@/stores/chats";
import { configure } from "./changing";

interface GroupSoundProps {
  chat: Chat;
  mayChange: boolean;
}

/** What everybody in the group hears with a new message. */
export function GroupSound({ chat, mayChange }: GroupSoundProps) {
  const t = useT();
  const [isPicking, setPicking] = useState(false);
  const sound = chat.notify_sound ?? null;
  // Without the right to change it, the row appears only if a sound is set; the usual one leaves
  // no row at all.
  if (!mayChange) {
    return sound && <SettingsRow icon={Music2} label={`${t("Звук группы")}: ${sound.name}`} />;
  }
  const pick = async (next: NotificationSound | null) => {
    setPicking(false);
    acceptChange(chat.id, { notify_sound: next });
    try {
      // A null id stands for the usual sound.
      await configure(chat.id, { notifySoundId: next?.id ?? null });
      toast.success(next ? t("Все участники услышат «{name}»", { name: next.name }) : t("Обычный звук"));
    } catch (error) {
      // sound still holds the value from the render in which the choice was made, so this restores
      // what was set before it.
      acceptChange(chat.id, { notify_sound: sound });
      toastFailure(error, "Не удалось сохранить");
    }
  };
  return (
    <>
      <SettingsRow
        icon={Music2}
        label={t("Звук уведомлений группы")}
        hint={sound?.name ?? t("Обычный — выбери свой, его услышат все участники")}
        onClick={() => setPicking(true)}
      />
      {isPicking && (
        <SoundPicker
          title={t("Звук уведомлений группы")}
          current={sound?.id ?? null}
          none={t("Обычный звук")}
          onPick={(next) => void pick(next)}
          onClose={() => setPicking(false)}
        />
      )}
    </>
  );
}
