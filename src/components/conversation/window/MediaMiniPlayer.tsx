/*
 * Draws the control bar for a round video that is playing inside a message of the open chat. It
 * holds no state of its own: the video note player's hook supplies note, time and rate, and the
 * buttons call that player's functions, whose changes come back through the hook. The same bar has
 * two looks, a raised card and a full-width strip, chosen by its caller.
 */
import { Pause, Play } from "lucide-react";
import {
  formatNoteTime,
  setVideoNoteRate,
  stopVideoNote,
  toggleVideoNote,
  useVideoNotePlayer,
} from "@/components/content/video-notes";
import { Avatar, Button, classes, IconButton, MaskIcon } from "@/components/kit";
import { dayFirstLocale, formatDateCached } from "@/platform/dates";
import { standing } from "@/platform/edges";
import { useT } from "@/platform/i18n";

/**
 * In the order in which the button steps through them; the last wraps round to the first.
 */
const NOTE_SPEED_CYCLE = [1, 1.5, 2, 0.5];
/**
 * From 1.5 (index 1) it goes to index 2, which is 2; from 0.5 (index 3) to 4 % 4 = 0, which is 1.
 * A rate that isn't listed has index -1 and so also leads to 1.
 */
const nextRate = (rate: number): number =>
  NOTE_SPEED_CYCLE[(NOTE_SPEED_CYCLE.indexOf(rate) + 1) % NOTE_SPEED_CYCLE.length]!;

const sentAt = (at: string): string =>
  formatDateCached(at, dayFirstLocale(), {
    day: "numeric",
    month: "short",
    hour: "2-digit",
    minute: "2-digit",
  });

interface MediaMiniPlayerProps {
  chatId: string;
  /** The soft look on a narrow screen. */
  mint: boolean;
  /** Pixels that a bar above it takes at the usual text size. */
  offset: number;
}

/** Under the header, while a round video of this chat plays in its message. */
export function MediaMiniPlayer({ chatId, mint, offset }: MediaMiniPlayerProps) {
  const t = useT();
  const { note, mode, playing, time, duration, rate } = useVideoNotePlayer();
  // Stands after the hooks, which have to run on each render. A note of another chat, or one in
  // "float" mode, gets no bar here.
  if (!note || note.chatId !== chatId || mode === "float") return null;
  const { sender, at, seconds } = note;
  // The top edge adds up the heights of what may lie above, each variable counting as 0 while
  // unset. The offset becomes rem so that it grows with the text: 48 gives 3rem. After the elapsed
  // time comes the sending time if it is known, else the length, taken from the note itself while
  // the player reports a duration of 0.
  return (
    <div
      ref={standing.bar}
      role="toolbar"
      aria-label={t("Видео-сообщение")}
      style={{
        top: `calc(var(--glass-h, 0px) + var(--player-h, 0px) + var(--call-h, 0px) + ${offset / 16}rem)`,
      }}
      className={classes(
        "absolute z-6 flex items-center gap-2.5 py-1.5",
        mint
          ? "bar lift-2 inset-x-[17px] rounded-card px-2.5"
          : "inset-x-0 border-b border-border bg-background px-3 wide:px-6",
      )}
    >
      {sender && <Avatar id={sender.id} avatarUrl={sender.avatar_url} className="size-9" />}
      <IconButton label={playing ? t("Пауза") : t("Играть")} onClick={toggleVideoNote}>
        {playing ? <Pause size={20} fill="currentColor" /> : <Play size={20} fill="currentColor" />}
      </IconButton>
      <p className="min-w-0 flex-1">
        <span className="block truncate text-row font-semibold">
          {sender?.username || t("Видео-сообщение")}
        </span>
        <span className="figures block truncate text-small text-muted-foreground">
          {formatNoteTime(time)}
          {at ? ` · ${sentAt(at)}` : ` / ${formatNoteTime(duration || seconds)}`}
        </span>
      </p>
      <Button
        size="small"
        variant={rate === 1 ? "secondary" : "primary"}
        aria-label={t("Скорость {n}×", { n: rate })}
        onClick={() => setVideoNoteRate(nextRate(rate))}
        className="figures"
      >
        {rate}×
      </Button>
      <IconButton label={t("Закрыть")} onClick={stopVideoNote}>
        <MaskIcon name="close" size={18} />
      </IconButton>
    </div>
  );
}
