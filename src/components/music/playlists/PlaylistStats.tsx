/*
 * Shows a playlist's plays and likes, and lets others than its owner like it. The numbers are held
 * in state that starts from the props and is replaced when they change, or when an event brings
 * newer ones for the same id. A like is shown at once, then confirmed by the server's answer or
 * taken back.
 */
import { Headphones, Heart } from "lucide-react";
import { type MouseEvent, useEffect, useRef, useState } from "react";
import { classes } from "@/components/kit";
import { on } from "@/platform/events";
import { useT } from "@/platform/i18n";
import { toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { PlaylistCounters } from "@/server/api/records";
import { tellPlaylistCounters } from "@/stores/music";

interface PlaylistStatsProps extends Partial<PlaylistCounters> {
  id: string;
  /** The token of the share link through which the playlist was found. */
  token?: string;
  /** One's own playlist counts likes and takes none. */
  own: boolean;
}

/** How often a playlist was played and liked. */
export function PlaylistStats({ id, token, own, plays = 0, likes = 0, liked = false }: PlaylistStatsProps) {
  const t = useT();
  const [counters, setCounters] = useState({ plays, likes, liked });
  // A ref, not state: it changes at once, so a second click before the next render already sees
  // it.
  const isSending = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another playlist may begin with the same numbers
  useEffect(() => setCounters({ plays, likes, liked }), [id, plays, likes, liked]);
  useEffect(() => on("velk:playlist-stats", (told) => told.id === id && setCounters(told)), [id]);

  const like = async (event: MouseEvent) => {
    // Keeps the click from also reaching a handler of whatever surrounds the button.
    event.stopPropagation();
    if (isSending.current) return;
    isSending.current = true;
    // Kept to be put back if the request fails.
    const before = counters;
    const isLiked = !before.liked;
    // 5 likes become 6, or 4 when one's own is taken back; a stale 0 stays 0 instead of turning
    // into -1.
    setCounters({ ...before, liked: isLiked, likes: Math.max(0, before.likes + (isLiked ? 1 : -1)) });
    try {
      // The answer is passed on for this id instead of being set here, as other places may show
      // the same playlist.
      tellPlaylistCounters(id, await api.likePlaylist(id, isLiked, token));
    } catch (error) {
      setCounters(before);
      toastFailure(error, "Не получилось");
    } finally {
      isSending.current = false;
    }
  };

  // Only the button's heart is filled; one's own playlist gets a plain one.
  const heart = (
    <Heart aria-hidden size={15} className={classes(counters.liked && "fill-[#ff3b5c] stroke-[#ff3b5c]")} />
  );
  return (
    <span className="figures flex items-center gap-3 text-small">
      <span
        role="img"
        title={t("Прослушивания")}
        aria-label={t("Прослушиваний: {n}", { n: counters.plays })}
        className="flex items-center gap-1"
      >
        <Headphones aria-hidden size={15} />
        {counters.plays}
      </span>
      {own ? (
        <span
          role="img"
          title={t("Лайки")}
          aria-label={t("Лайков: {n}", { n: counters.likes })}
          className="flex items-center gap-1"
        >
          <Heart aria-hidden size={15} />
          {counters.likes}
        </span>
      ) : (
        <button
          type="button"
          aria-pressed={counters.liked}
          aria-label={t(counters.liked ? "Убрать лайк" : "Лайкнуть плейлист")}
          className="press touch-area flex items-center gap-1"
          onClick={like}
        >
          {heart}
          {counters.likes}
        </button>
      )}
    </span>
  );
}
