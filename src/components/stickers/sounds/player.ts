/*
 * Plays sounds through one audio element per mounted component and names the one being heard. A
 * tap silences the element first; the id is set only once playback has begun, and only for the
 * latest tap.
 */
import { useEffect, useRef, useState } from "react";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { mediaUrl } from "@/server/api";

interface Playable {
  id: string;
  url: string;
}

/** One sound of a page at a time, until the page is left. */
export function usePackPlayer(): [playingId: string | null, toggle: (sound: Playable) => Promise<void>] {
  const [player] = useState(() => new Audio());
  const [playingId, setPlayingId] = useState<string | null>(null);
  /** The sound tapped last: failures of earlier ones are ignored. */
  const newest = useRef<Playable | null>(null);
  useEffect(() => {
    player.onended = () => setPlayingId(null);
    return () => {
      // A play() that settles after unmounting then matches no sound, so it sets no state and
      // shows no toast.
      newest.current = null;
      player.pause();
    };
  }, [player]);

  const toggle = async (sound: Playable) => {
    player.pause();
    setPlayingId(null);
    newest.current = sound.id === playingId ? null : sound;
    if (!newest.current) return;
    player.src = mediaUrl(sound.url);
    try {
      await player.play();
      if (newest.current === sound) setPlayingId(sound.id);
    } catch (error) {
      // Pausing or changing the source rejects a pending play() with AbortError, which is no
      // failure to report.
      const isStopped = error instanceof DOMException && error.name === "AbortError";
      if (newest.current === sound && !isStopped) toast.error(translate("Не удалось воспроизвести"));
    }
  };
  return [playingId, toggle];
}
