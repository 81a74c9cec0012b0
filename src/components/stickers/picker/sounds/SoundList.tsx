/*
 * Draws rows of sounds, each with one button to hear it and another to choose it. It holds neither
 * choice itself: both come in as ids and go back through callbacks, with null for taking it back.
 * Its own state is how many rows are drawn, which grows as the user scrolls through a search.
 */
import { Check, Square } from "lucide-react";
import { useState } from "react";
import { classes, IconButton, MaskIcon } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { NotificationSound } from "@/server/api/records";
import { useScrollMemory } from "../scroll-memory";

/** A pack is short, but a search may find thousands: its first rows, more as one scrolls. */
const FIRST_ROWS = 40;
/**
 * New rows are added this far before the end, so that scrolling doesn't run into it.
 */
const NEAR_END_PX = 400;

interface SoundListProps {
  /**
   * Null for a search: its place isn't remembered, and its rows are drawn in portions.
   */
  memoryKey: string | null;
  sounds: readonly NotificationSound[];
  /** What stands below a sound's name. */
  noteOf?: (sound: NotificationSound) => string;
  selectedId: string | null;
  onSelect: (sound: NotificationSound | null) => void;
  /**
   * Independent of the choice: one sound can play while another is selected.
   */
  heardId: string | null;
  onHear: (sound: NotificationSound | null) => void;
}

export function SoundList({ memoryKey, sounds, noteOf, heardId, onHear, ...choice }: SoundListProps) {
  const t = useT();
  const scroll = useScrollMemory(memoryKey);
  // A remembered place can be restored only when the content is long enough, so with a key all
  // rows are drawn at once. The value is taken at mounting: the parent must give a new `key` when
  // the list changes its kind.
  const [drawn, setDrawn] = useState(memoryKey === null ? FIRST_ROWS : Number.POSITIVE_INFINITY);
  return (
    <div
      ref={scroll.attach}
      onScroll={({ currentTarget: { scrollTop, clientHeight, scrollHeight } }) => {
        // With 1760 px of rows in an area of 300 px, this holds once `scrollTop` passes 1060.
        const isNearEnd = scrollTop + clientHeight > scrollHeight - NEAR_END_PX;
        // Ends when all rows are drawn; an infinite `drawn` never gets here.
        if (isNearEnd && drawn < sounds.length) setDrawn(drawn + FIRST_ROWS);
      }}
      className="min-h-0 flex-1 overflow-y-auto overscroll-contain pb-(--panel-foot)"
    >
      {sounds.length === 0 && (
        <p className="py-8 text-center text-row text-muted-foreground">{t("Ничего не найдено")}</p>
      )}
      {sounds.slice(0, drawn).map((sound) => {
        // Pressing the chosen row again hands null to `onSelect`, which takes the choice back.
        const isChosen = sound.id === choice.selectedId;
        const isHeard = sound.id === heardId;
        return (
          <div
            key={sound.id}
            className={classes("flex min-h-11 items-center rounded-input", isChosen && "bg-primary/10")}
          >
            <IconButton
              label={isHeard ? t("Остановить") : t("Прослушать")}
              onClick={() => onHear(isHeard ? null : sound)}
              className="text-primary"
            >
              {isHeard ? <Square size={14} fill="currentColor" /> : <MaskIcon name="soundPlay" size={16} />}
            </IconButton>
            <button
              type="button"
              aria-pressed={isChosen}
              onClick={() => choice.onSelect(isChosen ? null : sound)}
              className="flex min-h-11 min-w-0 flex-1 items-center gap-2 rounded-input pr-3 text-left hover:bg-ink/6"
            >
              <span className="grid min-w-0 flex-1 pl-1">
                <span className="truncate text-row">{sound.name}</span>
                {noteOf && <span className="truncate text-small text-muted-foreground">{noteOf(sound)}</span>}
              </span>
              {isChosen && <Check size={18} className="shrink-0 text-primary" />}
            </button>
          </div>
        );
      })}
    </div>
  );
}
