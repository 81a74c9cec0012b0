import { publicWebBase } from "@/platform/host";
import { currentLanguage } from "@/platform/i18n";
import type { ObsVideo } from "./signals";

/** The page's words for a view. It knows more of them than this client writes: people also edit links by hand. */
const VIEWS = { cam: "video", screen: "screen" };

/** The address for broadcast software; without a person it brings everybody, without a view only sound. */
export function obsLink(key: string, peerId?: string | null, view?: ObsVideo | null): string {
  const isOnWeb = /^https?:$/.test(location.protocol);
  const parameters = new URLSearchParams({ key });
  if (peerId) parameters.set("peer", peerId);
  if (view) parameters.set("view", VIEWS[view]);
  if (currentLanguage() !== "ru") parameters.set("lang", currentLanguage());
  return `${isOnWeb ? location.origin : publicWebBase()}/obs.html#${parameters}`;
}
