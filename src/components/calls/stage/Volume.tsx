/*
 * Shows and changes one person's loudness through an icon, a key and a slider, none of which holds
 * state: the value comes from the parent and the wanted one goes back through `onVolume`.
 */
import { Volume1, Volume2, VolumeX } from "lucide-react";
import { IconButton, Slider } from "@/components/kit";
import { useT } from "@/platform/i18n";

/** Loudspeaker in three steps. */
export function VolumeIcon({ volume, size = 20 }: { volume: number; size?: number }) {
  // Only exactly 0 counts as silent: 0.3 gives the small loudspeaker, 1 and 1.5 both give the
  // large one.
  const Icon = volume === 0 ? VolumeX : volume < 0.6 ? Volume1 : Volume2;
  return <Icon size={size} aria-hidden />;
}

interface VolumeProps {
  name: string;
  /** 0 to 2; 1 is as loud as it comes. */
  volume: number;
  /**
   * The key sends 0 or 1 and remembers nothing, so somebody silenced at 1.5 comes back at 1.
   */
  onVolume: (volume: number) => void;
}

/** Silences somebody, and brings them back. */
export function VolumeKey({ name, volume, onVolume }: VolumeProps) {
  const t = useT();
  return (
    <IconButton
      label={t(volume === 0 ? "Включить {name}" : "Выключить {name}", { name })}
      onClick={() => onVolume(volume === 0 ? 1 : 0)}
    >
      <VolumeIcon volume={volume} />
    </IconButton>
  );
}

export function VolumeSlider({ name, volume, onVolume }: VolumeProps) {
  const t = useT();
  return (
    <Slider
      aria-label={t("Громкость: {name}", { name })}
      min={0}
      max={2}
      step={0.05}
      value={volume}
      onValueChange={onVolume}
      className="w-full"
    />
  );
}

/**
 * Rounding hides floating point remainders: 1.15 * 100 is slightly below 115.
 */
export const volumePercent = (volume: number): string => `${Math.round(volume * 100)}%`;
