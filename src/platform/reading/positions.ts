import { readStoredJson, writeStored } from "@/platform/storage";
import type { FeedAnchor } from "./anchors";

/** Also held in memory: storage may be full or forbidden. */
const positions = new Map<string, FeedAnchor>();

const storageKey = (feed: string): string => `velk:feedpos:${feed}`;

/** Feeds are named "chat:<id>", "channel:<id>" and "wall". */
export function readFeedPosition(feed: string): FeedAnchor | null {
  const known = positions.get(feed);
  if (known) return known;
  const stored = readStoredJson(storageKey(feed));
  if (typeof stored !== "object" || stored === null) return null;
  positions.set(feed, stored as FeedAnchor);
  return stored as FeedAnchor;
}

export function writeFeedPosition(feed: string, anchor: FeedAnchor): void {
  positions.set(feed, anchor);
  writeStored(storageKey(feed), JSON.stringify(anchor), "account");
}
