/*
 * Shows and sets the player's volume, from 0 to 1, with a mute button and a slider that both write
 * to the player store. The earlier level isn't remembered: muting at 0.3 writes 0, and the next
 * press writes 1.
 */
import { Volume1, Volume2, VolumeX } from "lucide-react";
import { Slider } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { setVolume, usePlayerSelector } from "@/stores/player";
import { PlayerButton } from "./PlayerButton";

export function PlayerVolume() {
  const t = useT();
  const volume = usePlayerSelector((state) => state.volume);
  // 0 gives the crossed sign, 0.3 the quiet one, and 0.5 already the loud one.
  const Sign = volume === 0 ? VolumeX : volume < 0.5 ? Volume1 : Volume2;
  return (
    <fieldset title={t("Громкость")} className="flex min-w-0 items-center gap-2 pr-2">
      <PlayerButton
        label={t(volume > 0 ? "Выключить звук" : "Включить звук")}
        onClick={() => setVolume(volume > 0 ? 0 : 1)}
      >
        <Sign size={16} />
      </PlayerButton>
      <Slider
        max={1}
        step={0.02}
        value={volume}
        aria-label={t("Громкость")}
        onValueChange={setVolume}
        className="h-4 w-0 flex-1 [--grip:16px]"
      />
    </fieldset>
  );
}
