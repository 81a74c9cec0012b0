import { config } from "@/platform/config";
import type { TextEntity } from "@/server/api/records";
import { findAddresses, withScheme } from "./addresses";

const SHARE_PATH = /^\/(?:u|c|sp|stp|t|pl|air)\/[^/]+\/?$/;

interface ChannelLinkRef {
  handle: string;
  post?: string;
}

export interface ContentLinkRef {
  kind: "sound" | "sticker" | "theme";
  id: string;
}

/** Where a share link of this service leads in the client; null for every other address. */
export function parseAppLink(link: string): string | null {
  const address = withScheme(link);
  if (!URL.canParse(address)) return null;
  const { host, pathname, search } = new URL(address);
  const own = new URL(config.webHost).host;
  const isOwn = host === own || host === `www.${own}`;
  return isOwn && SHARE_PATH.test(pathname) ? pathname + search : null;
}

/** The one piece of the route after its kind. */
function segmentOf(link: string, kinds: string): { kind: string; segment: string } | null {
  const [, kind, segment] = new RegExp(`^/(${kinds})/([^/?#]+)`).exec(parseAppLink(link) ?? "") ?? [];
  return kind && segment ? { kind, segment } : null;
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** The user name. */
export function parseProfileLink(link: string): string | null {
  const found = segmentOf(link, "u");
  return found && decode(found.segment);
}

export function parseChannelLink(link: string): ChannelLinkRef | null {
  const found = segmentOf(link, "c");
  if (!found) return null;
  const post = /[?&]post=([^&#]+)/.exec(link)?.[1];
  return { handle: decode(found.segment), ...(post && { post: decode(post) }) };
}

const CONTENT_KINDS = { sp: "sound", stp: "sticker", t: "theme" } as const;

export function parseContentLink(link: string): ContentLinkRef | null {
  const found = segmentOf(link, "sp|stp|t");
  return found && { kind: CONTENT_KINDS[found.kind as keyof typeof CONTENT_KINDS], id: found.segment };
}

/** The share token. */
export const parsePlaylistLink = (link: string): string | null => segmentOf(link, "pl")?.segment ?? null;

/** The station's id. */
export function parseStationLink(link: string): string | null {
  const id = segmentOf(link, "air")?.segment.toLowerCase();
  return id && /^[0-9a-f-]{36}$/.test(id) ? id : null;
}

const hasCard = (address: string): boolean =>
  [parseProfileLink, parseChannelLink, parseStationLink, parsePlaylistLink, parseContentLink].some(
    (parse) => parse(address) !== null,
  );

/** Signs that stand around an address in pairs. */
const WRAPS = ["«»", "“”", "„“", '""', "''", "()", "[]", "<>"];

export interface CardLink {
  /** The share link that gets a card. */
  url: string;
  /** What stands above the card, plain; the whole text, to be drawn with its formatting, when that hides something. */
  text: string;
}

/** The first share link of a text that a card can show. */
export function findCardLink(text: string, entities?: readonly TextEntity[] | null): CardLink | null {
  // most texts have none, and that is seen at once
  if (!text.includes("://")) return null;
  const found = findAddresses(text).find(({ address }) => /^http/i.test(address) && hasCard(address));
  if (!found) return null;
  const isHiding = entities?.some(({ type }) => type === "spoiler" || type === "scramble");
  return {
    url: found.address,
    text: isHiding ? text : closeGap(text.slice(0, found.start), text.slice(found.end)),
  };
}

/** Joins the text before and after a removed address without leaving empty quotes or a blank before a full stop. */
function closeGap(before: string, after: string): string {
  let [start, end] = [before, after];
  while (WRAPS.includes(`${start.at(-1)}${end[0]}`)) [start, end] = [start.slice(0, -1), end.slice(1)];
  if (/^[.,;:!?…]/.test(end)) start = start.trimEnd();
  const rest = (start + end).replace(/[ \t]{2,}/g, " ").trim();
  return /^[.,;:]*$/.test(rest) ? "" : rest;
}
