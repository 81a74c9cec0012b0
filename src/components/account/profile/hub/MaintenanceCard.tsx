/*
 * Gathers the upkeep rows: looking for updates, reporting a problem and clearing the cache. The
 * update row shows the running version until a check is under way. The cache row asks for a second
 * tap instead of opening a dialog, and moves through its own three states for that.
 */
import { Bug, Eraser, RefreshCw } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { useNavigate } from "react-router";
import { SETTLING_MS, SettingsCard, SettingsRow } from "@/components/kit";
import { after } from "@/platform/cleanup";
import { config } from "@/platform/config";
import { useT } from "@/platform/i18n";
import { clearAppCache } from "@/server/session";
import { updateApp } from "./checking";

/** How long after the first tap the second one still counts. */
const ARMED_MS = 4000;

export function MaintenanceCard() {
  const t = useT();
  const navigate = useNavigate();
  const [isChecking, setChecking] = useState(false);
  // The row stays tappable during a check, so further taps are turned away here.
  const check = async () => {
    if (isChecking) return;
    setChecking(true);
    await updateApp();
    setChecking(false);
  };
  return (
    <SettingsCard>
      <SettingsRow
        icon={RefreshCw}
        label={t("Проверить обновления")}
        value={isChecking ? t("Проверяю…") : config.appVersion}
        onClick={() => void check()}
      />
      <SettingsRow
        icon={Bug}
        label={t("Сообщить о проблеме")}
        hint={t("Скриншот и лог уйдут разработчикам")}
        onClick={() => navigate("/profile/bugreport")}
      />
      <CacheRow />
    </SettingsCard>
  );
}

/**
 * A tap leads from "resting" to "armed", and a second one to "clearing"; "armed" falls back to
 * "resting" when time runs out.
 */
type CacheReset = "resting" | "armed" | "clearing";

const LABELS: Record<CacheReset, string> = {
  resting: "Очистить кэш",
  armed: "Нажми ещё раз — точно очистить",
  clearing: "Очищаю…",
};

/** Clears at the second of two taps, and ends by loading the client anew. */
function CacheRow() {
  const t = useT();
  const [state, setState] = useState<CacheReset>("resting");
  // What after() returns is handed to React as the cleanup of the effect, so the timer belongs to
  // the "armed" state and ends with it. With taps at 0 and 4.5 seconds the second one only arms
  // the row again.
  useEffect(() => (state === "armed" ? after(ARMED_MS, () => setState("resting")) : undefined), [state]);
  // A ref, since the time is only compared in tap() and never shown.
  const armedAt = useRef(0);
  const tap = () => {
    // The state variable keeps its value within this call, so the first tap goes on to the check
    // below, still sees "resting" and returns there.
    if (state === "resting") {
      armedAt.current = performance.now();
      setState("armed");
    }
    // nobody has read the question within a double tap
    if (state !== "armed" || performance.now() - armedAt.current < SETTLING_MS) return;
    // Nothing here leads out of this state, so later taps are ignored while the cache is being
    // cleared.
    setState("clearing");
    void clearAppCache();
  };
  return (
    <SettingsRow
      icon={Eraser}
      label={t(LABELS[state])}
      hint={t(
        state === "resting"
          ? "Если что-то отображается неправильно"
          : "Ленты и медиа перекачаются, вход и тема останутся",
      )}
      danger={state !== "resting"}
      trailing={null}
      onClick={tap}
    />
  );
}
