import "fake-indexeddb/auto";
import { afterEach, expect, it, vi } from "vitest";
import type { Attachment } from "@/stores/conversation";
import { Guest } from "../../../../service/resources/chat-people";
import { startTestService } from "../../../../service/test-service";
// prepared before the first test: each loads its own copy, and its time is short
import "..";

afterEach(() => vi.unstubAllGlobals());

const POST = "POST /messages/";

/** Anna's client without its screens, in front of the Wall. */
async function openWall() {
  const at = await startTestService();
  const person = await at.join("anna");
  const anna = new Guest(at, person);
  const admin = new Guest(at, await at.join("boris"));
  at.service.setProfile("boris", { is_admin: true });
  const { id } = await anna.call("GET", "/wall/");
  const storage = new Map([
    ["access_token", person.access],
    ["cache_user", JSON.stringify({ id: person.id, username: "anna" })],
    ["cache_wall", JSON.stringify({ id })],
  ]);
  const config = JSON.stringify({ apiOrigins: at.service.origins });
  const page = { documentElement: {}, getElementById: () => ({ textContent: config }) };
  vi.stubGlobal("document", Object.assign(new EventTarget(), page));
  vi.stubGlobal("navigator", { userAgent: "", onLine: true });
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
    removeItem: (key: string) => storage.delete(key),
  });
  vi.resetModules();
  const { feedOf, publisher } = await import("..");
  const { setWaits } = await import("@/stores/conversation");
  const { toasts } = await import("@/platform/toast");
  const { wallState } = await import("@/stores/chats");
  setWaits({ answer: 400 });
  const feed = feedOf(id, true);
  await feed.loadFeed();
  const drawings = ["a", "b", "c"].map(async (name): Promise<Attachment> => {
    const form = new FormData();
    form.set("file", new File([PNG], `${name}.png`, { type: "image/png" }));
    const { file_url } = await anna.call("POST", "/graffiti/", form);
    const file = new File([], `${name}.png`);
    return { id: name, file, mode: "photo", url: file_url, dims: null, remote: { file_url } };
  });
  return {
    at: at.service,
    admin,
    id: anna.id,
    publish: (draft: { text: string; files?: readonly Attachment[]; wallSafe?: boolean }) =>
      publisher.publish(feed, { files: [], ...draft }),
    film: () =>
      publisher.publishRecording(feed, {
        file: new File(["film"], "film.webm"),
        kind: "video",
        seconds: 1,
        mirror: true,
        flip: false,
      }),
    takeReturned: () => publisher.takeReturned(feed),
    drawings: await Promise.all(drawings),
    shown: () => {
      const list = feed.posts.list.get();
      return list?.order.map((key) => list.byKey[key]?.content ?? "");
    },
    stored: async () => (await anna.call("GET", "/wall/posts/")).posts,
    toasts: () => toasts.get().map(({ text }) => text),
    wall: () => wallState.get(),
  };
}

const PNG = Uint8Array.from(
  atob("iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=="),
  (letter) => letter.charCodeAt(0),
);

it("sends the text with the first file that gets through, and gives the others back", async () => {
  const { at, publish, takeReturned, drawings, stored, toasts, shown } = await openWall();
  at.fail(POST, 400);
  expect(await publish({ text: "Вид", files: drawings, wallSafe: true })).toBe(false);
  const posts = await stored();
  expect(posts).toMatchObject([
    { content: "Вид", wall_safe: true, album_id: expect.any(String) },
    { content: null, wall_safe: true, album_id: posts[0].album_id },
  ]);
  expect(shown()).toEqual(["Вид", ""]);
  expect(takeReturned()).toEqual({ text: "", files: [drawings[0]] });
  expect([takeReturned(), toasts()]).toEqual([null, ["Не удалось опубликовать «a.png»"]]);
});

it("doubles no post whose answer was lost", async () => {
  const { at, publish, takeReturned, stored, shown } = await openWall();
  at.plan(POST, { cut: "after" });
  expect(await publish({ text: "Раз" })).toBe(true);

  at.plan(POST, { cut: "after" });
  at.plan("GET /wall/posts/", { cut: "before", times: 20 });
  expect(await publish({ text: "Два" })).toBe(false);
  at.release();
  const { text } = takeReturned()!;
  expect(await publish({ text })).toBe(true);
  expect(shown()).toEqual(["Раз", "Два"]);
  // said twice on purpose
  await publish({ text });
  expect(await stored()).toHaveLength(3);
});

it("keeps every film that couldn't be published", async () => {
  const { at, film, shown } = await openWall();
  at.plan("GET /wall/posts/", { cut: "before", times: 20 });
  await film(); // nothing can be uploaded from here
  await film();
  expect(shown()).toHaveLength(2);
});

it("stops at a ban, and eats nothing", async () => {
  const { at, admin, id, publish, takeReturned, drawings, shown, toasts, wall } = await openWall();
  await admin.call("POST", "/wall/admin/bans/", { profile_id: id, hours: null, reason: "Шум" });
  await publish({ text: "Вид", files: drawings });
  const tried = at.requests(POST).map(({ body }) => (body as { file_url: string }).file_url);
  expect(new Set(tried)).toEqual(new Set([drawings[0]?.url]));
  expect(takeReturned()).toMatchObject({ text: "Вид", files: drawings });
  expect([shown(), toasts()]).toEqual([[], ["Вам запретили писать на Стену"]]);
  expect(wall()?.ban).toEqual({ until: null, reason: "Шум" });
});
