import { raise } from "@/platform/events";
import { appLog, describeLogValue } from "@/platform/log";
import { readFeedPosition } from "@/platform/reading";
import { Refresher } from "@/platform/refresher";
import { createStore, type Store } from "@/platform/store";
import { ApiError, api } from "@/server/api";
import type { ChannelRecord, Post, PostsPage } from "@/server/api/records";
import { readPosts } from "@/server/cache";
import type { Conversation } from "@/stores/conversation";
import { feedPositionKey, findVanished, keepOwnChoices } from "./rules";
import { FeedStorage } from "./storing";
import type { FeedState } from "./types";
import { countPostViews, forgetViews } from "./views";

const PAGE = 50;
/** The most pages loaded to close a gap between the held posts and the newest ones. */
const MOST_GAP_PAGES = 5;
/** As long as somebody stopped reading before the gap: without the held posts they would lose their place. */
const MOST_PAGES_TO_PLACE = 20;
/** A linked post is looked for no further back than this. */
const MOST_REACH_PAGES = 20;

/** Brings a feed's posts and keeps them current. There is one for each feed. */
export class FeedLoader {
  readonly state = createStore<FeedState>({ first: "waiting", loadingOlder: false });
  /** The server's time of the last news, handed back as it came. */
  #cursor: string | null = null;
  /** The newest posts have been read since the feed was opened. */
  #isFresh = false;
  /** This reader may see more posts than before, also between those that are held. */
  #mayHaveGaps = false;
  readonly #refresher = new Refresher(() => this.#refresh());
  #older: Promise<boolean> | null = null;
  /** Posts removed while an older page is under way, which may still bring them. */
  readonly #goneMeanwhile = new Set<string>();
  readonly #storage: FeedStorage;

  constructor(
    private readonly posts: Conversation,
    private readonly isWall: boolean,
    private readonly channel: Store<ChannelRecord | null>,
  ) {
    this.#storage = new FeedStorage(posts, channel);
  }

  /** Stores the channel's record after it has changed. */
  storeRecord(): void {
    if (this.#cursor) this.#storage.storeSoon(this.#cursor);
  }

  /** The next refresh reads the whole newest page: only that shows which posts have vanished. */
  open(): void {
    this.#isFresh = false;
    forgetViews(this.posts.chatId);
  }

  reread = (): Promise<boolean> => {
    this.#mayHaveGaps = true;
    return this.loadFeed();
  };

  loadFeed = this.#refresher.refresh;

  /** Whether older posts were brought. */
  loadOlderPosts = (): Promise<boolean> => {
    this.#older ??= this.#readOlder().finally(() => {
      this.#older = null;
    });
    return this.#older;
  };

  reach = async (postId: string): Promise<string | null> => {
    // the linked post may be newer than all held ones
    const isRead = this.posts.keyOf(postId) !== null || (await this.loadFeed());
    if (!isRead && this.state.get().first !== "missing") throw new Error("The feed can't be read now");
    for (let page = 0; ; page++) {
      const key = this.posts.keyOf(postId);
      if (key) return key;
      if (page === MOST_REACH_PAGES) return null;
      if (page === 0 && (await this.#findGone([postId])).length > 0) return null;
      if (await this.loadOlderPosts()) continue;
      if (this.posts.list.get()?.hasOlder) throw new Error("Older posts can't be read now");
      return null;
    }
  };

  #ask = (query: { limit?: number; before?: string; since?: string }): Promise<PostsPage> =>
    this.isWall ? api.getWallPosts(query) : api.getChannelPosts(this.posts.chatId, query);

  /** What one chooses from now on would vanish again with an answer that is on its way. */
  #awaitChoices(): (page: PostsPage) => PostsPage {
    const rowsNow = () => this.posts.list.get()?.byKey;
    const asked = rowsNow();
    return (page) => {
      const now = rowsNow();
      const posts = page.posts.map((post) => {
        const key = this.posts.keyOf(post.id) ?? "";
        return keepOwnChoices(post, asked?.get(key), now?.get(key));
      });
      return { ...page, posts };
    };
  }

  #findGone = (ids: string[]): Promise<string[]> =>
    api.checkPosts(ids, this.isWall ? null : this.posts.chatId).catch(() => []);

  /** What the server has sent, oldest first. */
  #held(): Post[] {
    const list = this.posts.list.get();
    return list
      ? list.order.flatMap((key) => list.byKey.get(key) ?? []).filter(({ delivery }) => !delivery)
      : [];
  }

  #refresh(): Promise<boolean> {
    return this.#read().then(
      () => true,
      (error: unknown) => {
        // the next refresh tries again
        appLog.warn(`Не удалось загрузить посты ${describeLogValue(error)}`);
        const first = error instanceof ApiError && error.status === 404 ? "missing" : "failed";
        this.state.set((state) => (state.first === "done" ? state : { ...state, first }));
        return false;
      },
    );
  }

  async #read(): Promise<void> {
    const fillsGaps = this.#mayHaveGaps;
    if (this.#cursor && this.#isFresh && !fillsGaps) return this.#readChanges(this.#cursor);
    this.#mayHaveGaps = false;
    try {
      await this.#readNewest(fillsGaps);
    } catch (error) {
      this.#mayHaveGaps ||= fillsGaps;
      throw error;
    }
  }

  async #readChanges(since: string): Promise<void> {
    const withChoices = this.#awaitChoices();
    const page = withChoices(await this.#ask({ since }));
    this.posts.take({ from: "sync", messages: page.posts, deleted: [] });
    this.#drop(page.deleted);
    this.#finish(page);
  }

  async #readNewest(fillsGaps: boolean): Promise<void> {
    const asked = this.#ask({ limit: PAGE });
    asked.catch(() => {}); // awaited below: it may fail while the cache is still being read
    await this.readCached();
    // only posts known before the answer can be missing from it: one published meanwhile hasn't vanished, and own
    // unsent posts may stand in a feed that was never read
    const known = this.state.get().first === "done" ? this.#held() : [];
    const withChoices = this.#awaitChoices();
    const page = withChoices(await asked);
    const found = await this.#join(known, page, fillsGaps);
    const isJoined = found !== null;
    const changedSince = isJoined ? this.#cursor : null;
    this.#isFresh = true;
    this.#finish({ ...page, posts: found ?? page.posts, now: changedSince ?? page.now });
    if (!isJoined) return;
    // the page doesn't say which older posts are gone or have changed: asks for those
    const isKnownThere = new Set(found.map(({ id }) => id));
    this.#drop(await this.#findGone(known.flatMap(({ id }) => (isKnownThere.has(id) ? [] : [id]))));
    if (changedSince) await this.#readChanges(changedSince);
  }

  /** Shows what lies on the disk, where nothing is known yet. */
  readCached = async (): Promise<void> => {
    if (this.posts.list.get()) return;
    const cached = await readPosts(this.posts.chatId);
    if (!cached) return;
    // the server may have sent a newer record meanwhile
    if (cached.channel) this.channel.set((held) => held ?? (cached.channel as ChannelRecord));
    if (cached.messages.length === 0 || this.posts.list.get()) return;
    const messages = cached.messages as Post[];
    this.posts.take({ from: "newest", messages, hasOlder: cached.hasMore, hasNewer: false });
    this.#cursor = cached.syncedAt;
    this.state.set((state) => ({ ...state, first: "done" }));
  };

  /**
   * Lays the newest page over the held posts, and loads what lies between: no scrolling would ever fill a gap. Gives
   * all posts that came, or null when the held ones had to be dropped.
   */
  async #join(known: readonly Post[], page: PostsPage, fillsGaps: boolean): Promise<readonly Post[] | null> {
    const meeting = known.at(fillsGaps ? 0 : -1)?.created_at;
    const found = [...page.posts];
    let hasOlder = page.has_more;
    const isApart = () => meeting !== undefined && hasOlder && found[0]!.created_at > meeting;
    const most = this.#hasPlaceAmong(known) ? MOST_PAGES_TO_PLACE : MOST_GAP_PAGES;
    for (let pages = 0; pages < most && found[0] && isApart(); pages++) {
      const older = await this.#ask({ limit: PAGE, before: found[0].created_at });
      found.unshift(...older.posts);
      hasOlder = older.has_more && older.posts.length > 0;
    }
    if (meeting === undefined || (found[0] && isApart())) {
      this.posts.take({ from: "newest", messages: found, hasOlder, hasNewer: false, asOf: page.now });
      return null;
    }
    this.posts.take({ from: "sync", messages: found, deleted: [] });
    this.#drop(findVanished(known, found, hasOlder));
    // when the page holds the whole feed, there are no older posts to load
    if (!hasOlder) this.posts.take({ from: "older", messages: [], hasMore: false });
    return found;
  }

  /** Whether the feed's reader stopped at one of these posts, and not at the feed's end. */
  #hasPlaceAmong(posts: readonly Post[]): boolean {
    const place = readFeedPosition(feedPositionKey({ chatId: this.posts.chatId, isWall: this.isWall }));
    return place !== null && !place.bottom && posts.some(({ id }) => id === place.id);
  }

  /** Removes posts, but not for good: what was hidden from this reader may be shown again. */
  #drop(ids: readonly string[]): void {
    if (ids.length === 0) return;
    for (const id of ids) this.#goneMeanwhile.add(id);
    const keys = ids.flatMap((id) => this.posts.keyOf(id) ?? []);
    // nothing of theirs sounds on without them
    raise("velk:gone", { ids: [...ids, ...keys] });
    this.posts.remove(keys);
  }

  #finish({ now, posts, authors }: Pick<PostsPage, "now" | "authors"> & { posts: readonly Post[] }): void {
    this.#cursor = now;
    if (authors?.length) this.posts.refreshAuthors(authors);
    this.state.set((state) => (state.first === "done" ? state : { ...state, first: "done" }));
    countPostViews(this.posts, posts);
    this.#storage.storeSoon(now);
  }

  async #readOlder(): Promise<boolean> {
    const [oldest] = this.#held();
    if (!oldest || !this.posts.list.get()?.hasOlder) return false;
    this.state.set((state) => ({ ...state, loadingOlder: true }));
    this.#goneMeanwhile.clear();
    try {
      const page = await this.#ask({ before: oldest.created_at, limit: PAGE });
      // the feed was read anew meanwhile: adding these posts would leave a gap
      if (this.#held()[0]?.id !== oldest.id) return false;
      const posts = page.posts.filter(({ id }) => !this.#goneMeanwhile.has(id));
      this.posts.take({ from: "older", messages: posts, hasMore: page.has_more });
      countPostViews(this.posts, posts);
      if (this.#cursor) this.#storage.storeNow(this.#cursor);
      return page.posts.length > 0;
    } catch {
      return false; // scrolling or pressing again asks anew
    } finally {
      this.state.set((state) => ({ ...state, loadingOlder: false }));
    }
  }
}
