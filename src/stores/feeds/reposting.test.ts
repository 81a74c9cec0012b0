/*
 * Reposts a channel's posts without words to the Wall, through a lost request and a lost answer,
 * and checks that each arrives exactly once. The service plays the server, while the page's stores
 * are imported anew after `playPage`, so that they start signed in as Anna.
 */
import "fake-indexeddb/auto";
import { afterEach, expect, it, vi } from "vitest";
import { Guest } from "../../../service/resources/chat-people";
import { playPage } from "../../../service/test-page";
import { startTestService } from "../../../service/test-service";
// prepared before the first test: each loads its own copy, and its time is short
import ".";

const REPOST = "POST /wall/repost/";

afterEach(() => vi.unstubAllGlobals());

// Where `client_id` is ignored, `hasArrived` has to go by channel, author, content and time,
// leaving out the posts that earlier reposts have claimed.
it.each([false, true])(
  "neither loses nor doubles one of several posts without words (`client_id` ignored: %s)",
  async (ignoresClientId) => {
    const at = await startTestService();
    const person = await at.join("anna");
    const anna = new Guest(at, person);
    at.service.settings({ ignoresClientId });
    const channel = (await anna.call("POST", "/channels/", { name: "Утро" })).channel.id;
    const form = new FormData();
    form.set("file", new File(["sun"], "sun.txt"));
    const { file_url } = await anna.call("POST", "/upload/", form);
    for (const name of ["album 1", "album 2", "single", "last"]) {
      // For the other names this is false, and spreading false adds no field.
      const album = name.startsWith("album") && { album_id: "album" };
      await anna.call("POST", "/messages/", { chat: channel, file_url, file_name: name, ...album });
    }
    const { posts } = await anna.call("GET", `/channels/${channel}/posts/`);
    playPage(
      at,
      new Map([
        ["access_token", person.access],
        ["cache_user", JSON.stringify({ id: person.id, username: "anna" })],
      ]),
    );
    vi.resetModules();
    const { repostToWall } = await import(".");
    const { noteServerTime, setPace } = await import("@/stores/outgoing");
    const { toasts } = await import("@/platform/toast");
    // Collects ids, so a toast counts once however often the list changes, and still counts after
    // it has gone.
    const told = new Set<unknown>();
    toasts.subscribe(() => toasts.get().forEach(({ id }) => void told.add(id)));
    setPace({ firstPause: 20, longestPause: 20 });
    // a slow answer has left the clock behind the server's
    noteServerTime(new Date(Date.now() - 2000).toISOString(), Date.now());

    // The album's second post is skipped: reposting the first brings both.
    const [album, , single, last] = posts;
    repostToWall(channel, album, true);
    await vi.waitFor(() => expect(told.size).toBe(1));
    // This request never reaches the server. The album's copies, equally without words, mustn't be
    // taken for it, or "single" would be lost.
    at.service.plan(REPOST, { cut: "before" });
    repostToWall(channel, single, true);
    await vi.waitFor(() => expect(told.size).toBe(2));
    // This one arrives but its answer is lost, so sending it again unchecked would double "last".
    at.service.plan(REPOST, { cut: "after" });
    repostToWall(channel, last, true);
    await vi.waitFor(() => expect(told.size).toBe(3));
    const wall = await anna.call("GET", "/wall/posts/");
    expect(wall.posts.map(({ file_name }: { file_name: string }) => file_name)).toEqual([
      "album 1",
      "album 2",
      "single",
      "last",
    ]);
  },
);
