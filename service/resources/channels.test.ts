/*
 * Plays channels, posts and the Wall through the API as named guests, checking statuses, bodies
 * and the events that reach each guest. Every test meets its own guests and opens the channel it
 * needs or asks for the Wall's id, then builds its state step by step, so the order of calls
 * within a test matters. Where a test compares events, it usually reads them once beforehand, so
 * that those of the preparation don't get into the comparison.
 */
import { describe, expect, it, vi } from "vitest";
import type { Post } from "@/server/api/records";
import { type Guest, meet } from "./chat-people";

/**
 * The handle is the same on each call, so a second channel in one test must bring its own
 * `username`; given fields are spread last and win over the defaults.
 */
const openChannel = async (owner: Guest, fields: object = {}): Promise<string> =>
  (await owner.call("POST", "/channels/", { name: "Двор", username: "dvor", ...fields })).channel.id;

async function upload(owner: Guest): Promise<string> {
  const form = new FormData();
  form.set("file", new File(["cat"], "cat.txt"));
  return (await owner.call("POST", "/upload/", form)).file_url;
}

describe("channels", () => {
  it("are found, read by visitors, and written by those who run them", async () => {
    const [anna, mark, olga] = await meet("anna", "mark", "olga");
    const id = await openChannel(anna);
    // "DVOR" differs from Anna's "dvor" only in case, and handles are compared without it.
    expect((await mark.ask("POST", "/channels/", { name: "Другой", username: "DVOR" })).body).toEqual({
      error: "Это имя канала уже занято",
    });
    // The query loses its "@" and its capital, leaving "dvo", which is part of "dvor". The one
    // subscriber is Anna herself, since an owner is a member from the start, while Mark is only a
    // visitor and has no role.
    const { channels } = await mark.call("GET", "/channels/discover/?q=@Dvo");
    expect(channels).toMatchObject([
      { id, name: "Двор", username: "dvor", subscribers_count: 1, my_role: null },
    ]);

    await anna.write(id, "Воду дадут в шесть");
    // Olga never subscribes: a visitor reads the posts, yet the channel stays out of her chat list
    // and counts nothing as unread.
    expect((await olga.call("GET", `/channels/${id}/posts/`)).posts).toMatchObject([
      { content: "Воду дадут в шесть", comments_count: 0 },
    ]);
    expect(await olga.chats()).toEqual([]);
    expect(await olga.call("GET", `/chats/${id}/`)).toMatchObject({ kind: "channel", unread_count: 0 });

    await mark.call("POST", `/channels/${id}/subscribe/`);
    // Takes away what subscribing caused, so that the next reading holds the new post's event
    // alone.
    await mark.events();
    expect(await mark.refusal("POST", "/messages/", { chat: id, content: "И у нас?" })).toBe(403);
    await anna.write(id, "Воду дали");
    // Matching an array also compares its length, so a second event would fail here.
    expect(await mark.events()).toMatchObject([
      { type: "new_message", chat_id: id, chat_kind: "channel", chat_name: "Двор" },
    ]);
    // what was there before isn't unread, and subscribers aren't named
    expect(await mark.chat(id)).toMatchObject({
      kind: "channel",
      unread_count: 1,
      participants: [],
      creator: anna.id,
      subscribers_count: 2,
    });
    // Mark was refused with 403 as a subscriber; his writing now depends on this step.
    await anna.call("POST", `/channels/${id}/admins/`, { user_id: mark.id, action: "add" });
    await mark.write(id, "И у нас");
  });

  it("lose a reader who leaves, and end only by their owner's hand", async () => {
    const [anna, mark, olga] = await meet("anna", "mark", "olga");
    const id = await openChannel(anna);
    for (const reader of [mark, olga]) await reader.call("POST", `/channels/${id}/subscribe/`);
    // There are two ways out, deleting the chat and leaving the channel. Together they bring the
    // count from three to Anna alone.
    await mark.call("DELETE", `/chats/${id}/`);
    await olga.call("POST", `/channels/${id}/leave/`);
    // Leaving twice is no error: the second answer shows the channel as a visitor sees it.
    expect(await olga.call("POST", `/channels/${id}/leave/`)).toMatchObject({ my_role: null });
    expect(await anna.chat(id)).toMatchObject({ subscribers_count: 1 });
    // The channel still exists for Mark, who has left, so he gets 403 for not owning it rather
    // than 404.
    expect(await mark.refusal("DELETE", `/channels/${id}/`)).toBe(403);
    expect(await anna.refusal("POST", `/channels/${id}/leave/`)).toBe(403);
    // The route that only took Mark out of the channel ends it when the owner calls it.
    await anna.call("DELETE", `/chats/${id}/`);
    expect(await mark.refusal("GET", `/channels/${id}/`)).toBe(404);
  });

  it("come from a link without an address being visited", async () => {
    // Must come before the channel is connected, because the route has to set its timer on the
    // faked clock. Dates stay real.
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
    try {
      const [anna] = await meet("anna");
      const connect = (url: string) => anna.ask("POST", "/channels/from-telegram/", { url });
      // Refused for its form: the pattern allows no port and wants a name after the slash.
      expect((await connect("http://127.0.0.1:22/")).status).toBe(400);
      // A name under ".invalid" can't resolve, so success shows that nothing was fetched. The
      // "/s/" is skipped, and "city_news" becomes both handle and name.
      const { channel } = (await connect("https://example.invalid/s/city_news")).body;
      expect(channel).toMatchObject({ name: "city_news", tg_state: "pending", my_role: "subscriber" });
      // Ten seconds are well over the four that connecting takes.
      vi.advanceTimersByTime(10_000);
      expect(await anna.call("GET", `/channels/${channel.id}/`)).toMatchObject({ tg_state: "active" });
      expect((await anna.read(channel.id)).length).toBeGreaterThan(0);
    } finally {
      // Runs after a failed expectation too; otherwise later tests would wait on timeouts that
      // never fire.
      vi.useRealTimers();
    }
  });
});

describe("posts", () => {
  it("let readers vote once and show the counts to those who did", async () => {
    const [anna, mark, olga] = await meet("anna", "mark", "olga");
    const id = await openChannel(anna);
    // Two options come of these three: " нет " is trimmed and the empty one dropped. The poll
    // refused below has two that differ only in case.
    const poll = { options: ["Да", " нет ", ""], anonymous: false };
    expect(
      await anna.refusal("POST", "/messages/", { chat: id, content: "?", poll: { options: ["а", "А"] } }),
    ).toBe(400);
    const post: Post = await anna.write(id, "Ставим шлагбаум?", { poll });
    const [yes, no] = post.poll!.options;
    // Without an option the vote is taken back instead of given.
    const vote = (who: Guest, option?: string) =>
      who.ask(option ? "POST" : "DELETE", `/posts/${post.id}/poll/`, option ? { option } : undefined);
    expect((await vote(mark, yes!.id)).status).toBe(403);
    for (const reader of [mark, olga]) await reader.call("POST", `/channels/${id}/subscribe/`);
    // Even in a poll that isn't anonymous, the voters are shown only to someone who has voted:
    // Mark gets 403 before his vote and the list after it.
    const votersOf = (who: Guest) => who.ask("GET", `/posts/${post.id}/poll/voters/?option=${yes!.id}`);
    expect((await votersOf(mark)).status).toBe(403);
    expect((await vote(mark, yes!.id)).body.poll).toMatchObject({
      voted: [yes!.id],
      results: true,
      total: 1,
      options: [
        { text: "Да", votes: 1 },
        { text: "нет", votes: 0 },
      ],
    });
    // A vote can't be moved to another option directly; it has to be taken back first, as the last
    // step does.
    expect((await vote(mark, no!.id)).status).toBe(400);
    expect((await votersOf(mark)).body).toMatchObject({ count: 1, voters: [{ username: "mark" }] });
    const { posts } = await olga.call("GET", `/channels/${id}/posts/`);
    // Olga hasn't voted, so the count is left out altogether. A 0 would already tell her
    // something.
    expect(posts[0].poll.options[0].votes).toBeUndefined();
    expect((await vote(mark)).body.poll).toMatchObject({ voted: [], total: 0 });
  });

  it("show what is attached to their comments to whoever sees them", async () => {
    const [anna, mark, olga] = await meet("anna", "mark", "olga");
    const id = await openChannel(anna);
    const post = await anna.write(id, "Покажите своих котов");
    await mark.call("POST", `/channels/${id}/subscribe/`);
    const file_url = await upload(mark);
    // The key to sign is the file's URL without its scheme.
    const sign = `/media/sign/?key=${file_url.replace("s3://", "")}`;
    // Until the comment exists, Olga has no way to the file. Afterwards she may have it without
    // subscribing, since she can see the comment.
    expect(await olga.refusal("GET", sign)).toBe(404);
    await mark.call("POST", `/posts/${post.id}/comments/`, { content: "Вот", file_url });
    expect(await olga.call("GET", sign)).toMatchObject({ url: expect.any(String) });
  });

  it("collect comments that keep their place when deleted", async () => {
    const [anna, mark] = await meet("anna", "mark");
    const id = await openChannel(anna);
    const post = await anna.write(id, "Собрание в субботу");
    const path = `/posts/${post.id}/comments/`;
    expect(await mark.refusal("POST", path, { content: "Буду", parent: null })).toBe(403);
    await mark.call("POST", `/channels/${id}/subscribe/`);
    const first = await mark.call("POST", path, { content: "Буду", parent: null });
    await anna.call("POST", path, { content: "Отлично", parent: first.id });
    // Anna's reply names this comment as its parent, so it stays in the list, emptied, and only
    // the count drops from two to one.
    await mark.call("DELETE", `/posts/comments/${first.id}/`);
    expect((await anna.call("GET", path)).comments).toMatchObject([
      { id: first.id, deleted: true, content: "" },
      { parent: first.id, author: { username: "anna" } },
    ]);
    expect((await mark.call("GET", `/channels/${id}/posts/`)).posts).toMatchObject([{ comments_count: 1 }]);
  });
});

describe("the Wall", () => {
  const wallId = async (who: Guest): Promise<string> => (await who.call("GET", "/wall/")).id;

  it("is everybody's, shows adult posts to those who want them, and counts what is new", async () => {
    const [anna, mark] = await meet("anna", "mark");
    const wall = await wallId(anna);
    await anna.write(wall, "Всем доброе утро", { wall_safe: true });
    await anna.write(wall, "Анекдот не для всех");
    const contents = async () =>
      (await mark.call("GET", "/wall/posts/")).posts.map(({ content }: Post) => content);
    // Only the post marked `wall_safe` gets through, and `new_count` is 1 rather than 2: what is
    // hidden from Mark isn't counted as new for him.
    expect(await contents()).toEqual(["Всем доброе утро"]);
    expect(await mark.call("GET", "/wall/")).toMatchObject({ new_count: 1, ban: null, is_admin: false });
    await mark.call("PATCH", `/profiles/${mark.id}/`, { allow_adult: true });
    expect(await contents()).toHaveLength(2);
    await mark.call("POST", "/wall/seen/");
    expect(await mark.call("GET", "/wall/")).toMatchObject({ new_count: 0 });
    // The Wall is nobody's own chat: it isn't in the list and can't be deleted from it.
    expect(await mark.chats()).toEqual([]);
    expect(await mark.refusal("DELETE", `/chats/${wall}/`)).toBe(403);

    // Muting hides both of Anna's posts from Mark, the older ones included.
    await mark.call("POST", "/wall/mute/", { profile_id: anna.id });
    expect(await contents()).toEqual([]);
    const state = await mark.call("DELETE", "/wall/mute/", { profile_id: anna.id });
    expect(state.muted_authors).toEqual([]);
  });

  it("gets a channel's album whole, and its poll without the votes", async () => {
    const [anna, mark] = await meet("anna", "mark");
    const id = await openChannel(anna);
    const picture = { file_url: await upload(anna), album_id: "morning" };
    for (const content of ["a", "b", "c"]) await anna.write(id, content, picture);
    await anna.write(id, "Идём?", { poll: { options: ["да", "нет"] } });
    // Posts come oldest first, so the places are a, b, c and the poll; b and c are skipped.
    const [first, , , poll] = (await anna.call("GET", `/channels/${id}/posts/`)).posts;
    // A vote in the channel makes the total of 0 on the Wall meaningful: the repost starts without
    // it.
    await anna.call("POST", `/posts/${poll.id}/poll/`, { option: poll.poll.options[0].id });
    // Only the first picture is reposted, yet a, b and c all arrive. Mark, who doesn't run the
    // channel, is refused each time.
    for (const { id: message_id } of [first, poll]) {
      expect(await mark.refusal("POST", "/wall/repost/", { message_id })).toBe(403);
      await anna.call("POST", "/wall/repost/", { message_id, wall_safe: true });
    }
    const { posts } = await mark.call("GET", "/wall/posts/");
    expect(posts).toMatchObject([
      ...["a", "b", "c"].map((content) => ({ content, forwarded_chat: { id, avatar_url: null } })),
      { content: "Идём?", poll: { options: [{ text: "да" }, { text: "нет" }], total: 0, voted: [] } },
    ]);
    // The copies share one album id, but a new one, so they stay together without being tied to
    // the channel's album.
    const albums = new Set(posts.slice(0, 3).map(({ album_id }: Post) => album_id));
    expect(albums.size).toBe(1);
    expect(albums).not.toContain("morning");
  });

  it("interrupts only those who look at it", async () => {
    const [anna, mark, olga] = await meet("anna", "mark", "olga");
    const wall = await wallId(anna);
    // Mark says that he has the Wall open; Olga doesn't, and hears nothing of the post.
    mark.sendFrame({ type: "viewing", chat: wall, ttl: 15, device: "mark-1" });
    await mark.events();
    await anna.write(wall, "Кто видел кота?", { wall_safe: true });
    // Compared exactly: the event names the Wall but carries no text or author.
    expect(await mark.events()).toEqual([{ type: "new_message", chat_id: wall }]);
    expect(await olga.events()).toEqual([]);
  });

  it("is closed to people whom its administrators ban", async () => {
    const [anna, mark] = await meet("anna", "mark");
    const wall = await wallId(anna);
    // A fixed tuple, so that the same request can be spread into both the refused and the accepted
    // call.
    const ban = ["POST", "/wall/admin/bans/", { profile_id: mark.id, hours: 24, reason: "Спам" }] as const;
    expect(await anna.refusal(...ban)).toBe(403);
    // Written before the ban, to have something to edit during it: editing must be closed as well
    // as posting.
    const before = await mark.write(wall, "Куплю всё");
    anna.becomeAdmin();
    await anna.call(...ban);
    const event = await mark.event("wall_ban");
    expect(event).toMatchObject({ ban: { reason: "Спам", until: expect.any(String) } });
    const refused = await mark.ask("POST", "/messages/", { chat: wall, content: "Но я же…" });
    // The refusal carries the same ban as the event did.
    expect(refused).toMatchObject({ status: 403, body: { wall_ban: event.ban } });
    const edited = await mark.ask("POST", `/messages/${before.id}/edit/`, { content: "А так?" });
    expect(edited).toMatchObject({ status: 403, body: { wall_ban: event.ban } });
    expect((await anna.call("GET", "/wall/admin/bans/")).bans).toMatchObject([
      { profile: { username: "mark" } },
    ]);
    await mark.events();
    await anna.call("DELETE", "/wall/admin/bans/", { profile_id: mark.id });
    // Lifting is told by the same type of event, with null in place of the ban.
    expect(await mark.events()).toEqual([{ type: "wall_ban", ban: null }]);
    await mark.write(wall, "Я всё понял");
  });
});
