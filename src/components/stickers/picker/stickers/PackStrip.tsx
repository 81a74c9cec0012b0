/*
 * Draws a sideways scrolling row with the tools first, then the recent stickers, then a tab for
 * each pack. The tools have click handlers of their own, while taps and holds on pack tabs are
 * caught by one watcher on the outer frame, which finds them by their data attributes. The inner
 * element is the one that scrolls and whose position is remembered. Selection lives in the parent:
 * a tab reports its id, and when the selected id comes back changed, the strip scrolls that tab
 * into view.
 */
import { Brush, Check, Plus } from "lucide-react";
import { type ReactNode, useEffect, useEffectEvent, useRef } from "react";
import { classes, MaskIcon } from "@/components/kit";
import { StickerView } from "@/components/stickers/animated";
import { watchHolds } from "@/platform/holding";
import { haptic } from "@/platform/host";
import { useT } from "@/platform/i18n";
import type { Point } from "@/platform/point";
import type { StickerPack } from "@/server/api/records";
import { RECENT } from "@/stores/stickers";
import { useScrollMemory } from "../scroll-memory";
import { turnSideways } from "../sideways";

const HOLD_MS = 500;
const STILL_PX = 8;

interface PackStripProps {
  packs: readonly StickerPack[];
  /**
   * A pack's id, RECENT for the recent stickers, or null, in which case nothing is highlighted.
   */
  selected: string | null;
  isSoft: boolean;
  onSelect: (id: string) => void;
  onNew: () => void;
  onDraw?: () => void;
  /** Missing where the open pack isn't one's own. */
  edit?: { isOn: boolean; onToggle: () => void };
  /** Missing while no pack is open. */
  onActions?: () => void;
  onMenu: (id: string, at: Point) => void;
}

/** What can be done with packs, and the packs themselves. */
export function PackStrip({ packs, selected, isSoft, edit, ...act }: PackStripProps) {
  const t = useT();
  // Rendered unconditionally, so it is set by the time the effect below hands it to the watcher.
  const frame = useRef<HTMLDivElement>(null);
  const scroll = useScrollMemory("stickers:strip", "x");
  // The watcher is set up once, on mount. Effect events let its callbacks reach the newest props
  // without setting it up again, which could break off a press in progress.
  const select = useEffectEvent(act.onSelect);
  const openMenu = useEffectEvent(act.onMenu);
  useEffect(
    () =>
      watchHolds(frame.current!, {
        target: "[data-pack]",
        holdMs: HOLD_MS,
        stillPx: STILL_PX,
        holdsMouse: false,
        hasRightClick: true,
        // Pack tabs have no onClick, so this is how a tap on one selects it. Adding an onClick as
        // well would select twice.
        onTap: (id) => select(id),
        onHold: (id, at) => {
          haptic("light");
          openMenu(id, at);
        },
      }),
    [],
  );
  useEffect(() => turnSideways(scroll.current), [scroll]);
  // The selection already dealt with. It starts as the first one, so mounting doesn't scroll and
  // the position is left to the scroll memory.
  const shown = useRef(selected);
  useEffect(() => {
    if (shown.current === selected) return;
    shown.current = selected;
    // a new pack stands at the end, perhaps out of view
    const chosen = frame.current?.querySelector("[data-pack][aria-pressed=true]");
    // With "nearest" a tab that is already in full view doesn't move the strip. Choosing the
    // recent stickers finds no element here, as their button has no data-pack.
    chosen?.scrollIntoView({ block: "nearest", inline: "nearest" });
  }, [selected]);
  return (
    <div ref={frame} className="shrink-0">
      <div
        ref={scroll.attach}
        className="flex items-center gap-0.5 overflow-x-auto overscroll-contain pb-1 [scrollbar-width:none]"
      >
        <Tool label={t("Новый набор")} onClick={act.onNew}>
          <Plus size={20} />
        </Tool>
        {act.onDraw && (
          <Tool label={t("Нарисовать граффити")} onClick={act.onDraw}>
            <Brush size={18} />
          </Tool>
        )}
        {edit && (
          <Tool
            label={edit.isOn ? t("Готово") : t("Изменить стикеры")}
            isOn={edit.isOn}
            onClick={edit.onToggle}
          >
            {edit.isOn ? <Check size={19} /> : <MaskIcon name="pencil" size={18} />}
          </Tool>
        )}
        {act.onActions && (
          <Tool label={t("Действия с набором")} onClick={act.onActions}>
            <MaskIcon name="actMore" size={19} />
          </Tool>
        )}
        <Tool
          label={t("Недавние")}
          isOn={selected === RECENT}
          onClick={() => act.onSelect(RECENT)}
          className={isSoft ? undefined : "w-auto gap-1.5 px-3 text-small font-medium"}
        >
          <MaskIcon name="stkRecent" size={20} />
          {!isSoft && t("Недавние")}
        </Tool>
        {packs.map(({ id, name, preview }) => (
          <button
            key={id}
            type="button"
            data-pack
            data-id={id}
            title={name}
            aria-label={name}
            aria-pressed={id === selected}
            className={classes(
              TOOL,
              isSoft ? "w-10" : "max-w-40 px-3 text-small font-medium",
              id === selected ? "bg-surface-4 text-foreground" : "text-muted-foreground hover:bg-ink/6",
            )}
          >
            {isSoft ? (
              <PackFace name={name} first={preview?.[0]} />
            ) : (
              <span className="truncate">{name}</span>
            )}
          </button>
        ))}
      </div>
    </div>
  );
}

/**
 * Shared by tools and pack tabs, which keeps them at one height in the row.
 */
const TOOL = "press flex h-10 shrink-0 items-center justify-center rounded-[12px]";

interface ToolProps {
  label: string;
  onClick: () => void;
  /**
   * Left undefined for plain actions, so that aria-pressed is omitted and they aren't announced as
   * toggles.
   */
  isOn?: boolean;
  className?: string;
  children: ReactNode;
}

const Tool = ({ label, isOn, onClick, className, children }: ToolProps) => (
  <button
    type="button"
    title={label}
    aria-label={label}
    aria-pressed={isOn}
    onClick={onClick}
    className={classes(
      TOOL,
      "w-10",
      isOn ? "bg-surface-4 text-foreground" : "text-muted-foreground hover:bg-ink/6",
      className,
    )}
  >
    {children}
  </button>
);

/**
 * The tab's face in the soft style: the pack's first preview sticker, held still, or a letter if
 * there is none.
 */
function PackFace({ name, first }: { name: string; first?: string }) {
  if (first) return <StickerView url={first} loop={false} className="pointer-events-none size-7" />;
  // Spreading splits by code points, so an emoji at the start isn't cut in half as name[0] would
  // do. "кот" gives "К", and a name of blanks gives "?".
  return <span className="text-row font-semibold">{[...name.trim()][0]?.toUpperCase() ?? "?"}</span>;
}
