/*
 * Lays out the switches and pickers for message sounds, the ringtone and reminders. The sending
 * sound uses the settings store and shows at once, while the other cards need the user's profile
 * record and appear when it is there. The incoming sound, the own sound and the reminder rows
 * write with changeSetting, and the cards get their values back as props from the record read at
 * the top. The pets switch goes to a store of its own instead.
 */
import { useState } from "react";
import { useNavigate } from "react-router";
import { useFreshRecord } from "@/components/account/profile";
import { SettingsCard, SettingsPage, SettingsRow, SettingsSwitch } from "@/components/kit";
import { SoundPicker } from "@/components/stickers/sounds";
import { isPhoneApp } from "@/platform/host";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import type { NotificationSound, ProfileRecord } from "@/server/api/records";
import { setPetsHidden, usePetsHidden } from "@/stores/pets";
import { changeSetting, useOwnProfile } from "@/stores/profile";
import { useSetting, writeSetting } from "@/stores/settings";
import { Ringtone } from "./Ringtone";

/** What sounds and reminds: here, at the others', and on the phone. */
export default function ProfileNotifications() {
  const t = useT();
  const playsSending = useSetting("sfx_send");
  const profile = useOwnProfile();
  useFreshRecord({ withLanguage: true });
  return (
    <SettingsPage title={t("Уведомления")} className="gap-3">
      <SettingsCard>
        <SettingsSwitch
          label={t("Звук отправки сообщений")}
          hint={t("Звук при нажатии кнопки отправки. Выключите — сообщения будут уходить без звука")}
          checked={playsSending}
          onCheckedChange={(isOn) => writeSetting("sfx_send", isOn)}
        />
      </SettingsCard>
      {profile && (
        <>
          <IncomingSound isSilent={profile.notify_silent === true} />
          {/* phone apps ring with the system's own sound */}
          {!isPhoneApp() && <Ringtone choice={profile.ringtone ?? ""} />}
          <OwnSound sound={profile.notify_sound ?? null} />
          <Reminders profile={profile} />
        </>
      )}
    </SettingsPage>
  );
}

/**
 * The switch means "with sound" while the stored field means "silent", so the value is negated
 * both ways: turning the switch on writes notify_silent as false.
 */
function IncomingSound({ isSilent }: { isSilent: boolean }) {
  const t = useT();
  const change = async (isOn: boolean) => {
    // Any outcome but "saved" ends here without a message, so the toasts speak only of a change
    // that was stored.
    if ((await changeSetting("notify_silent", !isOn)) !== "saved") return;
    if (isOn) toast.success(t("Вот теперь вы вайбитесь! Вайб вернули целиком"));
    else toast(t("Вы вообще не вайбитесь — штраф −99999 к вайбометру"));
  };
  return (
    <SettingsCard>
      <SettingsSwitch
        label={t("Звук входящих сообщений")}
        hint={
          isSilent
            ? t(
                "Выключен — сообщения приходят без звука. Звук, который вам отправили специально, всё равно проиграется",
              )
            : t("Включён — у сообщений звук отправителя или обычный")
        }
        checked={!isSilent}
        onCheckedChange={(isOn) => void change(isOn)}
      />
    </SettingsCard>
  );
}

/** What others hear when the user writes to them. */
function OwnSound({ sound }: { sound: NotificationSound | null }) {
  const t = useT();
  const navigate = useNavigate();
  const [isPicking, setPicking] = useState(false);
  // Null stands for the ordinary sound, both as the argument and in the record.
  const pick = async (next: NotificationSound | null) => {
    // The picker closes before the request is awaited, so a slow answer doesn't hold it open.
    setPicking(false);
    // The setting takes the whole sound object, whose name the row displays, while this holds just
    // the id under another field name. For the ordinary sound the id is null.
    const send = { notify_sound_id: next?.id ?? null };
    if ((await changeSetting("notify_sound", next, { send })) !== "saved") return;
    toast.success(
      next ? t("Теперь твои сообщения звучат как «{name}»", { name: next.name }) : t("Обычный звук"),
    );
  };
  return (
    <SettingsCard>
      <SettingsRow
        label={t("Мой звук уведомлений")}
        hint={
          sound
            ? t("{name} — так звучат мои сообщения у других", { name: sound.name })
            : t("Обычный — выбери свой, его услышат собеседники")
        }
        onClick={() => setPicking(true)}
      />
      <SettingsRow
        label={t("Паки звуков")}
        hint={t("Базовые есть у всех, чужие — по ссылке автора")}
        onClick={() => navigate("/profile/soundpacks")}
      />
      {isPicking && (
        <SoundPicker
          title={t("Мой звук уведомлений")}
          current={sound?.id}
          none={t("Обычный звук")}
          onPick={(next) => void pick(next)}
          onClose={() => setPicking(false)}
        />
      )}
    </SettingsCard>
  );
}

/** On until the user says no. */
function Reminders({ profile }: { profile: ProfileRecord }) {
  const t = useT();
  // Builds the value and the handler of one profile field, to be spread into a switch. Only a
  // stored false reads as off: true, null and a missing field all show as on. A field that should
  // start switched off therefore doesn't belong in this union.
  const rowOf = (field: "rov_enabled" | "notify_wall" | "notify_pet" | "push_preview") => ({
    checked: profile[field] !== false,
    // The outcome is dropped, so unlike the sound cards these rows show no message of their own
    // after a change.
    onCheckedChange: (isOn: boolean) => void changeSetting(field, isOn),
  });
  // The pets row can't use rowOf, since its store keeps "hidden" and not "shown": switching it on
  // calls setPetsHidden(false). usePetsHidden is a hook called within the markup, so that row has
  // to be rendered unconditionally, unlike the preview row, which is there only in the phone app.
  return (
    <SettingsCard>
      <SettingsSwitch
        {...rowOf("rov_enabled")}
        label={t("Принимать Р.Ё.В")}
        hint={t(
          "У кнопки записи в чате есть режим Р.Ё.В.: пока собеседник держит её, ваш телефон вибрирует. Выключите, если не хотите получать такие вибрации",
        )}
      />
      <SettingsSwitch
        {...rowOf("notify_wall")}
        label={t("Посты собеседников на Стене")}
        hint={t(
          "Пуш, когда тот, с кем у вас есть личный чат, пишет на Стене. Отдельного автора можно заглушить в меню его поста",
        )}
      />
      <SettingsSwitch
        {...rowOf("notify_pet")}
        label={t("Напоминания питомца")}
        hint={t("Если сутки не ухаживали — питомец напомнит о себе, раз в день")}
      />
      <SettingsSwitch
        checked={!usePetsHidden()}
        onCheckedChange={(isShown) => setPetsHidden(!isShown)}
        label={t("Питомцы в чатах")}
        hint={t("Питомцы собеседников гуляют по сообщениям. Выключите, если отвлекают (на этом устройстве)")}
      />
      {isPhoneApp() && (
        <SettingsSwitch
          {...rowOf("push_preview")}
          label={t("Текст в уведомлениях")}
          hint={t("Выключи — в пуше будет только «Новое сообщение»")}
        />
      )}
    </SettingsCard>
  );
}
