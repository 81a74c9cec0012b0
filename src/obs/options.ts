import type { ObsSignal, ObsVideo } from "@/stores/calls";

export type PageLanguage = "ru" | "en" | "ko";

/** What the link says. */
export interface PageOptions {
  key: string;
  /** The one person to show; null for everybody. */
  peer: string | null;
  /** Null for sound only. */
  view: "avatars" | "video" | "screen" | null;
  lang: PageLanguage;
  /** Shows the whole camera picture instead of cropping it to fill the tile. */
  isWhole: boolean;
  /** Null: names show only when there are several people. */
  hasNames: boolean | null;
  hasSound: boolean;
  /** The address below which the socket lies. */
  ws: string;
}

const oneOf = <Value extends string>(value: string | null, known: readonly Value[]): Value | null =>
  known.find((each) => each === value) ?? null;

/** The part behind "#" stays in the browser: nobody who serves the page sees the key. */
export function readOptions({
  hash,
  protocol,
  host,
}: Pick<Location, "hash" | "protocol" | "host">): PageOptions {
  const link = new URLSearchParams(hash.slice(1));
  const names = oneOf(link.get("names"), ["0", "1"]);
  const base = link.get("ws") || `${protocol === "https:" ? "wss" : "ws"}://${host}/ws`;
  return {
    key: link.get("key") ?? "",
    peer: link.get("peer") || null,
    view: oneOf(link.get("view"), ["avatars", "video", "screen"]),
    lang: oneOf(link.get("lang"), ["en", "ko"]) ?? "ru",
    isWhole: link.get("fit") === "contain",
    hasNames: names && names === "1",
    hasSound: link.get("audio") !== "0",
    ws: base.replace(/\/$/, ""),
  };
}

/** What this page asks the client to send. */
export function wishesOf({ peer, view, hasSound }: PageOptions): Partial<ObsSignal> & { video?: ObsVideo } {
  const isScreen = view === "screen";
  return {
    want: peer,
    ...(view === "video" && { video: "cam" }),
    ...(isScreen && { video: "screen" }),
    audio: !isScreen && hasSound,
    screen_audio: isScreen && hasSound,
  };
}
