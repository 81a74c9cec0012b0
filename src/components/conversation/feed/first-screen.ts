import type { Row, RowList } from "@/stores/conversation";
import { NEWEST_ROWS, type RowWindow } from "./row-window";
import type { Folded } from "./rows";

const LINE_PX = 22;
const LINE_LETTERS = 50;
const FEWEST = 6;
/** The height of the header and the composer. */
const FRAME_PX = 165;
const QUOTE_PX = 44;
const REACTIONS_PX = 32;

/** Includes the gap above. Rather too low: with too few rows there would be a hole at the top for a frame. */
function guessHeight(row: Row): number {
  const message = { ...row, ...row.opened?.fields };
  const { content, file_url, file_width, voice_url, sticker, video_url, geo_lat, reply_to, reactions } =
    message;
  const isTall = sticker || video_url || geo_lat != null || (file_url && file_width && !row.download_only);
  const lines = Math.floor((content?.length ?? 0) / LINE_LETTERS) * LINE_PX;
  return (
    (isTall ? 170 : file_url || voice_url ? 64 : 48) +
    lines +
    (reply_to ? QUOTE_PX : 0) +
    (reactions?.length ? REACTIONS_PX : 0)
  );
}

/** The newest rows that fill the screen. */
export function firstScreen(rows: readonly Folded[], { byKey }: RowList, height: number): RowWindow {
  let count = 0;
  for (
    let filled = 0;
    filled < height - FRAME_PX && count < NEWEST_ROWS.rowWindow && count < rows.length;
    count++
  ) {
    filled += guessHeight(byKey.get(rows.at(-1 - count)![0]!)!);
  }
  return { rowWindow: Math.max(FEWEST, count), below: 0 };
}
