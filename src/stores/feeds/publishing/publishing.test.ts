/*
 * Plays a reader's page against a test service and checks what becomes of posts and comments when
 * requests fail, hang, lose their answers or are refused. `openWall` starts the service, signs two
 * people in and gets a page from `loadPage`, which imports the stores anew over a given storage
 * map. A test then steers the service by request pattern, acts through the page's helpers, and
 * compares what the server holds with what the page shows. `reload` loads another page over the
 * same storage and databases, so that a test can see what outlives the first.
 */
import "fake-indexeddb/auto";
import { IDBFactory } from "fake-indexeddb";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { Attachment } from "@/stores/conversation";
import { Guest } from "../../../../service/resources/chat-people";
import { playPage } from "../../../../service/test-page";
import { startTestService } from "../../../../service/test-service";
// prepared before the first test: each loads its own copy, and its time is short
import "..";

beforeEach(() => {
  // Each test begins with empty databases. Within a test they stay, so what one page has stored
  // there is still found after `reload`.
  globalThis.indexedDB = new IDBFactory();
});
// Some tests put another `window` in place, which would otherwise stay for the tests after them.
afterEach(() => vi.unstubAllGlobals());

const POST = "POST /messages/";

type At = Awaited<ReturnType<typeof startTestService>>;
type Storage = Map<string, string>;

/** Anna's client without its screens. */
async function loadPage(at: At, id: string, storage: Storage) {
  // Has to come before the imports: the stores are evaluated there, and must already find this
  // page and its storage.
  playPage(at, storage);
  // Makes the imports below evaluate their modules again, so that state held in module variables,
  // such as the map of drafts, starts empty as on a real reload. One reset serves them all, and
  // they share their instances with each other.
  vi.resetModules();
  const { commentDraftOf, feedOf, pendingComments, publisher, removeComment, sendComment, writtenFor } =
    await import("..");
  const { rowsIn } = await import("@/stores/conversation");
  const { setPace, startOutgoing } = await import("@/stores/outgoing");
  const { toast, toasts } = await import("@/platform/toast");
  const { isBusy } = await import("@/platform/log");
  const { wallState } = await import("@/stores/chats");
  setPace({ firstPause: 50, longestPause: 50, heirless: 0, lateArrival: 500, storing: 0 });
  const feed = feedOf(id, true);
  // The posts' texts in the list's order. A post without words counts as "", and the result is
  // undefined until there is a list.
  const shown = () => {
    const list = feed.posts.list.get();
    return list?.order.map((key) => list.byKey.get(key)?.content ?? "");
  };
  return {
    feed,
    publisher,
    shown,
    /** All that waits is written down. */
    async whenKept() {
      // The pause comes first because `isBusy` could be false at once merely since the writing
      // hasn't begun.
      await new Promise((resolve) => setTimeout(resolve, 50));
      await vi.waitFor(() => expect(isBusy()).toBe(false));
    },
    startOutgoing,
    removeComment,
    comment(postId: string, text: string) {
      // Takes the way of the text field: the words are laid into the post's draft, beside what it
      // already holds, and `sendComment` gets only the post's id. The result is what
      // `removeComment` takes.
      commentDraftOf(postId).set((held) => ({ ...held, text }));
      return sendComment(postId)!;
    },
    commentDraftOf,
    comments: () => pendingComments.get().map(({ content }) => content),
    written: () => writtenFor(id).get(),
    publish: (text: string, files: readonly Attachment[] = []) =>
      publisher.publish(feed, { text, files, wallSafe: true }),
    // Keys of the rows that still have `delivery`, in the list's order. An empty result means that
    // nothing is under way any more.
    pending: () => rowsIn(feed.posts.list.get()).flatMap(({ _key, delivery }) => (delivery ? [_key] : [])),
    toasts: () => toasts.get().map(({ text }) => text),
    /** Words that stand in a message. */
    said: () => toasts.get().map(({ description }) => description),
    dismissAll: () => toasts.get().forEach(({ id }) => void toast.dismiss(id)),
    wall: () => wallState.get(),
  };
}

async function openWall() {
  const at = await startTestService();
  const person = await at.join("anna");
  const anna = new Guest(at, person);
  const admin = new Guest(at, await at.join("boris"));
  at.service.setProfile("boris", { is_admin: true });
  const { id } = await anna.call("GET", "/wall/");
  // What an earlier visit would have left: with it the page starts as Anna, and knows the Wall's
  // id.
  const storage: Storage = new Map([
    ["access_token", person.access],
    ["cache_user", JSON.stringify({ id: person.id, username: "anna" })],
    ["cache_wall", JSON.stringify({ id })],
  ]);
  const page = await loadPage(at, id, storage);
  await page.feed.loadFeed();
  // The pictures are uploaded here already and `remote` holds their address, so the attachment's
  // own `File` can be empty.
  const drawings = ["a", "b", "c"].map(async (name): Promise<Attachment> => {
    const form = new FormData();
    form.set("file", new File([PNG], `${name}.png`, { type: "image/png" }));
    const { file_url } = await anna.call("POST", "/graffiti/", form);
    const file = new File([], `${name}.png`);
    return { id: name, file, mode: "photo", url: file_url, dims: null, remote: { file_url } };
  });
  // Asked by the guest and not through the page, so that it tells what the server has, whatever
  // the page believes.
  const stored = async () => (await anna.call("GET", "/wall/posts/")).posts;
  return {
    ...page,
    at: at.service,
    admin,
    id: anna.id,
    /** The page is loaded anew. */
    reload: () => loadPage(at, id, storage),
    drawings: await Promise.all(drawings),
    stored,
    /** All that the server has, in its order. */
    storedTexts: async () => (await stored()).map(({ content }: { content: string }) => content),
  };
}

/**
 * Declared below its reader, which works because `openWall` runs only inside tests, when this
 * module has been evaluated.
 */
const PNG = Uint8Array.from(
  atob("iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=="),
  (letter) => letter.charCodeAt(0),
);

it("sends the text with the first file that gets through, and gives the others back", async () => {
  const { at, publish, written, drawings, stored, toasts, shown } = await openWall();
  // Only the first request is refused. So "a" goes back to the draft, "b" carries the text in its
  // place, and "c" follows without words: two posts, still one album.
  at.fail(POST, 400);
  publish("Вид", drawings);
  await vi.waitFor(async () => expect(await stored()).toHaveLength(2));
  const posts = await stored();
  expect(posts).toMatchObject([
    { content: "Вид", wall_safe: true, album_id: expect.any(String) },
    { content: null, wall_safe: true, album_id: posts[0].album_id },
  ]);
  expect(shown()).toEqual(["Вид", ""]);
  expect(written()).toMatchObject({ text: "", files: [{ id: "a" }] });
  expect(toasts()).toEqual(["Не удалось опубликовать «a.png»"]);
});

it("waits for the network, and doubles no post whose answer was lost", async () => {
  const { at, publish, storedTexts, shown, pending, toasts } = await openWall();
  // The server gets the post but its answer is lost, so the page has to find out that it has
  // arrived instead of sending it again.
  at.plan(POST, { cut: "after" });
  publish("Раз");
  await vi.waitFor(() => expect(pending()).toEqual([]));
  at.plan(POST, { cut: "after" });
  // Now looking at the Wall fails five times, too. The page mustn't take a failed look for proof
  // that the post is missing.
  at.plan("GET /wall/posts/", { cut: "before", times: 5 });
  for (const text of ["Два", "Два", "Три"]) publish(text); // said twice on purpose
  await vi.waitFor(() => expect(pending()).toEqual([]));
  expect(await storedTexts()).toEqual(["Раз", "Два", "Два", "Три"]);
  expect([shown(), toasts()]).toEqual([["Раз", "Два", "Два", "Три"], []]);
});

it("sends what was written last, and nothing that was taken back", async () => {
  const { at, publish, publisher, feed, pending, storedTexts } = await openWall();
  // No post gets through until `release`, so all three are still pending when one is rewritten and
  // another removed.
  at.plan(POST, { cut: "before", times: 1000 });
  for (const text of ["Сначала так", "Лишнее", "И ещё"]) publish(text);
  const [first, second] = pending();
  expect(publisher.rewrite(feed, first!, "Потом иначе")).toBe(true);
  publisher.remove(feed, [second!]);
  at.release();
  await vi.waitFor(() => expect(pending()).toEqual([]));
  expect(await storedTexts()).toEqual(["Потом иначе", "И ещё"]);
});

// Runs once with a service that knows `client_id` and once with one that ignores it, where an
// arrived post must be recognised by something else.
it.each([false, true])(
  "brings new words also to a post that had arrived without a word (`client_id` ignored: %s)",
  async (ignoresClientId) => {
    const { at, publish, publisher, feed, pending, storedTexts, toasts } = await openWall();
    at.settings({ ignoresClientId });
    // The old words reach the server, but the page hears neither the answer nor, with the next
    // plan, what is on the Wall. To the page the post is still on its way, which is why `rewrite`
    // returns true below.
    at.plan(POST, { cut: "after" });
    at.plan("GET /wall/posts/", { cut: "before", times: 1000 });
    publish("Сначала так");
    await vi.waitFor(async () => expect(at.requests("GET /wall/posts/").length).toBeGreaterThan(2));
    expect(publisher.rewrite(feed, pending()[0]!, "Потом иначе")).toBe(true);
    at.release("GET /wall/posts/");
    // Exactly one post with the new words: sending them as another post would leave two texts
    // here.
    await vi.waitFor(async () => expect(await storedTexts()).toEqual(["Потом иначе"]));
    expect([pending(), toasts()]).toEqual([[], []]);
  },
);

it("says the new words of a post that are refused only after a while", async () => {
  const { at, publish, feed, pending, said } = await openWall();
  publish("Сначала так");
  await vi.waitFor(() => expect(pending()).toEqual([]));
  // Imported only after `openWall`, so these are the instances that the page uses; a static import
  // would give others.
  const { editMessage } = await import("@/stores/conversation");
  const { openChat } = await import("@/stores/chats");
  openChat.set({ id: feed.chatId, kind: "channel" });
  const EDIT = "POST /messages/*/edit/";
  at.plan(EDIT, { cut: "before", times: 1000 });
  await editMessage(feed.chatId, feed.posts.list.get()!.order[0]!, { text: "Потом иначе", entities: [] });
  // Nothing is awaited between the two calls, so the page can't start an attempt between the end
  // of the cuts and the refusal.
  at.release(EDIT);
  at.fail(EDIT, 400, { error: "Поздно" });
  await vi.waitFor(() => expect(said()).toEqual(["Потом иначе"]));
});

it("shows the next page nothing that was taken back", async () => {
  vi.stubGlobal("window", new EventTarget());
  const { at, publish, publisher, feed, pending, comment, removeComment, whenKept, reload } =
    await openWall();
  // With these hosts dead nothing gets delivered, and what wasn't taken back is still waiting when
  // the next page loads.
  for (const host of [0, 1, 2, 3, 4]) at.host(host, { dead: true });
  for (const text of ["Лишнее", "И ещё"]) publish(text);
  const [unwanted] = ["Не то", "Вот так"].map((text) => comment("post", text));
  publisher.remove(feed, pending().slice(0, 1));
  removeComment(unwanted!);
  // Without this the next page could read the storage before the removals have been written.
  await whenKept();
  const next = await reload();
  const stop = next.startOutgoing();
  await vi.waitFor(() => expect([next.shown(), next.comments()]).toEqual([["И ещё"], ["Вот так"]]));
  stop();
});

it("finds on the next page what a begun comment answers", async () => {
  const { commentDraftOf, reload } = await openWall();
  const replyTo = { id: "c", parent: null, content: "Где это?", deleted: false, created_at: "2026-01-01" };
  const begun = { text: "У реки", replyTo };
  commentDraftOf("post").set((held) => ({ ...held, ...begun }));
  // `reload` follows without `whenKept`, so the draft has to be written at this event and not some
  // time later.
  document.dispatchEvent(new Event("visibilitychange"));
  const next = await reload();
  expect(next.commentDraftOf("post").get()).toMatchObject(begun);
});

it("takes back what arrives only then", async () => {
  const { at, admin, publish, publisher, feed, pending, stored, comment, removeComment } = await openWall();
  publish("Вид");
  await vi.waitFor(() => expect(pending()).toEqual([]));
  const [{ id }] = await stored();
  const COMMENT = "POST /posts/*/comments/";
  const comments = async () => (await admin.call("GET", `/posts/${id}/comments/`)).comments;
  at.hold(COMMENT, "request");
  const unwanted = comment(id, "Не то");
  // Removed before this point, the comment might never have been sent. Here its request is under
  // way and can't be called back.
  await at.whenHeld(COMMENT);
  removeComment(unwanted);
  // The page has looked for the comment while the server doesn't have it yet. It must not be
  // content with that: after `release` the comment arrives, and has to be deleted then.
  await vi.waitFor(() => expect(at.requests("GET /posts/*/comments/")).toHaveLength(1));
  at.release(COMMENT);
  await vi.waitFor(async () => expect(await comments()).toMatchObject([{ deleted: true }]));

  at.hold(POST, "request");
  publish("Лишнее");
  await at.whenHeld(POST);
  // Counted beforehand, since earlier steps may have looked at the Wall as well; only a look after
  // the removal counts.
  const looks = at.requests("GET /wall/posts/").length;
  publisher.rewrite(feed, pending()[0]!, "Лишнее иначе");
  publisher.remove(feed, pending());
  await vi.waitFor(() => expect(at.requests("GET /wall/posts/").length).toBeGreaterThan(looks));
  at.release(POST);
  await vi.waitFor(() => expect(at.requests("POST /messages/*/remove/")).toHaveLength(1));
  expect(await stored()).toMatchObject([{ id }]);
  // The removal outweighs the rewriting before it: the late post goes without being edited first.
  expect(at.requests("POST /messages/*/edit/")).toEqual([]);
});

it("says the words for which there is no post any more until their author has seen them", async () => {
  vi.stubGlobal("window", new EventTarget());
  const { comment, comments, said, whenKept, reload } = await openWall();
  for (const text of ["Вот и", "всё"]) comment("gone", text);
  // Both comments are refused, and their words are gathered in one message, a line for each.
  await vi.waitFor(() => expect([said(), comments()]).toEqual([["Вот и\nвсё"], []]));
  await whenKept();
  const next = await reload();
  const stop = next.startOutgoing();
  await vi.waitFor(() => expect([next.said(), next.toasts()]).toEqual([["Вот и\nвсё"], ["Не отправлено"]]));
  // Dismissing counts as having seen the words. Before that they came back with the new page;
  // after it they must not.
  next.dismissAll();
  stop();
  await next.whenKept();
  const last = await reload();
  const stopLast = last.startOutgoing();
  last.comment("gone", "Ещё");
  // The exact list also proves that the dismissed words didn't return beside the new ones.
  await vi.waitFor(() => expect(last.said()).toEqual(["Ещё"]));
  stopLast();
});

it("stops at a ban, and eats nothing", async () => {
  const { at, admin, id, publish, written, drawings, shown, toasts, wall } = await openWall();
  await admin.call("POST", "/wall/admin/bans/", { profile_id: id, hours: null, reason: "Шум" });
  publish("Вид", drawings);
  await vi.waitFor(() => expect(written()).toMatchObject({ text: "Вид", files: drawings }));
  // A set, because the same file may be tried more than once. Its single address shows that the
  // other two weren't tried after the ban.
  const tried = at.requests(POST).map(({ body }) => (body as { file_url: string }).file_url);
  expect(new Set(tried)).toEqual(new Set([drawings[0]?.url]));
  expect([shown(), toasts()]).toEqual([[], ["Вам запретили писать на Стену"]]);
  expect(wall()?.ban).toEqual({ until: null, reason: "Шум" });
});
