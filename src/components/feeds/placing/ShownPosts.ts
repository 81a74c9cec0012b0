/*
 * Turns a feed's rows into the groups its reader may see, and keeps the span of groups that is
 * drawn. Any change to the rows, to what is hidden or to the reader's profile leads to `#update`,
 * which filters, groups and adjusts the span in one step. Drawing more changes the span alone.
 * Stores are listened to only between `follow` and its undoing, and `isAtEnd` is set from outside
 * by whoever tracks the scrolling.
 */
import { groupPosts, type PostGroup } from "@/components/feeds/card";
import { Cleanup } from "@/platform/cleanup";
import { createStore } from "@/platform/store";
import { authorOf, pendingDelete, type Row } from "@/stores/conversation";
import { type Feed, passesContentFilter } from "@/stores/feeds";
import { ownProfile } from "@/stores/profile";
import { endSpan, keepSpan, type Span, spanAround } from "./span";

export interface Shown extends Span {
  /** All that the reader may see, oldest first. */
  groups: readonly PostGroup[];
}

/**
 * An empty span that also counts as drawn to the end, as `to` equals the number of groups.
 */
const EMPTY: Shown = { groups: [], from: 0, to: 0 };

/** What of a feed its reader sees, and which of its cards are drawn. */
export class ShownPosts {
  readonly #shown = createStore(EMPTY);
  readonly get = this.#shown.get;
  readonly subscribe = this.#shown.subscribe;
  /** True while the view is at the end: new posts are drawn at once. */
  isAtEnd = true;

  constructor(
    private readonly feed: Feed,
    private blocked: ReadonlySet<string>,
  ) {
    // Fills the groups at once, so that posts already held can be read before `follow` is called.
    this.#update();
  }

  follow(): () => void {
    const { list, hidden, leaving } = this.feed.posts;
    const cleanup = new Cleanup();
    for (const store of [list, hidden, leaving, pendingDelete, ownProfile])
      cleanup.add(store.subscribe(this.#update));
    // Catches up with what changed before the subscriptions were in place.
    this.#update();
    return () => cleanup.run();
  }

  setBlocked(blocked: ReadonlySet<string>): void {
    // Compared by identity: a set that was changed in place would not be noticed.
    if (blocked === this.blocked) return;
    this.blocked = blocked;
    this.#update();
  }

  /** The posts that the reader sees, with all of their albums. */
  posts(): Row[] {
    const list = this.feed.posts.list.get();
    return this.get().groups.flatMap(({ keys }) => keys.flatMap((key) => list?.byKey.get(key) ?? []));
  }

  /** The card that shows a post; -1 when none does. */
  placeOf(key: string | null): number {
    return key === null ? -1 : this.get().groups.findIndex(({ keys }) => keys.includes(key));
  }

  /**
   * `from` is included and `to` is not: with 5 and 8 the places 5, 6 and 7 are drawn.
   */
  isDrawn = (place: number): boolean => place >= this.get().from && place < this.get().to;

  get isDrawnToEnd(): boolean {
    const { groups, to } = this.get();
    return to === groups.length;
  }

  drawAround = (place: number): void => this.#draw(spanAround(place, this.get().groups.length));

  drawEnd(): void {
    if (!this.isDrawnToEnd) this.#draw(endSpan(this.get().groups.length));
  }

  /** Draws so many more above and below. */
  grow(above: number, below: number): void {
    const { from, to, groups } = this.get();
    // Clamped to the list: with 10 to 20 drawn out of 24, growing by 4 and 8 gives 6 to 24.
    this.#draw({ from: Math.max(0, from - above), to: Math.min(groups.length, to + below) });
  }

  #draw(span: Span): void {
    // Returns the held object when the span is the same, so its identity shows that nothing
    // changed.
    this.#shown.set((held) =>
      held.from === span.from && held.to === span.to ? held : { groups: held.groups, ...span },
    );
  }

  #update = (): void => {
    const { posts, isWall } = this.feed;
    const list = posts.list.get();
    // While there is no list, the groups shown last stay.
    if (!list) return;
    const hidden = posts.hidden.get();
    const leaving = posts.leaving.get();
    const deleted = pendingDelete.get()?.keys ?? [];
    const { id: ownId = "", allow_adult } = ownProfile.get() ?? {};
    const reader = { isWall, ownId, allowsAdult: allow_adult === true };
    const isSeen = (post: Row) =>
      !hidden.has(post._key) &&
      !leaving.has(post._key) &&
      !deleted.includes(post._key) &&
      !this.blocked.has(authorOf(post) ?? "") &&
      passesContentFilter(post, reader);
    const seen = list.order.flatMap((key) => {
      const post = list.byKey.get(key);
      return post && isSeen(post) ? [post] : [];
    });
    // Groups are compared by identity, which works as far as `groupPosts` hands back the held ones
    // it was given. If all match, the held state stays; otherwise groups and span are replaced
    // together, so that the span never refers to an older list.
    this.#shown.set((held) => {
      const groups = groupPosts(seen, held.groups);
      const isSame =
        groups.length === held.groups.length && groups.every((group, at) => group === held.groups[at]);
      return isSame ? held : { groups, ...keepSpan(held, held.groups, groups, this.isAtEnd) };
    });
  };
}
