import { copyText } from "@/platform/files";
import { phonePlugin, publicWebBase } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { appLog } from "@/platform/log";
import { cutText } from "@/platform/text";
import type { ChannelRecord } from "@/server/api/records";

/** "copied": the link lies on the clipboard; "shared" and "cancelled": the system showed its own sheet. */
export type ShareOutcome = "copied" | "shared" | "cancelled" | "error";

const escapeSign = (sign: string): string => `%${sign.charCodeAt(0).toString(16)}`;

/** Escapes also what a text's reader takes for the end of a link: that of "Anna K." would lead to "Anna K". */
const escapeId = (id: string): string => encodeURIComponent(id).replace(/[!'()]|\.$/g, escapeSign);

const link = (kind: string, id: string): string => `${publicWebBase()}/${kind}/${escapeId(id)}`;

/** A text that a chat can take as a message: the name, then the link that link cards recognise. */
const message = (title: string, url: string): string => `${title}\n${url}`;

/** The phone's share sheet, else the platform's, else the clipboard, which takes `copied`. */
async function share(
  content: { title?: string; text: string; url?: string },
  copied: string,
): Promise<ShareOutcome> {
  const sheet = phonePlugin("Share") ?? platformShare();
  try {
    if (sheet) {
      await sheet.share(content);
      return "shared";
    }
  } catch (error) {
    const { name, message: reason } = error instanceof Error ? error : new Error(String(error));
    // closing the sheet counts as a failure: the platform names it, the plugin says it in words
    if (name === "AbortError" || /cancel/i.test(reason)) return "cancelled";
    appLog.warn(`share link: ${name} ${reason}`); // browsers refuse the sheet some time after the tap
  }
  try {
    await copyText(copied);
    return "copied";
  } catch {
    return "error";
  }
}

const shareLink = (title: string, url: string): Promise<ShareOutcome> =>
  share({ title, text: title, url }, url);

/** Words without a link of their own. */
export const shareText = (text: string): Promise<ShareOutcome> => share({ text }, text);

function platformShare(): Pick<Navigator, "share"> | undefined {
  return typeof globalThis.navigator?.share === "function" ? globalThis.navigator : undefined;
}

export const profileShareText = (username: string): string =>
  message(translate("Профиль {name} в OVK", { name: username }), link("u", username));
export const shareProfileLink = (username: string): Promise<ShareOutcome> =>
  shareLink(username, link("u", username));

/** A channel without a public name has no page of its own: its link leads to the client. */
const channelLink = ({ username }: Pick<ChannelRecord, "username">): string =>
  username ? link("c", username) : publicWebBase();

export const channelShareText = (channel: ChannelRecord): string =>
  message(translate("Канал «{name}» в OVK", { name: channel.name }), channelLink(channel));
export const shareChannelLink = (channel: ChannelRecord): Promise<ShareOutcome> =>
  shareLink(channel.name, channelLink(channel));

const POST_TITLE_LENGTH = 120;

/** Shares a channel's post. For a post on the Wall `channel` is the Wall's record. */
export function sharePostLink(channel: ChannelRecord, postId: string, text: string): Promise<ShareOutcome> {
  const page = channel.username ? channelLink(channel) : `${publicWebBase()}/wall`;
  const words = text.trim();
  const start = cutText(words, POST_TITLE_LENGTH);
  const title = start === words ? words : `${start}…`;
  return shareLink(title || channel.name, `${page}?post=${encodeURIComponent(postId)}`);
}

export const stickerPackLink = (id: string): string => link("stp", id);
export const shareStickerPackLink = (name: string, id: string): Promise<ShareOutcome> =>
  shareLink(translate("Стикеры «{name}» в OVK", { name }), stickerPackLink(id));
export const shareEmojiPackLink = (name: string, id: string): Promise<ShareOutcome> =>
  shareLink(translate("Эмодзи «{name}» в OVK", { name }), stickerPackLink(id));

export const soundPackLink = (id: string): string => link("sp", id);
export const shareSoundPackLink = (title: string, id: string): Promise<ShareOutcome> =>
  shareLink(translate("Звуки «{name}» в OVK", { name: title }), soundPackLink(id));

export const stationShareLink = (id: string): string => link("air", id);
export const shareStationLink = (title: string, id: string): Promise<ShareOutcome> =>
  shareLink(title, stationShareLink(id));

export const playlistShareLink = (token: string): string => link("pl", token);
export const sharePlaylistLink = (name: string, token: string): Promise<ShareOutcome> =>
  shareLink(translate("Плейлист «{name}» в OVK", { name }), playlistShareLink(token));

export const themeShareLink = (id: string): string => link("t", id);

/** The bot's page opens its app at once when the address says so. */
export const shareBotAppLink = (title: string, username: string): Promise<ShareOutcome> =>
  shareLink(title, `${link("u", username)}?app=1`);
