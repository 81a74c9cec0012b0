import { translate } from "@/platform/i18n";
import type { Message } from "@/server/api/records";
import type { SecretMediaMeta, SecretPayload } from "@/server/secret";
import type { OpenedMessage, Row } from "../types";

type Fields = Partial<Message>;

/**
 * What this page has read, by the sealed text: no two of them are alike. In memory only, so that a chat that is opened
 * again reads at once. null where it can't be opened with this device's key.
 */
export const decryptedPayloads = new Map<string, SecretPayload | null>();
/** The files that this page has opened, by their own key, which stays when the message around it is edited. */
export const secretMediaCache = new Map<string, Fields>();

const VIDEO_NAME = /\.(mp4|mov|m4v|webm)$/i;

/** The other side wrote it: only a number may become a size or a length. */
const numberOr = (value: unknown): number | null =>
  typeof value === "number" && Number.isFinite(value) && value > 0 ? value : null;
const pictureOf = ({ th }: Pick<SecretMediaMeta, "th">): string | null =>
  typeof th === "string" && th ? `data:image/jpeg;base64,${th}` : null;

/** What of a file is known without its key. */
export type FileDescription = Omit<SecretMediaMeta, "key" | "iv" | "size"> & { size?: number };

/** The fields of a message whose file lies at a local address. */
export function secretMediaFields(meta: FileDescription, url: string): Fields {
  const name = String(meta.name || "");
  switch (meta.k) {
    case "image":
      return {
        file_url: url,
        file_name: name || "photo.jpg",
        file_width: numberOr(meta.w),
        file_height: numberOr(meta.h),
        download_only: false,
      };
    case "video":
      return {
        file_url: url,
        file_name: VIDEO_NAME.test(name) ? name : "video.mp4",
        download_only: false,
        poster_url: pictureOf(meta),
      };
    case "audio":
      return { file_url: url, file_name: name || "audio.mp3", download_only: false };
    case "voice":
      return { voice_url: url, voice_duration: numberOr(meta.dur), file_url: null };
    case "round":
      return {
        video_url: url,
        video_duration: numberOr(meta.dur),
        video_mirror: meta.mi === true,
        video_flip: meta.fl === true,
        file_url: null,
        video_poster: pictureOf(meta),
      };
    default:
      return {
        file_url: url,
        file_name: name || "file",
        file_size: numberOr(meta.size),
        download_only: true,
      };
  }
}

/** The row with what was read out of its sealed text; null where this device can't read it. */
export function applyDecryptedPayload(row: Row, payload: SecretPayload | null): Row {
  const cipher = row.cipher ?? "";
  const open = (state: OpenedMessage["state"], fields: Fields, media?: SecretMediaMeta): Row => ({
    ...row,
    opened: { cipher, state, fields, ...(media && { media }) },
  });
  if (!payload) {
    return open("ready", {
      content: translate("🔒 Сообщение не открывается на этом устройстве"),
      entities: null,
      file_url: null,
    });
  }
  const { t: content, e: entities, q: quote, m: media } = payload;
  const fields: Fields = {
    content,
    entities,
    ...(row.reply_to && typeof quote === "string" && { reply_to: { ...row.reply_to, quote } }),
  };
  if (!media) return open("ready", fields);
  const known = secretMediaCache.get(media.key);
  return known ? open("ready", { ...fields, ...known }) : open("loading", fields, media);
}
