/*
 * Edits the microphone settings of this device and lets the user try them out. Changes go out
 * through saveMicSettings and come back through the onMicSettings subscription, so the switches,
 * the device choice and the trial work from one settings object. Outside the phone app the page
 * also lists microphones, and that list is reloaded once access is granted or the trial has opened
 * one. A running trial starts over when the settings key or the hearing switch changes.
 */
import { Mic, Square } from "lucide-react";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import {
  Button,
  SettingsCard,
  SettingsChoice,
  SettingsLabel,
  SettingsNote,
  SettingsPage,
  SettingsRow,
  SettingsSwitch,
} from "@/components/kit";
import type { MicSettings } from "@/platform/events";
import { isPhoneApp } from "@/platform/host";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import {
  getMicSettings,
  micSettingsKey,
  onMicSettings,
  openUserMedia,
  saveMicSettings,
  stopTracks,
} from "@/stores/recorder";
import { runMeter } from "./meter";
import { useMicrophones } from "./microphones";

/**
 * The first item of an entry is both the setting that is read and the one written back, so it must
 * name an on/off field of MicSettings.
 */
const SWITCHES = [
  [
    "noiseSuppression",
    "Шумоподавление",
    "Убирает фоновый шум микрофона. Выключите, если голос звучит глухо или нужна музыка",
  ],
  [
    "echoCancellation",
    "Эхоподавление",
    "Чтобы собеседник не слышал себя из вашего динамика. Выключайте только в наушниках",
  ],
  [
    "autoGainControl",
    "Автогромкость",
    "Выравнивает громкость голоса. Выключите для музыки или если громкость прыгает",
  ],
] as const;

/** How this device hears its user, in calls and in voice messages. */
export default function ProfileMicrophone() {
  const t = useT();
  const [settings, setSettings] = useState(getMicSettings);
  // The switches save without touching this state themselves; the subscription is what moves them.
  // Without it a tap would be stored but not shown.
  useEffect(() => onMicSettings(setSettings), []);
  return (
    <SettingsPage title={t("Микрофон")}>
      <SettingsLabel>{t("Обработка звука в звонках и голосовых")}</SettingsLabel>
      <SettingsCard>
        {SWITCHES.map(([key, label, hint]) => (
          <SettingsSwitch
            key={key}
            label={t(label)}
            hint={t(hint)}
            checked={settings[key]}
            onCheckedChange={(isOn) => saveMicSettings({ [key]: isOn })}
          />
        ))}
      </SettingsCard>
      <SettingsNote>
        {isPhoneApp()
          ? t(
              "Настройки этого устройства, действуют со следующего звонка. Телефон обрабатывает голос и сам, поэтому шум и эхо приглушаются даже с выключенными настройками.",
            )
          : t("Настройки этого устройства. В идущем звонке применяются сразу.")}
      </SettingsNote>
      {!isPhoneApp() && <Choice settings={settings} />}
    </SettingsPage>
  );
}

/** Which microphone it is, and a try of it. */
function Choice({ settings }: { settings: MicSettings }) {
  const t = useT();
  const [{ list, isNameless }, reload] = useMicrophones();
  const { deviceId } = settings;
  // A chosen device counts as unplugged only if a list was read and lacks it: "a" chosen with only
  // "b" listed adds a disconnected option for "a". A null list proves nothing, and a null deviceId
  // means the system's default.
  const isGone = deviceId !== null && list !== null && !list.some(({ id }) => id === deviceId);
  const known = list?.map(({ id, label }) => [id, label] as const) ?? [];
  const askForAccess = async () => {
    try {
      // The stream is opened only to get permission, and its tracks are stopped right away so the
      // microphone isn't held. The reload comes after it because browsers hide device names until
      // access is granted.
      stopTracks(await openUserMedia({ audio: true }));
      reload();
    } catch {
      toast.error(t("Нет доступа к микрофону"));
    }
  };
  return (
    <>
      <SettingsLabel>{t("Микрофон")}</SettingsLabel>
      <SettingsCard>
        <SettingsChoice
          label={t("Устройство")}
          // without access there is no list to name the chosen device from; the choice holds all the same
          value={list ? (deviceId ?? "") : ""}
          options={[
            ["", t("Как в системе")],
            ...known,
            ...(isGone ? [[deviceId, t("Отключён")] as const] : []),
          ]}
          onChoose={(id) => saveMicSettings({ deviceId: id || null })}
        />
        {isNameless && (
          <SettingsRow
            label={t("Разрешить доступ, чтобы увидеть названия микрофонов")}
            onClick={() => void askForAccess()}
          />
        )}
        <Trial settings={settings} onAccess={reload} />
      </SettingsCard>
      <SettingsNote>
        {t(
          "Скажите что-нибудь: полоска покажет громкость с текущими настройками. Со «Слышать себя» можно сравнить звук с шумоподавлением и без.",
        )}
      </SettingsNote>
    </>
  );
}

function Trial({ settings, onAccess }: { settings: MicSettings; onAccess: () => void }) {
  const t = useT();
  const [isOn, setOn] = useState(false);
  const [isHeard, setHeard] = useState(false);
  const bar = useRef<HTMLDivElement>(null);
  // An effect event sees the latest settings and callbacks without being a dependency, so a mere
  // render of the parent doesn't restart the meter.
  const start = useEffectEvent(() =>
    runMeter({
      settings,
      isHeard,
      onWidth: (percent) => {
        // The width is written straight to the element, so a new level causes no render. The check
        // covers a call that comes when the bar is not mounted.
        if (bar.current) bar.current.style.width = `${percent}%`;
      },
      onOpen: onAccess,
      // Switching off puts the button back to its starting label; the next press tries again.
      onRefused: () => {
        setOn(false);
        toast.error(t("Нет доступа к микрофону"));
      },
      onGone: () => setOn(false),
    }),
  );
  // Stands in for the settings in the effect's dependencies: a new object with an equal key leaves
  // the meter running. The effect returns what runMeter gave it as the cleanup, which React calls
  // before a restart, on stop and on unmount.
  const key = micSettingsKey(settings);
  // biome-ignore lint/correctness/useExhaustiveDependencies: other settings open the microphone anew
  useEffect(() => (isOn ? start() : undefined), [isOn, isHeard, key]);
  return (
    <>
      <div className="flex items-center gap-4 px-4 py-3">
        <Button size="small" variant="secondary" onClick={() => setOn(!isOn)}>
          {isOn ? <Square size={14} fill="currentColor" aria-hidden /> : <Mic size={16} aria-hidden />}
          {t(isOn ? "Стоп" : "Проверить")}
        </Button>
        <div aria-hidden className="h-2 min-w-0 flex-1 overflow-hidden rounded-pill bg-ink/12">
          <div ref={bar} data-level className="h-full w-0 rounded-pill bg-primary" />
        </div>
      </div>
      <SettingsSwitch
        label={t("Слышать себя — только в наушниках, иначе засвистит")}
        checked={isHeard}
        onCheckedChange={setHeard}
      />
    </>
  );
}
