/*
 * Runs the feed store against a test service in the same process, with fake-indexeddb as the disk.
 * `openChannel` fills a channel of Boris and signs Anna in; its `load` then imports the stores
 * anew and gives a feed to drive. A post's content is its place in `ids` plus one, so the tests
 * compare ranges of numbers. Other stores are imported only after `load`: modules taken in before
 * it would hold another state than the feed under test.
 */
import "fake-indexeddb/auto";
import { afterEach, expect, it, vi } from "vitest";
import type { ChannelRecord } from "@/server/api/records";
import { post } from "../../../service/chatting/posting";
import { rooms } from "../../../service/chatting/rooms";
import { Guest } from "../../../service/resources/chat-people";
import { playPage } from "../../../service/test-page";
import { startTestService } from "../../../service/test-service";
// prepared before the first test: each loads its own copy, and its time is short
import ".";

// Some tests replace `fetch` or `window`, and the next one must not start with that.
afterEach(() => vi.unstubAllGlobals());

/** Anna's client without its screens, and a channel of Boris with so many posts, called "1", "2" and so on. */
async function openChannel(count: number) {
  const at = await startTestService();
  const { service } = at.service;
  const boris = new Guest(at, await at.join("boris"));
  const anna = await at.join("anna");
  const { channel } = await boris.call("POST", "/channels/", { name: "Прогулки" });
  const chatId: string = channel.id;
  const ids: string[] = [];
  // Writes straight into the service, without a request. Numbers go on from `ids.length`: after 80
  // posts, `publish(120)` makes "81" to "200".
  const publish = (more: number) => {
    for (let i = 0; i < more; i++) {
      const { id } = post(
        service,
        rooms(service).get(chatId)!,
        boris.id,
        { content: String(ids.length + 1) },
        { at: service.now() },
      );
      ids.push(id);
    }
  };
  publish(count);

  const storage = new Map([["access_token", anna.access]]);
  playPage(at, storage);
  /** As a new start of the client, which knows no more than what lies on the disk. */
  const load = async () => {
    // Makes the next import run the modules again, so that `feedMemory` and the other stores start
    // empty. The fake IndexedDB is a global and keeps what earlier starts have written.
    vi.resetModules();
    const { feedOf } = await import(".");
    const feed = feedOf(chatId);
    const posts = () => {
      const list = feed.posts.list.get();
      return list?.order.map((key) => list.byKey.get(key)!) ?? [];
    };
    const names = () => posts().map(({ content }) => Number(content));
    return { feed, posts, names };
  };
  /** By the posts' names, those of `others` after them. Earlier tests' pages may still count theirs. */
  const viewed = (...others: string[]) => {
    // An unknown id gives indexOf -1, thus name 0, and is filtered out. With three posts in `ids`,
    // the first of `others` is 4. The id is at index 2 because a path begins with a slash: "",
    // "posts", id.
    const known = [...ids, ...others];
    const paths = at.service.requests("POST /posts/*/view/").map(({ path }) => path);
    return paths.map((path) => known.indexOf(path.split("/")[2]!) + 1).filter((name) => name > 0);
  };
  const setConnection = (tg_state: ChannelRecord["tg_state"]) => {
    const room = rooms(service).get(chatId)!;
    rooms(service).put({ ...room, channel: { ...room.channel!, tg_state } });
  };
  /** From the Wall, by its administrator. */
  const ban = (seconds: number) => {
    // Has to come before the request, which is one for administrators. The ban's length is sent in
    // hours, so `ban(2)` sends 2 / 3600.
    at.service.setProfile("boris", { is_admin: true });
    return boris.call("POST", "/wall/admin/bans/", { profile_id: anna.id, hours: seconds / 3600 });
  };
  return { at, boris, chatId, ids, publish, load, viewed, setConnection, ban };
}

/**
 * Both ends are included: `from(81, 130)` has 130 - 81 + 1 = 50 numbers.
 */
const from = (first: number, last: number) => Array.from({ length: last - first + 1 }, (_, i) => first + i);

it("pages back to the very first post, whatever happens to old ones meanwhile", async () => {
  const { boris, ids, load } = await openChannel(130);
  const { feed, names, posts } = await load();
  feed.open();
  await feed.loadFeed();
  expect(names()).toEqual(from(81, 130));

  // Post 4 isn't loaded yet, so its change must not put it into the list, where it would leave a
  // hole up to 81. Post 100 is loaded, at index 100 - 81 = 19, and has to show its edit.
  await boris.call("POST", `/messages/${ids[3]}/react/`, { emoji: "🔥" });
  await boris.call("POST", `/messages/${ids[99]}/edit/`, { content: "100" });
  await feed.loadFeed();
  expect(names()).toEqual(from(81, 130));
  expect(posts()[19]).toMatchObject({ is_edited: true });

  while (await feed.loadOlderPosts());
  expect(names()).toEqual(from(1, 130));
  // Reading the newest page again must neither drop the older posts nor claim that there are more
  // of them.
  feed.open();
  await feed.loadFeed();
  expect(feed.posts.list.get()).toMatchObject({ hasOlder: false });
  expect(names()).toEqual(from(1, 130));
});

// The first start holds posts 31 to 80. `first` tells whether these stay: with 71 or 31, at most
// 80, the list must run from 31 to the end without a gap. With 181 they have to go, and the list
// is 181 to 480. `place` is an index in `ids` of where reading stopped, or null.
it.each([
  ["a night", 120, 71, null],
  ["a month", 400, 181, null],
  ["a month, before which somebody stopped reading", 400, 31, 45],
])("leaves no hole after %s away, and learns what has changed before", async (_, missed, first, place) => {
  const { boris, ids, publish, load } = await openChannel(80);
  const before = await load();
  before.feed.open();
  await before.feed.loadFeed();
  const { readPosts } = await import("@/server/cache");
  // The page is written to the disk in the background. A second start before that would find
  // nothing there, and the test would not cover the joining of old and new posts.
  await vi.waitFor(async () => expect(await readPosts(before.feed.chatId)).not.toBeNull());

  publish(missed);
  // Posts 41 and 51 are both among those on the disk, so the second start begins with outdated
  // copies of them.
  await boris.call("POST", `/messages/${ids[40]}/remove/`, { scope: "all" });
  await boris.call("POST", `/messages/${ids[50]}/edit/`, { content: "51" });
  const { feed, names, posts } = await load();
  if (place) {
    const { writeFeedPosition } = await import("@/platform/reading");
    const id = ids[place]!;
    // Index 45 is post 46, which has 480 - 46 = 434 newer ones. It must be written before `open`,
    // through the copy of the module that the second start uses.
    writeFeedPosition(`channel:${feed.chatId}`, { bottom: false, id, offset: 0, seen: id });
  }
  feed.open();
  await feed.loadFeed();
  const last = 80 + missed;
  const isKept = first <= 80;
  expect(names()).toEqual(isKept ? from(31, last).filter((name) => name !== 41) : from(first, last));
  if (isKept) expect(posts().find(({ content }) => content === "51")).toMatchObject({ is_edited: true });
  while (await feed.loadOlderPosts());
  expect(names()).toEqual(from(1, last).filter((name) => name !== 41));
});

it("brings back what was hidden from its reader, also among old posts", async () => {
  const { load } = await openChannel(130);
  const { feed, names, posts } = await load();
  feed.open();
  await feed.loadFeed();
  await feed.loadOlderPosts();
  // Takes posts out of the client's list only; the service still has them. Of 31 to 130, the
  // multiples of 5 are 20 posts, which leaves 80.
  feed.posts.remove(posts().flatMap(({ _key, content }) => (Number(content) % 5 === 0 ? [_key] : [])));
  expect(names()).toHaveLength(80);
  await feed.reread();
  expect(names()).toEqual(from(31, 130));
});

it("keeps an own vote and reaction that an answer from before doesn't know", async () => {
  const { at, boris, chatId, load } = await openChannel(0);
  const asked = { chat: chatId, content: "Идём?", poll: { options: ["да", "нет"], anonymous: true } };
  const { id, poll } = await boris.call("POST", "/messages/", asked);
  const { feed, posts } = await load();
  const { api } = await import("@/server/api");
  const { sendReaction } = await import("@/stores/reactions");
  const { forgetSharedReads } = await import("@/server/http");
  await api.subscribeChannel(chatId);
  await feed.loadFeed();
  feed.open();
  // Otherwise the next load could share the answer of the one before, and there would be no
  // request to hold.
  forgetSharedReads();
  const request = "GET /channels/*/posts/";
  at.service.plan(request, { hold: "answer" });
  const loading = feed.loadFeed();
  // The vote may only follow once the request has got there: its answer must be one that knows
  // nothing of the vote.
  await at.service.whenHeld(request);

  const yes = poll.options[0].id;
  const vote = await api.votePoll(id, yes);
  feed.posts.change(id, (row) => ({ ...row, ...vote }));
  await sendReaction(id, { key: "🔥" }, (change) =>
    feed.posts.change(id, (row) => ({ ...row, reactions: change(row.reactions) })),
  );
  // Notes the post at each change of the list, so that a vote which vanishes for a moment is
  // caught too. The loop below checks these calls and the final list alike, taking the first
  // element of each.
  const shown = vi.fn();
  feed.posts.list.subscribe(() => shown(posts()[0]));
  at.service.release(request);
  await loading;
  const own = { poll: { voted: [yes] }, reactions: [{ emoji: "🔥", mine: true }] };
  for (const [row] of [...shown.mock.calls, posts()]) expect(row).toMatchObject(own);
});

it("tells whatever plays that a post is gone", async () => {
  vi.stubGlobal("window", new EventTarget());
  const { boris, ids, load } = await openChannel(3);
  const { feed } = await load();
  await feed.loadFeed();
  const { on } = await import("@/platform/events");
  const gone: string[] = [];
  on("velk:gone", (detail) => gone.push(...detail.ids));
  await boris.call("POST", `/messages/${ids[1]}/remove/`, { scope: "all" });
  await feed.loadFeed();
  expect(gone).toContain(ids[1]);
});

it("leads to a linked post, old or just published, and to none that is gone", async () => {
  const { boris, ids, publish, load } = await openChannel(130);
  const { feed, posts } = await load();
  feed.open();
  await feed.loadFeed();
  await boris.call("POST", `/messages/${ids[0]}/remove/`, { scope: "all" });
  publish(1);
  expect(await feed.reach(ids[0]!)).toBeNull();
  // The 50 loaded posts and the new 131: looking for the deleted post 1 must not have added older
  // pages.
  expect(posts()).toHaveLength(51);
  for (const name of [131, 3]) {
    const key = await feed.reach(ids[name - 1]!);
    expect(posts().find(({ _key }) => _key === key)?.content).toBe(String(name));
  }
});

it("takes no linked post for deleted while the server can't be asked", async () => {
  const { ids, load } = await openChannel(130);
  const { feed, posts } = await load();
  const { fetch } = globalThis;
  const offline = () => Promise.reject(new TypeError("offline"));
  for (const name of [130, 3]) {
    // With no connection `reach` has to reject, since null would mean that the post is gone.
    // Afterwards the same call must succeed, so the failure may not be remembered.
    vi.stubGlobal("fetch", offline);
    await expect(feed.reach(ids[name - 1]!)).rejects.toThrow();
    vi.stubGlobal("fetch", fetch);
    const key = await feed.reach(ids[name - 1]!);
    expect(posts().find(({ _key }) => _key === key)?.content).toBe(String(name));
  }
});

it("stays subscribed when the channel's record was asked for before", async () => {
  const { at, chatId, load } = await openChannel(1);
  const { feed } = await load();
  const { api } = await import("@/server/api");
  const { forgetSharedReads } = await import("@/server/http");
  feed.open();
  await vi.waitFor(() => expect(feed.channel.get()).toMatchObject({ my_role: null }));
  forgetSharedReads();
  const request = "GET /channels/*/";
  at.service.hold(request);
  feed.open();
  await at.service.whenHeld(request);
  // Counts as a change while the record is being read. `readRecord` then drops the late answer and
  // asks again, and the roles collected below must never fall back to null.
  feed.patchChannel(await api.subscribeChannel(chatId));
  const roles = new Set([feed.channel.get()?.my_role]);
  feed.channel.subscribe(() => roles.add(feed.channel.get()?.my_role));
  at.service.release(request);
  await vi.waitFor(() => expect(at.service.requests(request)[1]?.status).toBe(200));
  await feed.loadFeed();
  expect([...roles]).toEqual(["subscriber"]);
});

it("knows in an open channel that it was muted from the chat list", async () => {
  const { chatId, load } = await openChannel(1);
  const { feed } = await load();
  const { followFeed } = await import(".");
  const { applyChatMute } = await import("@/stores/chats");
  const { api } = await import("@/server/api");
  await api.subscribeChannel(chatId);
  vi.stubGlobal("window", new EventTarget());
  const leave = followFeed(chatId, false);
  await vi.waitFor(() => expect(feed.channel.get()).toMatchObject({ muted: false }), 3000);
  // This goes through the chat list's store and not the feed's `patchChannel`, yet the feed's
  // record has to show it at once.
  await applyChatMute(chatId, "1h");
  expect(feed.channel.get()).toMatchObject({ muted: true });
  leave();
});

it("counts no view of what was deleted meanwhile, be it a post or the whole channel", async () => {
  const { boris, chatId, load, viewed } = await openChannel(3);
  const { feed, posts } = await load();
  const { feedOf } = await import(".");
  const { chatList, removeChat } = await import("@/stores/chats");
  const { channel } = await boris.call("POST", "/channels/", { name: "Сад" });
  const { id } = await boris.call("POST", "/messages/", { chat: channel.id, content: "Первый" });
  chatList.set([channel, { ...channel, id: chatId }]);
  const garden = feedOf(channel.id);
  // the deleted channel's views would come first
  await garden.loadFeed();
  expect(garden.posts.list.get()?.order).toHaveLength(1);
  await feed.loadFeed();
  removeChat(channel.id);
  feed.posts.remove([posts()[1]!._key]);
  // Waits for two views because they are sent some time after loading. The other channel's post
  // would be counted as 4, and the removed one as 2.
  await vi.waitFor(() => expect(viewed(id)).toHaveLength(2));
  expect(viewed(id).sort()).toEqual([1, 3]);
});

it("tells a channel that is gone from one that can't be reached", async () => {
  const { boris, chatId, load } = await openChannel(1);
  const { feed } = await load();
  const { feedOf } = await import(".");
  await boris.call("DELETE", `/channels/${chatId}/`);
  await feed.loadFeed();
  expect(feed.state.get().first).toBe("missing");
  vi.stubGlobal("fetch", () => Promise.reject(new TypeError("offline")));
  // A feed that has loaded nothing before: its first request fails without an answer, which says
  // nothing about whether the channel exists.
  const other = feedOf("another");
  await other.loadFeed();
  expect(other.state.get().first).toBe("failed");
});

it("counts nothing as new that comes to the Wall under its reader's eyes", async () => {
  const { boris, load } = await openChannel(0);
  await load();
  const { followFeed } = await import(".");
  const { fetchWall, wallState } = await import("@/stores/chats");
  const { forgetSharedReads } = await import("@/server/http");
  await fetchWall();
  const write = async () => {
    await boris.call("POST", "/messages/", { chat: wallState.get()!.id, content: "Раз", wall_safe: true });
    forgetSharedReads();
    await fetchWall();
  };
  const isSeen = () => vi.waitFor(() => expect(wallState.get()?.new_count).toBe(0));
  await write();
  const leave = followFeed(wallState.get()!.id, true);
  await isSeen();
  await write();
  await isSeen();
  leave();
  await isSeen();
  // Nobody follows the Wall any more, so this post counts. A count of 1 also shows that the two
  // before it stayed read.
  await write();
  expect(wallState.get()?.new_count).toBe(1);
});

it("lets people write on the Wall again as soon as their ban is over", async () => {
  const { ban, load } = await openChannel(0);
  await load();
  const { followFeed } = await import(".");
  const { fetchWall, wallState } = await import("@/stores/chats");
  await ban(2);
  await fetchWall();
  const leave = followFeed(wallState.get()!.id, true);
  // Makes sure that there was a ban at first. The test doesn't fetch the Wall again after this, so
  // its end has to be noticed while following.
  expect(wallState.get()?.ban).toMatchObject({ reason: "" });
  await vi.waitFor(() => expect(wallState.get()?.ban).toBeNull());
  leave();
});

it("learns that an outside channel couldn't be connected", async () => {
  const { setConnection, load } = await openChannel(0);
  const { feed } = await load();
  const { forgetSharedReads } = await import("@/server/http");
  const isTold = (state: string) => vi.waitFor(() => expect(feed.channel.get()?.tg_state).toBe(state));
  setConnection("pending");
  await feed.loadFeed();
  await isTold("pending");
  // The held record says "pending", which makes `loadFeed` read it again; that read must reach the
  // service to learn of the error.
  forgetSharedReads();
  setConnection("error");
  await feed.loadFeed();
  await isTold("error");
});
