import { PictureInPicture2 } from "lucide-react";
import { useEffect, useState } from "react";
import { classes } from "@/components/kit";
import { listen } from "@/platform/cleanup";
import { desktopBridge } from "@/platform/host";
import { useT } from "@/platform/i18n";
import { RailButton } from "./RailButton";

/** Switches the shell's small player, which stays above other programs. */
export function DesktopMiniPlayerToggle() {
  const t = useT();
  const [isOn, setOn] = useState(false);
  useEffect(() => {
    let isWanted = true;
    const ask = async () => {
      const answer = await desktopBridge()?.playerWidgetEnabled?.();
      if (isWanted) setOn(answer === true);
    };
    // asks at each focus: the small player can also be closed by its own button
    const refresh = () => void ask().catch(() => {});
    refresh();
    const stop = listen(window, "focus", refresh);
    return () => {
      isWanted = false;
      stop();
    };
  }, []);

  const toggle = () => {
    desktopBridge()?.setPlayerWidget?.(!isOn);
    setOn(!isOn);
  };
  return (
    <RailButton
      label={isOn ? t("Закрыть мини-плеер") : t("Мини-плеер поверх окон")}
      aria-pressed={isOn}
      onClick={toggle}
      className={classes(isOn && "bg-accent text-accent-foreground")}
    >
      <PictureInPicture2 size={16} />
    </RailButton>
  );
}
