/*
 * Places the tiles of a call on the stage and holds what the viewer has chosen: the pinned tile,
 * the screens sent back and the person whose volume panel is open. On each drawing `mainTile`
 * picks a large tile, or none, from those choices and the active speaker. The measured size then
 * turns that into rectangles, and a tap changes the choices for the next drawing. Mode and volumes
 * belong to the parent and change only through its callbacks.
 */
import { X } from "lucide-react";
import { useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from "react";
import { Avatar, IconButton } from "@/components/kit";
import { listen } from "@/platform/cleanup";
import { useT } from "@/platform/i18n";
import { useBackAction } from "@/platform/viewport";
import type { AudioLevels } from "@/stores/calls";
import { CallTile } from "./CallTile";
import { VideoHoles } from "./FilmHole";
import { gridLayout, speakerLayout, type TileRect } from "./layout";
import { useSpeaking } from "./speaking";
import { mainTile, type StageTile } from "./tiles";
import { VolumeKey, VolumeSlider, volumePercent } from "./Volume";

/** Narrower tiles have no room for a volume button. */
const KEY_FROM_PX = 120;

/**
 * Gives a ref for the box and the size of that box. The ref must be on an element by the first
 * layout effect, which reads it without a check.
 */
function useSize() {
  const box = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState({ width: 0, height: 0 });
  useLayoutEffect(() => {
    const element = box.current!;
    const measure = () => {
      const { width, height } = element.getBoundingClientRect();
      // Keeping the held object lets React skip the drawing when neither side has changed by a
      // whole pixel: 400 to 400.6 changes nothing, 400 to 401 does.
      setSize((held) =>
        Math.abs(held.width - width) >= 1 || Math.abs(held.height - height) >= 1 ? { width, height } : held,
      );
    };
    // Runs before the browser paints, so the 0 by 0 of the first drawing is never seen.
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, []);
  return [box, size] as const;
}

export type StageMode = "grid" | "speaker";

interface CallStageProps {
  tiles: readonly StageTile[];
  /** The phone draws the films, under the page. */
  native?: boolean;
  mode: StageMode;
  onModeChange: (mode: StageMode) => void;
  getLevels: () => Promise<AudioLevels>;
  volumes: Readonly<Record<string, number>>;
  onVolume: (id: string, volume: number) => void;
}

/** Everybody in a group's call, and every screen that is shown. */
export function CallStage({
  tiles,
  native = false,
  mode,
  onModeChange,
  getLevels,
  volumes,
  onVolume,
}: CallStageProps) {
  const [box, { width, height }] = useSize();
  const [pinnedId, setPinned] = useState<string | null>(null);
  const [sentBack, setSentBack] = useState<ReadonlySet<string>>(new Set());
  const [volumeId, setVolumeId] = useState<string | null>(null);
  const selfId = tiles.find(({ self }) => self)?.id ?? "self";
  const { speaking, activeSpeaker } = useSpeaking(getLevels, selfId);
  // a screen that is shown again is a new one: it may stand large again
  const stillThere = [...sentBack].filter((id) => tiles.some((tile) => tile.id === id));
  // React allows a component to set its own state while drawing. The size check ends the loop: the
  // second pass finds nothing more to drop.
  if (stillThere.length < sentBack.size) setSentBack(new Set(stillThere));

  const main = mainTile(tiles, { mode, pinnedId, sentBack, activeSpeaker });
  // One string in place of the list, so that a new array with the same ids in the same order isn't
  // laid out again. An id must not hold a space, as `split` would tear it in two.
  const ids = tiles.map(({ id }) => id).join(" ");
  const mainId = main?.id;
  const rects = useMemo((): ReadonlyMap<string, TileRect> => {
    const all = ids ? ids.split(" ") : [];
    if (!mainId) {
      const grid = gridLayout(all.length, width, height);
      return new Map(all.flatMap((id, at) => (grid[at] ? [[id, grid[at]] as const] : [])));
    }
    // The strip keeps the order of the tiles: with b large among a, b and c, a takes place 0 and c
    // place 1. The strip has exactly as many places as there are others.
    const others = all.filter((id) => id !== mainId);
    const { main: large, strip } = speakerLayout(others.length, width, height);
    return new Map([[mainId, large] as const, ...others.map((id, at) => [id, strip[at]!] as const)]);
  }, [ids, mainId, width, height]);

  const tap = (tile: StageTile) => {
    // Compared by identity, so `mainTile` has to hand back an element of `tiles` itself, not a
    // copy.
    if (tile !== main) {
      setPinned(tile.id);
      return;
    }
    // A tap on the large tile undoes what may have made it large: the pin, the shown screen and
    // the speaker mode. A pin or mode left standing could bring a large tile straight back.
    setPinned(null);
    if (tile.screen) setSentBack(new Set(sentBack).add(tile.id));
    if (mode === "speaker") onModeChange("grid");
  };
  const volumeOf = (id: string) => volumes[id] ?? 1;
  // Looked up on each drawing, so the panel goes away with its tile when that person leaves.
  const louder = tiles.find(({ id }) => id === volumeId);
  return (
    <div ref={box} className="relative min-h-0 flex-1">
      {native && <VideoHoles />}
      {tiles.map((tile) => {
        const rect = rects.get(tile.id);
        // The grid gives no rectangles when the stage has no room, and then nothing is drawn.
        if (!rect) return null;
        const isSmall = main !== null && tile !== main;
        // In the grid no tile is small, so for others the width alone decides: 120 px has a key,
        // 119 px has none.
        const hasKey = !tile.self && !isSmall && rect.w >= KEY_FROM_PX;
        return (
          <CallTile
            key={tile.id}
            tile={tile}
            rect={rect}
            native={native}
            speaking={!tile.screen && speaking.includes(tile.id)}
            pinned={tile.id === pinnedId}
            small={isSmall}
            main={tile === main}
            volume={volumeOf(tile.id)}
            onTap={() => tap(tile)}
            onVolume={hasKey ? () => setVolumeId(tile.id) : undefined}
          />
        );
      })}
      {louder && (
        <VolumePanel
          key={louder.id}
          tile={louder}
          volume={volumeOf(louder.id)}
          onVolume={(volume) => onVolume(louder.id, volume)}
          onClose={() => setVolumeId(null)}
        />
      )}
    </div>
  );
}

interface VolumePanelProps {
  tile: StageTile;
  volume: number;
  onVolume: (volume: number) => void;
  onClose: () => void;
}

/**
 * Takes the focus when it appears and gives it back when it goes. The stage keys it by tile id, so
 * another person gets a newly mounted panel.
 */
function VolumePanel({ tile: { id, name, avatarUrl }, volume, onVolume, onClose }: VolumePanelProps) {
  const t = useT();
  const panel = useRef<HTMLDivElement>(null);
  // Lets the effect below run once and still call the newest `onClose`, which the stage makes anew
  // on each drawing.
  const close = useEffectEvent(onClose);
  useBackAction(true, onClose);
  useLayoutEffect(() => {
    // Read before the focus moves, or the panel would later give the focus back to its own slider.
    const opener = document.activeElement;
    panel.current?.querySelector("input")?.focus();
    // heard before the call's own handler, which would fold the call away
    const stopListening = listen(
      window,
      "keydown",
      (event: KeyboardEvent) => {
        if (event.key !== "Escape") return;
        event.stopPropagation();
        close();
      },
      { capture: true },
    );
    return () => {
      stopListening();
      if (opener instanceof HTMLElement) opener.focus();
    };
  }, []);
  return (
    <div
      ref={panel}
      className="plate-raised absolute inset-x-3 bottom-3 z-10 mx-auto max-w-90 rounded-card bg-popover p-3 text-popover-foreground"
    >
      <div className="flex items-center gap-2.5">
        <Avatar id={id} avatarUrl={avatarUrl} className="size-9 rounded-pill" />
        <span className="min-w-0 flex-1 truncate text-row font-semibold">{name}</span>
        <IconButton label={t("Закрыть")} onClick={onClose}>
          <X size={18} />
        </IconButton>
      </div>
      <div className="flex items-center gap-2">
        <span className="relative grid min-w-0 flex-1">
          <span aria-hidden className="absolute top-1/2 left-1/2 h-3 w-0.5 -translate-1/2 bg-ink/25" />
          <VolumeSlider name={name} volume={volume} onVolume={onVolume} />
        </span>
        <span className="figures w-12 text-right text-small">{volumePercent(volume)}</span>
        <VolumeKey name={name} volume={volume} onVolume={onVolume} />
      </div>
    </div>
  );
}
