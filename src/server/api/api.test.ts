/*
 * Checks operations of the server against a stubbed `fetch`: which request a call sends, and what
 * its result or error becomes for a given reply. Before each test the stubs for storage, navigator
 * and network are set anew; a test queues replies with `answer`, makes its call and looks into
 * `sent` and `storage`. The large tables hold one call per row. The part on waiting replaces
 * `fetch` again by one that leaves requests pending, and runs on fake timers.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { forgetSharedReads } from "@/server/http";
import { actionName, api } from "./index";

interface Reply {
  status?: number;
  /** A text goes out as it is, anything else as JSON. */
  body?: unknown;
  headers?: Record<string, string>;
}

interface Sent {
  line: string;
  body: unknown;
  headers: Headers;
}

/** Answers for the server: each request takes the next reply, the last one stays. */
let replies: Reply[];
let sent: Sent[];
let storage: Map<string, string>;

const answer = (...next: Reply[]) => {
  replies = next;
};
const lines = () => sent.map(({ line }) => line);

/**
 * A form becomes a list of name and value pairs in the order they were appended, with a file
 * reduced to its name, so that it compares like parsed JSON.
 */
function readBody(body: RequestInit["body"]): unknown {
  if (!(body instanceof FormData)) return body ? JSON.parse(String(body)) : undefined;
  return [...body].map(([name, part]) => [name, part instanceof File ? part.name : part]);
}

beforeEach(() => {
  answer({});
  sent = [];
  storage = new Map([["access_token", "token"]]);
  forgetSharedReads();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
    removeItem: (key: string) => storage.delete(key),
  });
  vi.stubGlobal("navigator", { userAgent: "Chrome/126.0" });
  vi.stubGlobal("fetch", async (url: string, options: RequestInit) => {
    const { pathname, search } = new URL(url);
    // `_` is cut out with its value, so that the expected lines needn't know it:
    // `/api/people/search/?q=a&_=17` is noted as `/people/search/?q=a`. The URL must be absolute,
    // or `new URL` throws.
    const path = pathname.replace("/api", "") + search.replace(/[?&]_=[^&]*/, "");
    sent.push({
      line: `${options.method} ${path}`,
      body: readBody(options.body),
      headers: new Headers(options.headers),
    });
    // With two replies the first request shifts one off, and later ones find a single reply, which
    // is read without being removed. A lone `answer({ status: 500 })` therefore also covers
    // operations that send several requests.
    const { status = 200, body = {}, headers } = (replies.length > 1 && replies.shift()) || replies[0]!;
    const text = typeof body === "string" ? body : JSON.stringify(body);
    // `Response` throws when a status such as 304 comes with a body, even an empty text.
    return new Response(status === 304 ? null : text, { status, headers });
  });
});
afterEach(() => vi.unstubAllGlobals());

it("has every operation of the server", () => {
  expect(Object.values(api).every((operation) => typeof operation === "function")).toBe(true);
  // The groups are spread into one object, where a name used twice silently keeps the later
  // operation. The count notices that, as well as a lost group, and has to be changed along with
  // the operations.
  expect(Object.keys(api)).toHaveLength(237);
});

const picture = new File(["x"], "holiday.PNG", { type: "image/png" });

/**
 * The test can't know the id, so its form alone is compared: 36 hexadecimal digits and hyphens.
 * The extension of `file_name` comes from the path without its query: `/a.x/b.FLAC?sig=1.zip`
 * gives `T.FLAC`, and `/media/b`, which has none, gives `T.mp3`.
 */
const TRACK = { chat: "c", client_id: expect.stringMatching(/^[\da-f-]{36}$/), content: "" };

describe("what is sent", () => {
  // Empty values aren't treated alike. A `limit` of 0 in `syncMessages`, a file's `width` of 0 and
  // a message's empty `sound_id` or null `reply_to_id` are left out, while page 0, the coordinates
  // 0 and 0, a `petLimit` of 0, a null `avatarUrl` and a vote of 0 mean something and are sent. A
  // message without a file gets an empty text by default, but an empty text beside a file goes out
  // as null.
  it.each<[string, () => Promise<unknown>, string, unknown]>([
    [
      "encodes a path value",
      () => api.getChannelByHandle("a b/?"),
      "GET /channels/by-handle/a%20b%2F%3F/",
      undefined,
    ],
    ["encodes a query", () => api.searchPeople("a&b=1 c"), "GET /people/search/?q=a%26b%3D1%20c", undefined],
    [
      "leaves out options that aren't given",
      () => api.syncMessages("c", { since: "2026-01-01T00:00:00+00:00", limit: 0 }),
      "GET /messages/sync/?chat=c&since=2026-01-01T00%3A00%3A00%2B00%3A00",
      undefined,
    ],
    ["sends defaults", () => api.getIdeas("new", 0), "GET /ideas/?sort=new&page=0&size=20", undefined],
    ["has no query for an empty search", () => api.listMiniApps(), "GET /webapps/", undefined],
    ["signs a bare key", () => api.signMedia("s3://a/b"), "GET /media/sign/?key=a%2Fb", undefined],
    [
      "leaves out a message's empty keys",
      () => api.sendMessage({ chat: "c", client_id: "1", sound_id: "", reply_to_id: null, entities: [] }),
      "POST /messages/",
      { chat: "c", client_id: "1", content: "" },
    ],
    [
      "sends a text with all that goes with it",
      () =>
        api.sendMessage({
          ...{ chat: "c", client_id: "1", content: "a", entities: [{ type: "bold", offset: 0, length: 1 }] },
          ...{ sound_id: "s", reply_to_id: "r", reply_quote: "q", effect: "rain", silent: true },
        }),
      "POST /messages/",
      {
        ...{ chat: "c", client_id: "1", content: "a", entities: [{ type: "bold", offset: 0, length: 1 }] },
        ...{ sound_id: "s", reply_to_id: "r", reply_quote: "q", effect: "rain", silent: true },
      },
    ],
    [
      "sends a file under the names of a message",
      () =>
        api.sendMessageWithFile({
          chat: "c",
          client_id: "1",
          content: "",
          file: { file_url: "/f", file_name: "f", file_size: 1, width: 0, height: 9, preview: "data:" },
          download_only: true,
        }),
      "POST /messages/",
      {
        ...{ chat: "c", client_id: "1", content: null, file_url: "/f", file_name: "f", file_size: 1 },
        ...{ file_height: 9, file_preview: "data:", download_only: "1" },
      },
    ],
    [
      "sends the middle of the map",
      () => api.sendLocation({ chat: "c", client_id: "1", place: { lat: 0, lng: 0 } }),
      "POST /messages/",
      { chat: "c", client_id: "1", geo_lat: 0, geo_lng: 0 },
    ],
    [
      "names a track after its file",
      () => api.sendTrackToChat("c", { file_url: "/a.x/b.FLAC?sig=1.zip", title: "T" }),
      "POST /messages/",
      { ...TRACK, file_url: "/a.x/b.FLAC?sig=1.zip", file_name: "T.FLAC" },
    ],
    [
      "names a track without an extension",
      () => api.sendTrackToChat("c", { file_url: "/media/b", title: "T" }),
      "POST /messages/",
      { ...TRACK, file_url: "/media/b", file_name: "T.mp3" },
    ],
    [
      "sends null and empty settings, but no missing ones",
      () => api.configureGroup("c", { petLimit: 0, avatarUrl: null }),
      "POST /chats/c/configure/",
      { pet_limit: 0, avatar_url: null },
    ],
    ["sends any given value", () => api.ideaAction("i", "vote", 0), "POST /ideas/i/vote/", { value: 0 }],
    ["sends an empty record", () => api.ideaAction("i", "done"), "POST /ideas/i/done/", {}],
    ["undoes with DELETE", () => api.muteWallAuthor("p", false), "DELETE /wall/mute/", { profile_id: "p" }],
    [
      "keeps a theme's id out of it",
      () => api.saveTheme({ id: "t", name: "N" } as never),
      "PATCH /themes/t/",
      { name: "N" },
    ],
    ["checks posts of the Wall", () => api.checkPosts(["1"]), "POST /wall/posts/check/", { ids: ["1"] }],
    [
      "names a cover after its type",
      () => api.setPlaylistCover("p", picture),
      "POST /playlists/p/cover/",
      [["file", "cover.png"]],
    ],
    ["removes a cover", () => api.setPlaylistCover("p"), "DELETE /playlists/p/cover/", undefined],
    [
      "uploads a track to a playlist",
      () => api.uploadTrack(picture, "p", { clientId: "id" }),
      "POST /playlists/p/tracks/upload/",
      [
        ["file", "holiday.PNG"],
        ["client_id", "id"],
      ],
    ],
  ])("%s", async (_, call, line, body) => {
    await call();
    // Arrays have to agree in length, so a second request fails the row; the headers needn't be
    // named in the expected object.
    expect(sent).toMatchObject([{ line, body }]);
  });

  it("lets no value choose another endpoint", async () => {
    for (const id of ["../profiles/current", "a\\..\\b", ".", "", "\ud800"]) {
      await expect(api.getProfileByUsername(id)).rejects.toThrow("not_found");
      await expect(api.listenStation(id)).rejects.toMatchObject({ gone: true });
    }
    await api.deleteSavedImage("..");
    expect(sent).toEqual([]);
  });
});

/** What a proxy says in the server's place. */
const page = "<html>502</html>";

describe("what comes of a reply", () => {
  // The removals listed here take a 404 for success, since the thing is gone as wished.
  // `addSavedImage` reads the status: 200 means saved before, 201 newly saved, even if the body
  // can't be parsed. `subscribeChannel` hands a 403 on as a value, not as an error. For
  // `checkPosts([])` the 500 shows that the empty result doesn't come from the server.
  it.each<[string, () => Promise<unknown>, Reply, unknown]>([
    ["a field", () => api.sharePlaylist("p"), { body: { share_token: "t" } }, "t"],
    ["a missing list", () => api.listBlocks(), {}, []],
    ["a missing pet", () => api.getPetOf("p"), {}, null],
    ["a lenient read", () => api.setEmail("a@b"), { body: page }, {}],
    ["nothing, whatever came", () => api.deleteChat("c"), { body: page }, undefined],
    ["saved before", () => api.addSavedImage("m"), { body: { id: "i" } }, { id: "i", already: true }],
    ["newly saved", () => api.addSavedImage("m"), { status: 201, body: page }, { already: false }],
    ["a pet that is gone already", () => api.deleteMyPet(), { status: 404 }, undefined],
    ["a track that is gone already", () => api.removeTrack("p", "t"), { status: 404 }, undefined],
    ["a chat that is gone already", () => api.deleteChat("c"), { status: 404 }, undefined],
    ["a playlist that is gone already", () => api.deletePlaylist("p"), { status: 404 }, undefined],
    ["a station that is gone already", () => api.stopStation("s"), { status: 404 }, undefined],
    ["a channel that is gone already", () => api.deleteChannel("c"), { status: 404 }, undefined],
    ["a sticker pack that is gone already", () => api.deleteStickerPack("s"), { status: 404 }, undefined],
    ["a refusal nobody waits for", () => api.markPostView("p"), { status: 500 }, undefined],
    ["a refused catalogue of sounds", () => api.getNotificationSounds(), { status: 403 }, []],
    [
      "a refused visitor",
      () => api.subscribeChannel("c"),
      { status: 403, body: { error: "E" } },
      { error: "E" },
    ],
    ["no posts to check", () => api.checkPosts([]), { status: 500 }, []],
  ])("gives %s", async (_, call, reply, result) => {
    answer(reply);
    expect(await call()).toEqual(result);
  });

  // The message depends on the operation. `updateProfile` prefers a field's first saying to
  // `error`, so `username: ["A", "B"]` gives A; `updateSticker` prefers `detail`, so D wins over
  // E; `getTheme` keeps to its fixed text. For an HTML page `startBot` falls back to its own
  // words, while `createChannel` lets the parser's SyntaxError through. Extra properties such as
  // `state`, `pet` or `body` carry what came with the refusal.
  it.each<[string, () => Promise<unknown>, Reply, object]>([
    [
      "a fixed text",
      () => api.getTheme("t"),
      { status: 400, body: { error: "E" } },
      { message: "Тема не найдена" },
    ],
    [
      "the error",
      () => api.startBot("b"),
      { status: 400, body: { error: "E" } },
      { message: "E", status: 400 },
    ],
    [
      "a text instead of a page",
      () => api.startBot("b"),
      { status: 500, body: page },
      { message: "Не удалось начать" },
    ],
    [
      "no text of its own: the screen has one",
      () => api.getVibeLevels(),
      { status: 500 },
      { message: "", status: 500 },
    ],
    ["the bare status", () => api.getIceServers(), { status: 500 }, { message: "500" }],
    [
      "a status of its own",
      () => api.getAdminMetrics("day", 0),
      { status: 403, body: { error: "E" } },
      { message: "403" },
    ],
    [
      "what administrators read",
      () => api.getAdminMetrics("day", 0),
      { status: 500 },
      { message: "HTTP 500" },
    ],
    [
      "a search that is off",
      () => api.searchMessages("a"),
      { status: 404, body: { error: "E" } },
      { message: "Поиск сейчас недоступен" },
    ],
    [
      "a field's first saying",
      () => api.updateProfile("p", {}),
      { status: 400, body: { error: "E", username: ["A", "B"] } },
      { message: "A" },
    ],
    [
      "the detail",
      () => api.updateSticker("s", {}),
      { status: 400, body: { error: "E", detail: "D" } },
      { message: "D" },
    ],
    [
      "the reply as well",
      () => api.sendMessage({ chat: "c", content: "a" }),
      { status: 403, body: { wall_ban: {} } },
      { message: "", body: { wall_ban: {} } },
    ],
    [
      "the raw text as well",
      () => api.register("a", "b"),
      { status: 400, body: "{x" },
      { message: "", fullResponse: "{x" },
    ],
    [
      "the pet as well",
      () => api.carePet("p", "feed"),
      { status: 400, body: { pet: 1, next_care_at: 2 } },
      { message: "Не получилось", pet: 1, nextCareAt: 2 },
    ],
    [
      "the state as well",
      () => api.raiseVibe("p"),
      { status: 400, body: { vibe: 1 } },
      { state: { vibe: 1 } },
    ],
    ["a station that only stumbles", () => api.listenStation("s"), { status: 500 }, { gone: false }],
    [
      "a broken reply",
      () => api.createChannel({ name: "N" }),
      { status: 500, body: page },
      { name: "SyntaxError" },
    ],
    // These once passed the refusal on as if it were the thing asked for.
    [
      "a refused file",
      () => api.sendMessageWithFile({ chat: "c", file: {} }),
      { status: 403, body: { error: "E" } },
      { message: "E", body: { error: "E" } },
    ],
    ["a refused chat", () => api.getChat("c"), { status: 404, body: { detail: "D" } }, { message: "D" }],
    ["refused comments", () => api.getPostComments("p"), { status: 500 }, { status: 500 }],
    ["a refused deletion", () => api.deleteChannel("c"), { status: 403 }, { status: 403 }],
  ])("fails with %s", async (_, call, reply, error) => {
    answer(reply);
    await expect(call()).rejects.toMatchObject(error);
  });

  it("swallows a dead network only where nobody waits", async () => {
    vi.stubGlobal("fetch", () => Promise.reject(new TypeError("Failed to fetch")));
    await api.markWallSeen();
    await expect(api.blockUser("p")).rejects.toThrow("Нет соединения с сервером");
  });
});

describe("waiting for an answer", () => {
  let requests: RequestInit[];
  beforeEach(() => {
    requests = [];
    vi.useFakeTimers();
    // This runs after the outer `beforeEach` and so replaces its `fetch`. A request settles only
    // through its signal, with the signal's reason; without one it stays pending. A request for
    // `/health` is answered at once and kept out of `requests`, so that the checks below see the
    // calls under test alone.
    vi.stubGlobal("fetch", (url: string, options: RequestInit) => {
      if (url.endsWith("/health")) return Promise.resolve(new Response());
      requests.push(options);
      return new Promise((_, reject) =>
        options.signal?.addEventListener("abort", () => reject(options.signal!.reason)),
      );
    });
  });
  afterEach(() => void vi.useRealTimers());

  // The limit is checked from both sides: a change is still waiting after 19,999 ms and has failed
  // at 20,000. `with({ limitMs: 5000 })` gives a limit even to a read, which has none by itself.
  it.each<[string, number, () => Promise<unknown>]>([
    ["a change", 20, () => api.pinChat("c", true)],
    ["a sign-in", 30, () => api.login("anna", "secret")],
    ["a call with a limit of its own", 5, () => api.getChat.with({ limitMs: 5000 })("c")],
  ])("ends %s after %i s", async (_what, seconds, call) => {
    const failed = vi.fn();
    call().catch(failed);
    await vi.advanceTimersByTimeAsync(seconds * 1000 - 1);
    expect(failed).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(failed).toHaveBeenCalledExactlyOnceWith(new TypeError("Нет соединения с сервером"));
    expect(vi.getTimerCount()).toBe(0);
  });

  it("goes on for as long as it takes with reads and files", async () => {
    const failed = vi.fn();
    api.getChat("c").catch(failed);
    api.uploadAvatar(picture).catch(failed);
    // Five minutes, fifteen times the limit of a change.
    await vi.advanceTimersByTimeAsync(300_000);
    expect(failed).not.toHaveBeenCalled();
  });

  it("ends with the caller's signal", async () => {
    const gone = new AbortController();
    const call = api.removeMessage.with({ signal: gone.signal })("m", "all");
    gone.abort();
    await expect(call).rejects.toMatchObject({ name: "AbortError" });
    // The signal is aborted before this call begins, so it has to fail without reaching `fetch`:
    // the one request counted is that of `removeMessage`.
    await expect(api.getChat.with({ signal: gone.signal })("c")).rejects.toThrow();
    expect(requests).toHaveLength(1);
  });

  // Nothing is awaited between the call and the check: `fetch` has to be reached in the same turn.
  // An `await` put before it on the way, even on a settled promise, would fail here.
  it("is left to the browser when the page closes", () => {
    void api.removeMessage
      .with({ keepalive: true })("m", "all")
      .catch(() => {});
    // a closing page does nothing after this moment
    expect(requests).toMatchObject([{ method: "POST", keepalive: true }]);
  });
});

describe("accounts", () => {
  it("keeps the tokens of a sign-in and describes the device", async () => {
    answer({ body: { access: "a", refresh: "r" } });
    await api.login("anna", "secret");
    expect(sent[0]).toMatchObject({
      line: "POST /token/",
      body: {
        username: "anna",
        password: "secret",
        device_id: storage.get("velk:device-id"),
        platform: "web",
      },
    });
    expect(storage.get("access_token")).toBe("a");
    expect(storage.get("refresh_token")).toBe("r");
  });

  it("signs out without a network too", async () => {
    vi.stubGlobal("fetch", () => Promise.reject(new TypeError("Failed to fetch")));
    // The result doesn't depend on the server: the access token goes and this message comes
    // although `fetch` rejects.
    expect(await api.logout()).toEqual({ message: "Logged out" });
    expect(storage.has("access_token")).toBe(false);
  });

  it("takes new tokens only as a pair", async () => {
    // The first reply lacks `refresh`, so its `access` is ignored and the old `token` stays; the
    // second brings both, and `b` takes its place.
    answer({ body: { revoked: 1, access: "a" } }, { body: { revoked: 1, access: "b", refresh: "r" } });
    await api.revokeOtherDevices();
    expect(storage.get("access_token")).toBe("token");
    await api.revokeOtherDevices();
    expect(storage.get("access_token")).toBe("b");
  });

  it("sets the theme on the own profile, signed in only", async () => {
    // The first reply gives the id for the path of the PATCH; the second refuses the PATCH, which
    // `setActiveTheme` doesn't pass on. After `storage.clear()` the count stays at 2, since
    // nothing is asked without a token.
    answer({ body: { id: "me" } }, { status: 400 });
    await api.setActiveTheme("mint");
    expect(sent).toMatchObject([
      { line: "GET /profiles/current/" },
      { line: "PATCH /profiles/me/", body: { active_theme: "mint" } },
    ]);
    storage.clear();
    await api.setActiveTheme("mint");
    expect(sent).toHaveLength(2);
  });
});

describe("chats", () => {
  it("asks for a changed list only, and never takes a refusal for one", async () => {
    const list = [{ id: "1" }];
    // The list and its tag from the first reply have to survive the rest: a 304 gives the kept
    // list, a 500 and a 200 whose body isn't a list are thrown as errors, and the last 304 still
    // finds the list. The header is thus missing once and carries the tag four times.
    answer(
      { body: list, headers: { ETag: '"v1"' } },
      { status: 304 },
      { status: 500, body: { error: "E" } },
      { body: { detail: "D" } },
      { status: 304 },
    );
    const getChats = () => {
      forgetSharedReads();
      return api.getChats();
    };
    expect(await getChats()).toEqual(list);
    expect(await getChats()).toEqual(list);
    await expect(getChats()).rejects.toThrow("E");
    await expect(getChats()).rejects.toThrow("D");
    expect(await getChats()).toEqual(list);
    expect(sent.map(({ headers }) => headers.get("If-None-Match"))).toEqual([null, ...Array(4).fill('"v1"')]);
  });

  it("tells of the chat that exists already", async () => {
    // With a `chat_id` the refusal becomes the fixed message `exists` and carries the id, so that
    // the caller can go to chat 7; without one, here from `createChat`, the server's `detail` is
    // kept.
    answer({ status: 400, body: { detail: "Chat already exists", chat_id: "7" } });
    await expect(api.createDirectChat("p")).rejects.toMatchObject({ message: "exists", chatId: "7" });
    answer({ status: 400, body: { detail: "Nobody there" } });
    await expect(api.createChat(["p"])).rejects.toThrow("Nobody there");
  });
});

describe("uploads", () => {
  it("sends a small file whole, and fails when the reply names none", async () => {
    // The replies go in order to two files and a voice recording. A 200 that says `ok` names no
    // `file_url`, so it counts as a failure.
    answer({ body: { file_url: "/media/a" } }, { body: "ok" }, { status: 413, body: page });
    expect(await api.uploadFile(picture, "video", undefined, true)).toEqual({ file_url: "/media/a" });
    expect(sent).toMatchObject([
      {
        line: "POST /upload/",
        body: [
          ["file", "holiday.PNG"],
          ["compress", "video"],
          ["local", "1"],
        ],
      },
    ]);
    await expect(api.uploadFile(picture)).rejects.toThrow();
    await expect(api.uploadVoice(picture)).rejects.toMatchObject({ status: 413 });
  });

  it("sends a large file in pieces, also when nobody watches", async () => {
    answer({ body: { file_url: "/media/a" } });
    await api.uploadFile(new File([new Uint8Array(7 * 2 ** 20)], "film.mp4"));
    expect(lines()).toEqual(["POST /upload/chunk/", "POST /upload/chunk/"]);
  });
});

describe("packs and posts", () => {
  it("makes a sound pack in batches and counts what wasn't taken", async () => {
    // 45 sounds make batches of 20, 20 and 5. A sound takes two fields: the first request has 41,
    // with one more for the pack, then come 40 and 10. The 500 loses the whole second batch and
    // the third reply names one sound, so 21 weren't taken. The third batch is sent in spite of
    // the second's failure.
    const items = Array.from({ length: 45 }, (_, i) => ({ file: picture, title: `${i}` }));
    answer({ body: { pack: { id: "p" } } }, { status: 500 }, { body: { failed: ["44"] } });
    await expect(api.createSoundPack("Pack", items)).rejects.toThrow("Не обработано звуков: 21");
    expect(sent.map(({ line, body }) => [line, (body as unknown[]).length])).toEqual([
      ["POST /sounds/pack/", 41],
      ["POST /sounds/pack/p/sounds/", 40],
      ["POST /sounds/pack/p/sounds/", 10],
    ]);
  });

  it("finds the drawn stickers in either form of the pack list", async () => {
    // One entry is a pack itself, the other wraps it in `pack`. The flag sits inside the wrapper,
    // so the entry has to be unwrapped before pack 2 can be found.
    answer({ body: [{ id: "1" }, { pack: { id: "2", is_graffiti: true } }] }, { body: [{ id: "s" }] });
    expect(await api.myGraffiti()).toEqual([{ id: "s" }]);
    expect(lines()[1]).toBe("GET /stickers/?pack=2");
  });

  it("makes a streaming key when there is none, or anew", async () => {
    // The empty first reply holds no key, which leads from GET to POST. With `true` the GET is
    // left out; the last reply stays and answers that POST too.
    answer({}, { body: { key: "new" } });
    expect(await api.obsKey()).toBe("new");
    expect(await api.obsKey(true)).toBe("new");
    expect(lines()).toEqual(["GET /obs/key/", "POST /obs/key/", "POST /obs/key/"]);
  });

  it("completes a page of posts with the client's clock", async () => {
    // The reply is the empty object set before each test, so all four fields are filled in by the
    // client; `now` has the form that `toISOString` gives.
    const result = await api.getChannelPosts("c", { limit: 20 });
    expect(result).toEqual({
      posts: [],
      deleted: [],
      has_more: false,
      now: expect.stringMatching(/^\d{4}-.*Z$/),
    });
  });
});

it("names an action in the interface's language where it can", () => {
  // An empty translation counts as none: `ko` falls back to `name`, like `ru`, which has no field
  // of its own.
  const action = { name: "обнять", name_en: "hug", name_ko: "" };
  expect([actionName(action, "ru"), actionName(action, "en"), actionName(action, "ko")]).toEqual([
    "обнять",
    "hug",
    "обнять",
  ]);
});
