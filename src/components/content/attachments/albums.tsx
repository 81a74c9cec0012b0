/*
 * Lays out the tiles of an album, differently in a bubble and in a post. A bubble has a grid of
 * two columns, or of three from five items on. In a post, three items have a layout of their own,
 * and other counts are cut into rows by albumRowSizes, with cellRatio giving the shape of each
 * row's cells.
 */
import { classes } from "@/components/kit";
import { AlbumTile, type MediaItem, type OpenItem } from "./AlbumTile";
import { albumRowSizes, cellRatio } from "./album-layout";
import type { LocalMedia } from "./useAttachedMedia";

interface MessageAlbumGridProps {
  items: readonly MediaItem[];
  localMap?: LocalMedia;
  onOpen?: OpenItem;
  className?: string;
}

/** An album in a bubble: squares, row by row. */
export function MessageAlbumGrid({ items, localMap, onOpen, className }: MessageAlbumGridProps) {
  return (
    <div
      className={classes(
        "grid w-[min(320px,72vw-42px)] max-w-full gap-0.5 overflow-hidden rounded-[12px]",
        items.length >= 5 ? "grid-cols-3" : "grid-cols-2",
        className,
      )}
    >
      {items.map((item) => (
        <AlbumTile key={item.id} item={item} localMap={localMap} onOpen={onOpen} />
      ))}
    </div>
  );
}

interface PostAlbumGridProps {
  items: readonly MediaItem[];
  onOpen?: OpenItem;
  className?: string;
}

/** An album across a post. */
export function PostAlbumGrid({ items, onOpen, className }: PostAlbumGridProps) {
  const tile = (item: MediaItem) => <AlbumTile key={item.id} item={item} onOpen={onOpen} fill />;
  const frame = "w-full gap-0.5 overflow-hidden rounded-[10px]";
  // In a frame of 300 by 200 the wide column is about 200 across, so the first tile, two rows
  // high, is nearly square, and so are the two stacked beside it.
  if (items.length === 3) {
    return (
      <div
        className={classes(
          frame,
          "grid aspect-3/2 grid-cols-[2fr_1fr] grid-rows-2 [&>*]:first:row-span-2",
          className,
        )}
      >
        {items.map(tile)}
      </div>
    );
  }
  // Counts the items already given to rows, so the sizes must be taken in order. Seven items give
  // the sizes 2, 2, 3 and the slices 0 to 2, 2 to 4 and 4 to 7.
  let placed = 0;
  const rows = albumRowSizes(items.length).map((size) => {
    placed += size;
    return items.slice(placed - size, placed);
  });
  return (
    <div className={classes(frame, "flex flex-col", className)}>
      {rows.map((row) => (
        <div key={row[0]?.id} className="flex gap-0.5">
          {row.map((item) => (
            <div key={item.id} className="min-w-0 flex-1" style={{ aspectRatio: cellRatio(row) }}>
              {tile(item)}
            </div>
          ))}
        </div>
      ))}
    </div>
  );
}
