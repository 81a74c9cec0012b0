/*
 * Draws a map that can't be moved, out of picture tiles with an SVG pin over them. `tilesFor`
 * turns the point and the size into tiles with pixel offsets, and these are laid in a layer as
 * wide as the asked width. The layer and the pin are both placed from the centre, so they stay
 * together when the bubble is narrower than that.
 */
import { useMemo } from "react";
import { classes } from "@/components/kit";
import { config } from "@/platform/config";
import { keepPicture } from "@/platform/pictures";
import { useTheme } from "@/stores/theme";
import { type MapView, TILE_SIZE, tilesFor } from "./tiles";

/**
 * `zoom` is taken out and put back only to make it optional.
 */
interface MapTilePreviewProps extends Omit<MapView, "zoom"> {
  zoom?: number;
}

/**
 * The pin's tip lies at 22.5 of 24 units, about 34 of 36 pixels down, hence `PIN_PX - 2`: at a
 * height of 150 the pin starts at 41 and its tip meets the middle, 75.
 */
const PIN_PX = 36;

/** A still map with a pin in its middle. */
export function MapTilePreview({ lat, lng, width, height, zoom = 15 }: MapTilePreviewProps) {
  const isDark = useTheme().base === "dark";
  // The view object is new at each render, so the memo hangs on its numbers instead.
  const tiles = useMemo(() => tilesFor({ lat, lng, width, height, zoom }), [lat, lng, width, height, zoom]);
  // With a width of 240 the layer starts 120 pixels left of the centre; a bubble of 200 cuts 20
  // from either side.
  return (
    <span
      aria-hidden
      className="relative block max-w-full overflow-hidden bg-[#e8e4dc] text-left"
      style={{ width, height }}
    >
      <span
        className={classes(
          "absolute inset-y-0 left-1/2",
          // in this order: the colours come out as those of a map by night
          isDark && "[filter:invert(1)_hue-rotate(180deg)_brightness(0.85)_contrast(0.9)]",
        )}
        // a narrow bubble shows less of both sides
        style={{ marginLeft: -width / 2 }}
      >
        {tiles.map(({ path, left, top }) => (
          <img
            key={`${left} ${path}`}
            src={config.webHost + path}
            alt=""
            loading="lazy"
            draggable={false}
            onLoad={keepPicture}
            referrerPolicy="strict-origin-when-cross-origin"
            className="absolute max-w-none"
            style={{ left, top, width: TILE_SIZE, height: TILE_SIZE }}
          />
        ))}
      </span>
      <svg
        viewBox="0 0 24 24"
        aria-hidden
        className="absolute fill-primary stroke-white drop-shadow-md"
        strokeWidth={1.5}
        style={{
          left: `calc(50% - ${PIN_PX / 2}px)`,
          top: height / 2 - (PIN_PX - 2),
          width: PIN_PX,
          height: PIN_PX,
        }}
      >
        <path d="M12 22.5c-.5 0-7.5-7-7.5-13a7.5 7.5 0 0 1 15 0c0 6-7 13-7.5 13z" />
        <circle cx="12" cy="9.5" r="2.6" className="fill-white stroke-none" />
      </svg>
      <span className="absolute right-0 bottom-0 bg-white/50 px-1 text-[9px] leading-3 text-black">
        © OpenStreetMap
      </span>
    </span>
  );
}
