/*
 * Draws one tile at the rectangle it is given, with the name, the speaking ring and the volume
 * button above the picture. A film drawn by the phone gets a `FilmHole` in place of the face. In
 * the page a `StreamVideo` lies over the `Face`, which shows through until the first frame;
 * without a film the `Face` stands alone. The tile holds no state: taps and the wish to change the
 * volume go up through callbacks.
 */
import { MicOff, Pin } from "lucide-react";
import { Avatar, classes, IconButton } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { FilmHole } from "./FilmHole";
import type { TileRect } from "./layout";
import { StreamVideo } from "./StreamVideo";
import { type StageTile, tileHue } from "./tiles";
import { VolumeIcon } from "./Volume";

/**
 * The glow in `Face` repeats this colour as `rgb(61 220 132 / 45%)`, so the two must change
 * together.
 */
const SPEAKING = "#3ddc84";
/**
 * In pixels, for the corners of the hole. It must equal the `rounded-[14px]` of the tile and its
 * ring, or the film's corners wouldn't meet theirs.
 */
const RADIUS = 14;

interface CallTileProps {
  tile: StageTile;
  /**
   * Counted from the corner of the stage's box, which is the positioned parent.
   */
  rect: TileRect;
  /** The phone draws the films. */
  native: boolean;
  speaking: boolean;
  pinned: boolean;
  /** In the strip beside the main tile. */
  small: boolean;
  /**
   * Never true together with `small`; in the grid both are false.
   */
  main: boolean;
  /**
   * Only picks the icon on the button; the sound isn't set here.
   */
  volume: number;
  onTap: () => void;
  /** Opens the volume; not for oneself, nor on small tiles. */
  onVolume?: () => void;
}

/** Shown without a film: the avatar in a glow of the person's own colour. */
function Face({ tile, rect, speaking, small }: Pick<CallTileProps, "tile" | "rect" | "speaking" | "small">) {
  const t = useT();
  // Two fifths of the shorter side, held between 28 and 136 px: a tile of 120 by 160 gives 48, one
  // of 395 by 346 would give 138 and is cut to 136, and a side of 50 would give 20 and is raised
  // to 28.
  const size = Math.round(Math.max(28, Math.min(136, 0.4 * Math.min(rect.w, rect.h))));
  const glow = `radial-gradient(circle, hsl(${tileHue(tile.id)} 60% 55% / 30%), transparent 70%)`;
  return (
    <span
      className="grid size-full place-content-center justify-items-center gap-2 bg-surface-3"
      style={{ backgroundImage: glow }}
    >
      <span
        className={classes("rounded-pill transition-shadow duration-normal", tile.connecting && "opacity-50")}
        style={{
          width: size,
          height: size,
          boxShadow: speaking ? `0 0 0 3px ${SPEAKING}, 0 0 24px rgb(61 220 132 / 45%)` : undefined,
        }}
      >
        <Avatar id={tile.id} avatarUrl={tile.avatarUrl} className="size-full rounded-pill" />
      </span>
      {tile.connecting && !small && <span className="text-small opacity-80">{t("Подключение…")}</span>}
    </span>
  );
}

/**
 * The ring and the name let the pointer through, so a press on them still reaches the button
 * below. The volume button is a sibling of that button, not its child: buttons may not be nested,
 * and its press must not count as a tap on the tile.
 */
export function CallTile({
  tile,
  rect,
  native,
  speaking,
  pinned,
  small,
  main,
  volume,
  onTap,
  onVolume,
}: CallTileProps) {
  const t = useT();
  const name = tile.self ? t("Вы") : tile.name;
  return (
    <div
      className={classes(
        "absolute overflow-hidden rounded-[14px]",
        // no transition where the phone draws the films: they wouldn't move along
        !native && "transition-[left,top,width,height] duration-300 ease-out motion-reduce:transition-none",
      )}
      style={{ left: rect.x, top: rect.y, width: rect.w, height: rect.h }}
    >
      <button
        type="button"
        aria-label={main ? t("Показать всех") : t("Развернуть: {name}", { name })}
        onClick={onTap}
        className="focus-inside relative block size-full"
      >
        {tile.video && native ? (
          <FilmHole peerId={tile.self ? undefined : tile.id} r={RADIUS} fit={tile.screen} />
        ) : (
          <Face tile={tile} rect={rect} speaking={speaking} small={small} />
        )}
        {tile.video && !native && tile.stream && (
          <StreamVideo
            stream={tile.stream}
            isWhole={tile.screen}
            isMirrored={tile.self && tile.mirrored}
            className="absolute inset-0"
          />
        )}
      </button>
      <span
        aria-hidden
        className={classes(
          "pointer-events-none absolute inset-0 rounded-[14px] transition-opacity duration-normal",
          !speaking && "opacity-0",
        )}
        style={{ boxShadow: `inset 0 0 0 3px ${SPEAKING}` }}
      />
      <span
        className={classes(
          "pointer-events-none absolute bottom-2 left-2 flex max-w-[calc(100%-16px)] items-center gap-1.5 rounded-pill bg-black/55 text-white",
          small ? "px-2 py-0.5 text-tiny" : "px-2.5 py-1 text-small",
        )}
      >
        {tile.muted && (
          <MicOff
            size={14}
            role="img"
            aria-label={t("Микрофон выключен")}
            className="shrink-0 text-[#ff6961]"
          />
        )}
        {pinned && <Pin size={13} aria-hidden className="shrink-0" />}
        <span className="truncate">{name}</span>
      </span>
      {onVolume && (
        <IconButton
          label={t("Громкость: {name}", { name })}
          onClick={onVolume}
          className="absolute top-2 right-2 size-9 bg-black/55 text-white hover:bg-black/70"
        >
          <VolumeIcon volume={volume} size={18} />
        </IconButton>
      )}
    </div>
  );
}
