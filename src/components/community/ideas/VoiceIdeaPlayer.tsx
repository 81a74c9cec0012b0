/*
 * Plays the recording of an idea through the app's shared player and shows its state. Nothing is
 * kept here: whether this recording plays, and how far it is, is read from the player by comparing
 * track ids, so starting another track resets this button by itself.
 */
import { Mic, Pause, Play, Video } from "lucide-react";
import { IconButton } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { Idea } from "@/server/api/records";
import { currentTrack, formatTime, playQueue, usePlayerSelector } from "@/stores/player";

export function VoiceIdeaPlayer({ idea, voice }: { idea: string; voice: NonNullable<Idea["voice"]> }) {
  const t = useT();
  const id = `idea ${idea}`; // a message may have the same number
  const isCurrent = usePlayerSelector((state) => currentTrack(state)?.id === id);
  const isPlaying = usePlayerSelector((state) => state.playing && currentTrack(state)?.id === id);
  // Empty unless this recording is the current track and the player knows its length; the label
  // then falls back to the duration stored with the idea.
  const time = usePlayerSelector((state) =>
    isCurrent && state.duration > 0 ? `${formatTime(state.time)} / ${formatTime(state.duration)}` : "",
  );
  const Mark = voice.video ? Video : Mic;
  // Serves as play and as pause: the button calls this under both labels, with the same id each
  // time, and the player has to tell the two apart. The queue holds just this one track.
  const play = () =>
    void playQueue(
      [
        {
          id,
          raw: voice.url,
          title: t(voice.video ? "Видео-идея" : "Голосовая идея"),
          source: "message",
          kind: "voice",
          duration: voice.duration,
        },
      ],
      0,
    );
  return (
    <div className="flex items-center gap-2.5">
      <IconButton variant="primary" label={t(isPlaying ? "Пауза" : "Играть")} onClick={play}>
        {isPlaying ? (
          <Pause size={18} className="fill-current" />
        ) : (
          <Play size={18} className="translate-x-px fill-current" />
        )}
      </IconButton>
      <Mark size={17} aria-hidden className="text-muted-foreground" />
      <span className="figures text-small text-muted-foreground">{time || formatTime(voice.duration)}</span>
    </div>
  );
}
