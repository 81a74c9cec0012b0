/*
 * Lets those who run a station skip, pause, resume, shuffle and stop it. The first four go through
 * one helper that sends the action and puts the station the server answers with into the music
 * store. Stopping takes its own path: it asks first, then ends the station on the server, and only
 * after that clears the local list and session.
 */
import { type LucideIcon, Pause, Play, Shuffle, SkipForward, Square } from "lucide-react";
import { askConfirm, Button, classes, useBusy, useIsHere } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { Station } from "@/server/api/records";
import {
  applyStation,
  dropListed,
  joinedStation,
  leaveJoinedStation,
  playlistDisplayName,
  refreshStations,
} from "@/stores/music";

interface OwnerControlsProps {
  station: Station;
  /**
   * False also while the station's data hasn't come yet; every button but the stop then waits.
   */
  isOnAir: boolean;
  onStopped: () => void;
}

/** For those who run the station: what they change, all listeners hear. */
export function OwnerControls({ station, isOnAir, onStopped }: OwnerControlsProps) {
  const t = useT();
  const { id, paused, shuffle } = station;
  const [isBusy, runBusy] = useBusy();
  // Kept apart from the other flag, so that a slow skip doesn't lock the stop button.
  const [isStopping, runStop] = useBusy();
  const isHere = useIsHere();
  // The type of the action is taken from the api method, so the two can't drift apart.
  const run = (action: Parameters<typeof api.controlStation>[1], extra?: { on: boolean }) =>
    runBusy(async () => applyStation(await api.controlStation(id, action, extra)));
  const stop = async () => {
    const name = playlistDisplayName(station);
    const question = t("Остановить эфир «{name}»? Слушатели его потеряют.", { name });
    // A refusal ends here, before anything has been sent.
    if (!(await askConfirm(question, { ok: t("Остановить") }))) return;
    await runStop(async () => {
      // If this call throws, the lines below don't run, and the station stays listed and joined.
      await api.stopStation(id);
      dropListed(id);
      // another one may be heard by now
      if (joinedStation().stationId === id) leaveJoinedStation();
      toast.success(t("Эфир остановлен"));
      // Read after the waiting: only a view that still stands may lead back, otherwise just the
      // list is fetched again.
      if (isHere.current) onStopped();
      else void refreshStations();
    });
  };
  const isReady = isOnAir && !isBusy;
  return (
    <div className="grid grid-cols-3 gap-2">
      <Control icon={SkipForward} label={t("Дальше")} isReady={isReady} onClick={() => run("skip")} />
      <Control
        icon={paused ? Play : Pause}
        label={t(paused ? "Продолжить" : "Пауза")}
        isReady={isReady}
        onClick={() => run(paused ? "resume" : "pause")}
      />
      <Control
        icon={Square}
        label={t("Стоп")}
        isReady={!isStopping}
        onClick={stop}
        className="text-destructive"
      />
      <Control
        icon={Shuffle}
        label={t(shuffle ? "Вперемешку: вкл." : "Вперемешку: выкл.")}
        isReady={isReady}
        isPressed={shuffle === true}
        onClick={() => run("shuffle", { on: !shuffle })}
        className="col-span-3"
      />
    </div>
  );
}

interface ControlProps {
  icon: LucideIcon;
  label: string;
  isReady: boolean;
  /**
   * Left out for plain buttons: React then writes no aria-pressed, and only the shuffle button is
   * announced as a toggle.
   */
  isPressed?: boolean;
  onClick: () => void;
  className?: string;
}

const Control = ({ icon: Icon, label, isReady, isPressed, onClick, className }: ControlProps) => (
  <Button
    variant="secondary"
    disabled={!isReady}
    aria-pressed={isPressed}
    onClick={onClick}
    className={classes("min-w-0 px-2", isPressed && "bg-accent text-accent-foreground", className)}
  >
    <Icon aria-hidden size={16} fill={Icon === Shuffle ? "none" : "currentColor"} className="shrink-0" />
    {label}
  </Button>
);
