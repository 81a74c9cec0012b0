import { useEffect, useState } from "react";
import { mediaUrl } from "@/server/api";
import { playSound } from "@/stores/notify";

const VOLUME = 0.7;

/** Lets somebody hear a sound: whether it plays, and what starts and stops it. It ends with its row. */
export function useSoundPreview(url: string | null | undefined): [isPlaying: boolean, toggle: () => void] {
  const [isPlaying, setPlaying] = useState(false);
  useEffect(() => {
    if (!isPlaying || !url) return;
    let isWanted = true;
    let stop = () => {};
    const onEnded = () => {
      if (isWanted) setPlaying(false);
    };
    // it starts when its file is there: by then nobody may want to hear it any more
    void playSound(mediaUrl(url), { volume: VOLUME, tap: true, onEnded }).then((end) => {
      if (isWanted) stop = end;
      else end();
    });
    return () => {
      isWanted = false;
      stop();
    };
  }, [isPlaying, url]);
  return [isPlaying, () => setPlaying(!isPlaying && Boolean(url))];
}
