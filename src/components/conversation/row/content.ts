import { isAudioFile, isPictureFile, isVideoFile } from "@/components/content/attachments";
import { detectBigEmoji } from "@/components/content/emoji";
import { type CardLink, findCardLink } from "@/platform/markup";
import type { Row } from "@/stores/conversation";

/** What the files of several messages are drawn as. */
interface AlbumParts {
  media: readonly Row[];
  audio: readonly Row[];
  captions: readonly Row[];
  files: readonly Row[];
  /** Its messages were forwarded from different people: each caption names its own. */
  isMixed: boolean;
}

/** Where the time stands: at the end of the last text, on the map, or under the bubble. */
type TimePlace = "text" | "caption" | "map" | "below";

/** What a row shows, worked out of its messages. */
export interface RowContent {
  /** The album's first one. */
  message: Row;
  /** More than one message. */
  album: AlbumParts | null;
  /** The share link that gets a card, and the text without it. */
  card: CardLink | null;
  bigEmoji: readonly string[] | null;
  isPicture: boolean;
  /** It stands on the canvas, without a bubble around it. */
  isFrameless: boolean;
  /** There is nothing to show. */
  isEmpty: boolean;
  timePlace: TimePlace;
}

const SEALED: Partial<Row> = { file_url: null, voice_url: null, video_url: null, download_only: false };
const opened = new WeakMap<Row, Row>();

/** The message as it is shown: decrypted, and without files that can't be shown yet. */
export function shownOf(row: Row): Row {
  if (!row.cipher && !row.opened) return row;
  let shown = opened.get(row);
  if (!shown) {
    shown = { ...row, ...(row.opened?.state !== "ready" && SEALED), ...row.opened?.fields };
    opened.set(row, shown);
  }
  return shown;
}

/** Whom or what a message was forwarded from. */
export const originOf = ({ forwarded_from, forwarded_title }: Row): string =>
  forwarded_from?.username || forwarded_title || "";

export function partsOf(items: readonly Row[]): AlbumParts {
  const kindOf = (row: Row) => {
    const { file_name, file_url, download_only } = row;
    if (isAudioFile(file_name, file_url)) return "audio";
    const isMedia = isPictureFile(row) || isVideoFile(file_name, file_url);
    return isMedia && !download_only ? "media" : "files";
  };
  const withFile = items.filter(({ file_url }) => file_url);
  return {
    media: withFile.filter((row) => kindOf(row) === "media"),
    audio: withFile.filter((row) => kindOf(row) === "audio"),
    files: withFile.filter((row) => kindOf(row) === "files"),
    captions: items.filter(({ content }) => content?.trim()),
    isMixed: new Set(items.map(originOf)).size > 1,
  };
}

function bigEmojiOf(message: Row): string[] | null {
  const { content, entities, reply_to, forwarded_from, forwarded_title } = message;
  const { file_url, sticker, sound, video_url, geo_lat } = message;
  const hasMore =
    reply_to ||
    forwarded_from ||
    forwarded_title ||
    file_url ||
    sticker ||
    sound ||
    video_url ||
    geo_lat != null;
  const isPlain = !entities?.some(({ type }) => type !== "custom_emoji");
  return content && !hasMore && isPlain ? detectBigEmoji(content) : null;
}

function hasNoFrame(message: Row, album: AlbumParts | null, isPicture: boolean): boolean {
  const { content, sticker, sound, video_url, reply_to } = message;
  if (content || sound) return false;
  if (sticker) return !reply_to;
  if (album) return album.audio.length + album.files.length + album.captions.length === 0;
  return isPicture || Boolean(video_url && !reply_to);
}

function timePlaceOf(message: Row, album: AlbumParts | null, isFrameless: boolean): TimePlace {
  if (isFrameless) return "below";
  if (isGeoMessage(message)) return "map";
  if (album && album.captions.length > 0) {
    return album.media.length + album.audio.length + album.files.length === 0 ? "caption" : "below";
  }
  return message.content || isSealed(message) ? "text" : "below";
}

/** Not decrypted on this device yet; most will turn out to be texts. */
export const isSealed = ({ cipher, opened, content }: Row): boolean =>
  Boolean(cipher) && !opened && content == null;

/** 0 is a latitude too. */
export const isGeoMessage = ({ geo_lat, geo_lng }: Row): boolean => geo_lat != null && geo_lng != null;

export function contentOf(items: readonly [Row, ...Row[]], isBroken = false, isSecret = false): RowContent {
  const [message] = items;
  const album = items.length > 1 ? partsOf(items) : null;
  const isPicture = !album && !isBroken && isPictureFile(message);
  const bigEmoji = album ? null : bigEmojiOf(message);
  const isFrameless = bigEmoji !== null || hasNoFrame(message, album, isPicture);
  const { content, file_url, sticker, voice_url, video_url, action, cipher, sound, delivery } = message;
  const hasAnything = content || file_url || sticker || voice_url || video_url || action || cipher || sound;
  return {
    message,
    album,
    // a card asks the server about its link, which would tell it what a secret message says
    card: content && !isSecret ? findCardLink(content, message.entities) : null,
    bigEmoji,
    isPicture,
    isFrameless,
    isEmpty: !hasAnything && !delivery && !isGeoMessage(message),
    timePlace: timePlaceOf(message, album, isFrameless),
  };
}
