import { useEffect, useEffectEvent, useState } from "react";
import { mediaUrl } from "@/server/api";
import { playSound } from "@/stores/notify";

const VOLUME = 0.7;

/** Plays the sound while `url` is set. */
export function usePlayedSound(url: string | null, onEnded: () => void): void {
  const end = useEffectEvent(onEnded);
  useEffect(() => {
    if (!url) return;
    let isWanted = true;
    let stop = () => {};
    const tellEnd = () => {
      if (isWanted) end();
    };
    // the sound starts when its file is there, and may not be wanted any more
    void playSound(mediaUrl(url), { volume: VOLUME, tap: true, onEnded: tellEnd }).then((stopIt) => {
      if (isWanted) stop = stopIt;
      else stopIt();
    });
    return () => {
      isWanted = false;
      stop();
    };
  }, [url]);
}

/** Lets somebody hear a sound: whether it plays, and what starts and stops it. It ends with its row. */
export function useSoundPreview(url: string | null | undefined): [isPlaying: boolean, toggle: () => void] {
  const [isPlaying, setPlaying] = useState(false);
  usePlayedSound((isPlaying && url) || null, () => setPlaying(false));
  return [isPlaying, () => setPlaying(!isPlaying && Boolean(url))];
}
