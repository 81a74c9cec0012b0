import { Music2 } from "lucide-react";
import { type ComponentType, useState } from "react";
import { SettingsRow } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import type { Chat, NotificationSound } from "@/server/api/records";
import { acceptChange } from "@/stores/chats";
import { configure } from "./changing";

export interface SoundPickerProps {
  title: string;
  current: string | null;
  /** null for the ordinary sound. */
  onPick: (sound: NotificationSound | null) => void;
  onClose: () => void;
}

interface GroupSoundProps {
  chat: Chat;
  mayChange: boolean;
  /** Without it the sound is only shown. */
  Picker?: ComponentType<SoundPickerProps>;
}

/** What everybody in the group hears with a new message. */
export function GroupSound({ chat, mayChange, Picker }: GroupSoundProps) {
  const t = useT();
  const [isPicking, setPicking] = useState(false);
  const sound = chat.notify_sound ?? null;
  if (!mayChange || !Picker) {
    return sound && <SettingsRow icon={Music2} label={`${t("Звук группы")}: ${sound.name}`} />;
  }
  const pick = async (next: NotificationSound | null) => {
    setPicking(false);
    acceptChange(chat.id, { notify_sound: next });
    try {
      await configure(chat.id, { notifySoundId: next?.id ?? null });
      toast.success(next ? t("Все участники услышат «{name}»", { name: next.name }) : t("Обычный звук"));
    } catch (error) {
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
        <Picker
          title={t("Звук уведомлений группы")}
          current={sound?.id ?? null}
          onPick={(next) => void pick(next)}
          onClose={() => setPicking(false)}
        />
      )}
    </>
  );
}
