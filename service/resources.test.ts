/*
 * Exercises the service's smaller resources over its HTTP routes, from themes and translation to
 * uploads and the answers for paths that have nothing behind them. Each test calls
 * `startTestService` for itself, has people join and passes their `access` token to act as them.
 * `toMatchObject` lets an answer carry extra fields; `toEqual` stands where it must hold nothing
 * else.
 */
import { expect, test } from "vitest";
import { startTestService } from "./test-service";

/**
 * The rows are joined with a space before the split, so a row needs no trailing blank; together
 * they give 31 names.
 */
const COLORS = [
  "background foreground surface1 surface2 surface3 surface4 mutedForeground subtleForeground primary",
  "primaryForeground primaryDeep accent accentForeground destructive destructiveForeground success",
  "successForeground online amber border divider ring ink accentSoft bubbleOwn bubbleOwnFg bubbleIn",
  "bubbleInFg chatCanvas triRim pet",
]
  .join(" ")
  .split(" ");
/**
 * A theme that the service accepts. The refusals at the end of the test each change one part of
 * it, so an error can be traced to that part.
 */
const THEME = {
  name: "Sea",
  base: "light",
  colors: Object.fromEntries(COLORS.map((key) => [key, "#12ABEF"])),
  shape: {
    style: "soft",
    radius: 20,
    radiusField: 20,
    borderWidth: 1,
    shadowOffset: 0,
    iconStroke: 1.75,
    rowCards: false,
    floatingNav: true,
  },
  is_public: false,
};

test("a theme is its author's, until it is shared", async () => {
  const client = await startTestService();
  const anna = await client.join("anna");
  const boris = await client.join("boris");
  const { id, ...saved } = (await client.send("POST", "/themes/", THEME, anna.access)).body;
  expect(saved).toMatchObject({ ...THEME, mine: true, installed: false, author: "anna", installs: 0 });
  // Without a token the request comes from nobody in particular. A private theme answers 404 to
  // such a request and to Boris alike, as if it didn't exist.
  const open = (token?: string) => client.send("GET", `/themes/${id}/`, undefined, token);
  expect([(await open(boris.access)).status, (await open()).status]).toEqual([404, 404]);

  await client.send("PATCH", `/themes/${id}/`, { ...THEME, is_public: true }, anna.access);
  expect((await open()).status).toBe(200);
  const install = () => client.send("POST", `/themes/${id}/install/`, undefined, boris.access);
  // Boris installs twice: `installs` must stay at 1 and not grow with a repeated request.
  await install();
  expect((await install()).body).toMatchObject({ installed: true, mine: false, installs: 1 });
  const { themes } = (await client.send("GET", "/themes/", undefined, boris.access)).body;
  expect(themes).toHaveLength(1);
  // Once shared, the theme is visible to Boris, so the refusal is 403 here and not the 404 of a
  // private one.
  expect((await client.send("DELETE", `/themes/${id}/`, undefined, boris.access)).status).toBe(403);
  // The author's deletion takes the theme out of the list of somebody who installed it, too.
  await client.send("DELETE", `/themes/${id}/`, undefined, anna.access);
  expect((await client.send("GET", "/themes/", undefined, boris.access)).body).toEqual({ themes: [] });

  // In turn: a colour that is no hex value, no colours at all, a radius out of range, and a name
  // of 41 characters.
  const wrong = [
    { ...THEME, colors: { ...THEME.colors, ink: "red" } },
    { ...THEME, colors: {} },
    { ...THEME, shape: { ...THEME.shape, radius: 400 } },
    { ...THEME, name: "x".repeat(41) },
  ];
  // `Promise.all` keeps the order of `wrong`, whichever answer comes first, so the refusals line
  // up with the cases. Only the first word of each error is compared.
  const refusals = await Promise.all(wrong.map((body) => client.send("POST", "/themes/", body, anna.access)));
  expect(refusals.map(({ status, body }) => [status, body.error.split(" ")[0]])).toEqual([
    [400, "colors:"],
    [400, "colors:"],
    [400, "shape:"],
    [400, "Название"],
  ]);
});

test("translates foreign texts for the user and own texts for the other side", async () => {
  const client = await startTestService();
  const { access } = await client.join("anna");
  // `to` is the user's language, `other` that of the other side. A foreign text goes into `to`;
  // one already in `to` goes into `other`, so "Привет, друг!" with "ru" and "ko" comes out Korean.
  // "Guten Tag" is taken for German when `other` is "de", and a given `from` decides by itself,
  // even for "hello". Cases without `translation` check only the languages.
  const cases: Array<[Record<string, string>, { from: string; to: string; translation?: string }]> = [
    [
      { text: "Hello, friend!", to: "ru", other: "en" },
      { from: "en", to: "ru", translation: "[RU] Привет, друг!" },
    ],
    [
      { text: "Привет, друг!", to: "ru", other: "ko" },
      { from: "ru", to: "ko", translation: "[KO] 안녕, 친구!" },
    ],
    [
      { text: "안녕", to: "ru", other: "ko" },
      { from: "ko", to: "ru" },
    ],
    [
      { text: "Guten Tag", to: "ru", other: "de" },
      { from: "de", to: "ru" },
    ],
    [
      { text: "hello", to: "en", other: "ru", from: "de" },
      { from: "de", to: "en" },
    ],
  ];
  for (const [fields, expected] of cases) {
    expect((await client.send("POST", "/live/text/", fields, access)).body).toMatchObject(expected);
  }
});

test("keeps a bug report for whoever reads it", async () => {
  const client = await startTestService();
  const { id, access } = await client.join("anna");
  const form = new FormData();
  form.set("description", "It froze");
  form.set("log", "");
  form.set("meta", '{"platform":"web"}');
  const answer = await client.send("POST", "/bugreports/", form, access, 2);
  expect(answer).toMatchObject({ status: 201, body: { id: expect.any(String) } });
  // The POST answers with the id alone, so the stored report is read from the service itself. The
  // JSON text of `meta` has become an object, and a report without a picture has null there.
  expect(client.service.lastBugReport()).toMatchObject({
    user: id,
    description: "It froze",
    log: "",
    meta: { platform: "web" },
    screenshot: null,
  });
});

test("keeps an uploaded track once, and adds others to the same music", async () => {
  const client = await startTestService();
  const { access } = await client.join("anna");
  // Built anew for each upload with the same bytes, file name and `client_id`, as when a client
  // repeats a request.
  const form = () => {
    const fields = new FormData();
    fields.set("file", new File(["ID3\x04 and so on"], "Band - Song.mp3"));
    fields.set("client_id", "c1");
    return fields;
  };
  const first = (await client.send("POST", "/playlists/tracks/upload/", form(), access)).body;
  // Artist and title stand nowhere but in the file name, "Band - Song.mp3".
  expect(first).toMatchObject({ artist: "Band", title: "Song" });
  expect((await client.send("POST", "/playlists/tracks/upload/", form(), access)).body).toEqual(first);
  const { tracks } = (await client.send("GET", "/playlists/all-tracks/", undefined, access)).body;
  expect(tracks).toEqual([{ ...first, playlist_name: "Моя музыка" }]);
  // No playlist is named, so the track goes to the default one, where the upload has already put
  // it: the answer says so, and the count stays at 1.
  const again = await client.send("POST", "/playlists/tracks/", { track_id: first.id }, access);
  expect(again.body).toMatchObject({ already: true, playlist: { is_default: true, tracks_count: 1 } });
});

test("answers what has no resource yet so that the client stays calm", async () => {
  const client = await startTestService();
  const { access } = await client.join("anna");
  const get = (path: string, token = access) => client.send("GET", path, undefined, token);
  expect((await get("/pets/of/x/?_=1")).body).toEqual({ pet: null });
  expect((await get("/vibe/history/")).body).toEqual({ vibe: 0, silent: false, items: [] });
  // An empty wall still tells the time, in UTC as the closing Z shows.
  expect((await get("/wall/posts/")).body).toMatchObject({ posts: [], now: expect.stringMatching(/Z$/) });
  // At least one entry must be a TURN server; others may stand beside it.
  expect((await get("/ice-servers/")).body.iceServers).toContainEqual(
    expect.objectContaining({ urls: expect.stringMatching(/^turn:/) }),
  );
  expect(await get("/radio/x/")).toMatchObject({ status: 404, body: { error: expect.any(String) } });
  expect(await client.send("POST", "/broadcasts/", {}, access)).toMatchObject({
    status: 400,
    body: { error: "Местный сервис этого ещё не умеет" },
  });
  // Anna is signed in but no administrator, hence 403 and not 401.
  expect((await get("/admin/metrics/")).status).toBe(403);
  expect((await get("/pets/here/", "")).status).toBe(401);
});
