import { deskOf, type PostDesk } from "@/components/feeds/composer";
import { FeedPosition, ShownPosts } from "@/components/feeds/placing";
import { createStore, type Store } from "@/platform/store";
import { type Feed, feedOf } from "@/stores/feeds";
import { Translations } from "./translating/Translations";

/** Something that lies over the feed; at most one of a kind. Those about a post name its `key`. */
export type Overlay =
  | {
      kind: "ban" | "comments" | "menu" | "pictures" | "reactions" | "report" | "repost" | "share";
      key: string;
    }
  | { kind: "edit"; key: string }
  | { kind: "profile"; userId: string; key?: never }
  /** The feed as a whole, and what lies behind its posts. */
  | { kind: "info" | "wallpaper"; key?: never };

/** All that one screen knows of itself. Made anew for each feed: whatever must live on stands in the stores. */
export interface FeedState {
  readonly feed: Feed;
  readonly shown: ShownPosts;
  readonly position: FeedPosition;
  /** Holds what is being written for the feed. */
  readonly desk: PostDesk;
  readonly translations: Translations;
  /** The newest last. */
  readonly overlays: Store<readonly Overlay[]>;
  open(overlay: Overlay): void;
  close(kind: Overlay["kind"]): void;
}

export function createFeedState(chatId: string, isWall: boolean, blocked: ReadonlySet<string>): FeedState {
  const feed = feedOf(chatId, isWall);
  const shown = new ShownPosts(feed, blocked);
  const position = new FeedPosition(feed, shown);
  const overlays = createStore<readonly Overlay[]>([]);
  const without = (kind: Overlay["kind"]) => overlays.get().filter((overlay) => overlay.kind !== kind);
  return {
    feed,
    shown,
    position,
    desk: deskOf(feed),
    translations: new Translations(feed, shown),
    overlays,
    open: (overlay) => overlays.set([...without(overlay.kind), overlay]),
    close: (kind) => overlays.set(without(kind)),
  };
}
