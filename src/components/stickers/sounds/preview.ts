import { useEffect, useEffectEvent, useState } from "react";
import { mediaUrl } from "@/server/api";
import { playSound } from "@/stores/notify";

const VOLUME = 0.7;

/** Plays the sound with this address for as long as it is given one; what starts too late is never heard. */
export function usePlayedSound(url: string | null, onEnded: () => void): void {
  const end = useEffectEvent(onEnded);
  useEffect(() => {
    if (!url) return;
    let isWanted = true;
    let stop = () => {};
    const tellEnd = () => {
      if (isWanted) end();
    };
    // it starts when its file is there: by then nobody may want to hear it any more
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
