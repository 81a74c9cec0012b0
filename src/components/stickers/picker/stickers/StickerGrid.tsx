/*
 * Shows the stickers of the selected pack or the recent ones, or else a notice for locked, failed
 * and empty packs. One watcher on the outer frame catches taps and holds for all cells and turns
 * the id of the pressed one back into a sticker from the current list. The frame stays mounted
 * while the area inside is made anew for each selection, so the watcher outlives a change of pack.
 * Cells therefore need no handlers, which lets them skip renders when neither their sticker nor
 * the editing mode has changed.
 */
import { Plus } from "lucide-react";
import { memo, type ReactNode, useEffect, useEffectEvent, useRef } from "react";
import { Button, classes, MaskIcon } from "@/components/kit";
import { StickerView } from "@/components/stickers/animated";
import { AdultPackNotice } from "@/components/stickers/packs";
import { watchHolds } from "@/platform/holding";
import { haptic } from "@/platform/host";
import { useT } from "@/platform/i18n";
import { appLog } from "@/platform/log";
import type { Sticker } from "@/server/api/records";
import { RECENT } from "@/stores/stickers";
import { useScrollMemory } from "../scroll-memory";

/**
 * How long a press must last to open the effect menu instead of counting as a tap.
 */
const HOLD_MS = 450;
/** Only longer presses are logged as interrupted holds: shorter ones are taps. */
const BROKEN_HOLD_MS = 150;

interface StickerGridProps {
  selected: string;
  /** null while nobody knows. */
  stickers: readonly Sticker[] | null;
  hasFailed: boolean;
  /** For adults, and this user hasn't asked for such packs. */
  isLocked: boolean;
  isSoft: boolean;
  /** A tap changes a sticker instead of sending it. */
  isEditing: boolean;
  onTap: (sticker: Sticker) => void;
  onHold: (sticker: Sticker) => void;
  /** Missing where the user may add nothing. */
  onAdd?: () => void;
  /**
   * Disables both add buttons; tapping and holding stickers still work.
   */
  isBusy: boolean;
}

/** The stickers of one pack, or those sent last. */
export function StickerGrid(props: StickerGridProps) {
  const frame = useRef<HTMLDivElement>(null);
  const { stickers, isEditing } = props;
  // May find nothing, as the list can be null or can have changed since the press began. Tap and
  // hold then do nothing.
  const find = (id: string) => stickers?.find((sticker) => sticker.id === id);
  // The watcher below is set up once with an empty dependency list. As an effect event this still
  // sees the stickers and the onTap of the latest render; a plain closure would keep those of the
  // first.
  const tap = useEffectEvent((id: string) => {
    const sticker = find(id);
    if (sticker) props.onTap(sticker);
  });
  const hold = useEffectEvent((id: string) => {
    const sticker = find(id);
    if (sticker) props.onHold(sticker);
  });
  // Editing turns holds off, so the effect menu can't open while taps are meant for changing
  // stickers.
  const canHold = useEffectEvent(() => !isEditing);
  useEffect(
    () =>
      watchHolds(frame.current!, {
        target: "[data-sticker]",
        holdMs: HOLD_MS,
        canHold: () => canHold(),
        onTap: (id) => tap(id),
        // The second argument is the place of the press, which PackStrip needs for its menu; here
        // the effect menu isn't placed by it.
        onHold: (id, _, pointerType) => {
          haptic("light", 10);
          appLog.info(`sticker hold: меню эффектов (${pointerType})`);
          hold(id);
        },
        onShort: (reason, ms, type) => {
          // A press broken off after 300 ms is logged, one of 100 ms is not.
          if (ms > BROKEN_HOLD_MS) appLog.info(`sticker hold сорвался: ${reason} через ${ms} мс (${type})`);
        },
        onSwallowed: () => appLog.info("sticker hold: click после удержания пропущен"),
      }),
    [],
  );
  return (
    <div ref={frame} className="min-h-0 flex-1">
      {/* the key gives each pack its own scroll position */}
      <Area key={props.selected} {...props} />
    </div>
  );
}

/**
 * Picks one of three views: the adult notice, a centred note, or the grid. Remounting by key means
 * that nothing kept in here carries over from one pack to the next.
 */
function Area({
  selected,
  stickers,
  hasFailed,
  isLocked,
  isSoft,
  isEditing,
  onAdd,
  isBusy,
}: StickerGridProps) {
  const t = useT();
  // The selection is part of the memory's name, so each pack and the recent stickers are
  // remembered apart.
  const scroll = useScrollMemory(`stickers:${selected}`);
  // False while stickers is null, so a list still loading isn't taken for an empty one.
  const isEmpty = stickers?.length === 0;
  // Comes before the notes, so a locked pack shows the notice whether its stickers are missing,
  // failed or empty.
  if (isLocked) {
    return (
      <div className="h-full overflow-y-auto overscroll-contain p-1 pb-(--panel-foot)">
        <AdultPackNotice />
      </div>
    );
  }
  let note: ReactNode = null;
  // While loading without a failure this is false, so neither note nor grid is drawn. A failure
  // shows only when there is no list: stickers already at hand stay visible.
  if (!stickers) note = hasFailed && t("Не удалось загрузить");
  else if (isEmpty)
    note =
      selected === RECENT
        ? t("Здесь появятся стикеры, которые вы отправляете чаще всего")
        : t("В наборе пусто");
  return (
    <div ref={scroll.attach} className="h-full overflow-y-auto overscroll-contain pb-(--panel-foot)">
      {note && (
        <div className="grid justify-items-center gap-3 px-6 py-8 text-center text-row text-balance text-muted-foreground">
          {note}
          {isEmpty && onAdd && (
            <Button size="small" disabled={isBusy} onClick={onAdd}>
              {isBusy ? t("Загрузка…") : t("Добавить стикеры")}
            </Button>
          )}
        </div>
      )}
      {stickers && !isEmpty && (
        <div className={classes("grid gap-1", isSoft ? "grid-cols-5" : "grid-cols-4")}>
          {onAdd && (
            <button
              type="button"
              title={t("Добавить стикеры")}
              aria-label={t("Добавить стикеры")}
              disabled={isBusy}
              onClick={onAdd}
              className={classes(
                CELL,
                "grid place-items-center border border-dashed border-ink/30 text-muted-foreground hover:bg-ink/6 disabled:opacity-50",
              )}
            >
              {isSoft ? <MaskIcon name="stkAdd" size={26} /> : <Plus size={26} />}
            </button>
          )}
          {stickers.map((sticker) => (
            <Cell key={sticker.id} sticker={sticker} isEditing={isEditing} />
          ))}
        </div>
      )}
    </div>
  );
}

/** In a wide panel cells are lower than wide, so that more than one row can be seen. */
const CELL = "press relative aspect-square max-h-28 w-full rounded-input";

/**
 * The memo works because no callbacks are passed in. A handler created anew in each render would
 * make every cell render again with the grid.
 */
const Cell = memo(({ sticker, isEditing }: { sticker: Sticker; isEditing: boolean }) => {
  const t = useT();
  // The label takes the first of emoji and keyword that isn't empty, then a general word, so the
  // button always has a name for screen readers.
  const { id, file_url, emoji, keyword } = sticker;
  return (
    <button
      type="button"
      data-sticker
      data-id={id}
      aria-label={emoji || keyword || t("Стикер")}
      className={classes(
        CELL,
        "flex touch-manipulation flex-col items-center p-1 [-webkit-touch-callout:none] hover:bg-ink/6",
        isEditing && "outline-2 -outline-offset-2 outline-primary/60 outline-dashed",
      )}
    >
      <StickerView url={file_url} alt={emoji ?? ""} className="pointer-events-none min-h-0 w-full flex-1" />
      {keyword && (
        <span className="max-w-full shrink-0 truncate px-1 text-[length:min(var(--text-tiny),3.4vw)] leading-[1.3] text-muted-foreground">
          {keyword}
        </span>
      )}
    </button>
  );
});
