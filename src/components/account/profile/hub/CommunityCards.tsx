/*
 * Holds two cards of the profile page: one leads to the box of ideas, the other to the tools for
 * administrators. The second also carries the switch for the test channel of updates, but only
 * where the updater is available. Neither card asks who is looking: the page that renders them
 * decides that.
 */
import { Activity, CloudDownload, Lightbulb, Sparkles, WandSparkles } from "lucide-react";
import { useState } from "react";
import { useNavigate } from "react-router";
import { SettingsCard, SettingsRow, SettingsSwitch } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { otaUpdaterAvailable } from "@/platform/ota";
import { getOtaTestChannel, setOtaTestChannel } from "@/stores/updates";
import { lookForWaitingBundle } from "./waiting-bundle";

export function IdeasCard() {
  const t = useT();
  const navigate = useNavigate();
  return (
    <SettingsCard>
      <SettingsRow
        icon={Lightbulb}
        label={t("Долгий ящик")}
        hint={t("Идеи для OVK: предложить, голосовать, что уже сделано")}
        onClick={() => navigate("/profile/ideas")}
      />
    </SettingsCard>
  );
}

/** For whoever runs the service. */
export function AdminCard() {
  // Profile renders this card only for a record with is_admin set.
  const t = useT();
  const navigate = useNavigate();
  return (
    <SettingsCard>
      <SettingsRow
        icon={Activity}
        label={t("Мониторинг")}
        hint={t("Онлайн, пользователи, нагрузка сервера")}
        onClick={() => navigate("/monitoring")}
      />
      <SettingsRow
        icon={Sparkles}
        label={t("Уровни вайбометра")}
        hint={t("Пороги, цвета, свечение, длина шкалы")}
        onClick={() => navigate("/profile/vibe-levels")}
      />
      <SettingsRow
        icon={WandSparkles}
        label={t("Действия")}
        hint={t("«Подмигнуть», «обнять»… — добавить, поправить, 18+")}
        onClick={() => navigate("/profile/actions")}
      />
      {otaUpdaterAvailable() && <TestChannel />}
    </SettingsCard>
  );
}

function TestChannel() {
  const t = useT();
  // The getter itself is passed, not its result, so React calls it only for the first render. From
  // then on this state is what the switch shows.
  const [isOn, setOn] = useState(getOtaTestChannel);
  // The switch moves at once, without waiting for storage. The search for a bundle comes last
  // because it should run with the new channel already set.
  const change = async (isWanted: boolean) => {
    setOn(isWanted);
    await setOtaTestChannel(isWanted);
    await lookForWaitingBundle();
  };
  return (
    <SettingsSwitch
      icon={CloudDownload}
      label={t("Тестовый канал обновлений")}
      hint={t(isOn ? "Новый интерфейс приходит сюда раньше, чем остальным" : "Обновления — вместе со всеми")}
      checked={isOn}
      onCheckedChange={(isWanted) => void change(isWanted)}
    />
  );
}
