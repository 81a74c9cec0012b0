/*
 * Draws one line of the music, voice or file list, with its main button, its texts and the buttons
 * at the end. The main button and the texts share one action, chosen from the tab and from whether
 * this message is the player's current track: save the file, stop or resume playback, or hand over
 * to the caller. What is playing comes from the shared player store, so the row also follows
 * playback that was started elsewhere.
 */
import { Download, FileText, MessageSquareText, Mic, Music, Pause } from "lucide-react";
import { classes, IconButton } from "@/components/kit";
import { saveFileToDevice } from "@/platform/files";
import { useT } from "@/platform/i18n";
import type { Message } from "@/server/api/records";
import { withMediaUrl } from "@/server/media";
import { currentTrack, togglePlayback, usePlayerSelector } from "@/stores/player";
import type { ChatMediaTab } from "./tabs";
import { detailsOf, nameOf } from "./texts";

interface ChatMediaRowProps {
  row: Message;
  tab: ChatMediaTab;
  /** Asked for unless it is the player's current item, which a tap stops and starts. */
  onPlay: () => void;
  onJump: () => void;
}

/**
 * Saving starts only when withMediaUrl calls back with an address. The fallback name uses || so
 * that an empty name becomes "file" as well, not just a missing one.
 */
const saveRow = ({ file_url, file_name }: Message): void =>
  withMediaUrl(file_url ?? "", (url) => void saveFileToDevice(url, file_name || "file"));

/** A piece of music, a voice message or a file. */
export function ChatMediaRow({ row, tab, onPlay, onJump }: ChatMediaRowProps) {
  const t = useT();
  const isCurrent = usePlayerSelector((player) => currentTrack(player)?.id === row.id);
  // The hook stands before the && on purpose: the other way round it would be skipped for rows
  // that aren't current, and React needs the same hooks in each render.
  const isPlaying = usePlayerSelector(({ playing }) => playing) && isCurrent;
  const isFile = tab === "file";
  // A paused voice message that is still current goes to togglePlayback, so it resumes instead of
  // being asked for anew through onPlay.
  const act = () => {
    if (isFile) saveRow(row);
    else if (isCurrent) togglePlayback();
    else onPlay();
  };
  // isPlaying implies isCurrent, so a paused current row shows the icon of its kind again and
  // stands out by its colour alone.
  const Icon = isFile ? FileText : isPlaying ? Pause : tab === "voice" ? Mic : Music;
  return (
    <div className="flex min-h-15 flex-wrap items-center gap-x-3 px-4 py-2">
      <IconButton
        label={isFile ? t("Сохранить файл") : isPlaying ? t("Пауза") : t("Слушать")}
        variant={isCurrent ? "primary" : "plain"}
        onClick={act}
        className={isCurrent ? undefined : "bg-surface-4 hover:bg-surface-4/75"}
      >
        <Icon size={19} className={isPlaying ? "fill-current" : undefined} />
      </IconButton>
      <button type="button" tabIndex={-1} onClick={act} className="min-w-0 flex-[1_1_5.5rem] text-left">
        <span
          className={classes(
            "line-clamp-2 text-row font-medium [overflow-wrap:anywhere]",
            isCurrent && "text-primary",
          )}
        >
          {nameOf(row, tab)}
        </span>
        <span className="block truncate text-small text-muted-foreground">{detailsOf(row, tab)}</span>
      </button>
      {/* with large text the buttons wrap below the name */}
      <span className="ml-auto flex">
        {isFile && (
          <IconButton label={t("Сохранить файл")} onClick={act} className="text-muted-foreground">
            <Download size={19} />
          </IconButton>
        )}
        <IconButton label={t("Показать в чате")} onClick={onJump} className="text-muted-foreground">
          <MessageSquareText size={19} />
        </IconButton>
      </span>
    </div>
  );
}
