import { Activity, Lightbulb, Sparkles, WandSparkles } from "lucide-react";
import { useNavigate } from "react-router";
import { SettingsCard, SettingsRow } from "@/components/kit";
import { useT } from "@/platform/i18n";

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
    </SettingsCard>
  );
}
