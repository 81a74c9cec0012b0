/*
 * Runs the image cache in a browser, with real blob addresses and a real IndexedDB, while `fetch`
 * is replaced. A test puts replies into `answers` or records into the database, shows an address
 * through the hook, and then looks at the address it gives, the requests in `fetched` and the
 * stored keys. The database is deleted after each test, but the modules are imported once and
 * their memory lives on. Tests therefore use paths of their own; a path used twice could be
 * answered from an earlier test.
 */
import { cleanup, renderHook, waitFor } from "@testing-library/react";
import { deleteDB, openDB } from "idb";
import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { raise } from "@/platform/events";
import { API_ORIGINS } from "@/server/http";
import { dropImages } from "./images";
import { cachedImageUrl, prefetchImage, useCachedImage, warmImageCache } from "./index";
import { tidyImages } from "./stored-images";

/**
 * The largest size that is still cached: a picture of exactly this many bytes is stored below, one
 * byte more is not.
 */
const LIMIT = 2 * 1024 * 1024;
const [ONE, TWO] = API_ORIGINS;

let fetched: string[];
/** What each path answers. */
let answers: Record<string, () => Response>;

/**
 * Gives a function, not a reply, because the body of a Response can be read only once.
 */
const picture =
  (bytes: number, type = "image/png") =>
  () =>
    new Response(new Uint8Array(bytes), { headers: { "Content-Type": type } });

/**
 * Name, version and store have to agree with the cache's own, since either side may be the one
 * that creates the database.
 */
const openImages = () => openDB("velk-img", 1, { upgrade: (database) => database.createObjectStore("img") });

async function store(images: Record<string, unknown>) {
  const database = await openImages();
  for (const [key, image] of Object.entries(images)) await database.put("img", image, key);
  // A connection left open here would hold up the deletion after the test.
  database.close();
}

/** The paths of the stored images. */
async function storedKeys() {
  const database = await openImages();
  const keys = await database.getAllKeys("img");
  database.close();
  // Keys that don't begin with a slash are no image paths and would upset the comparisons.
  return keys.filter((key) => String(key).startsWith("/"));
}

// what another file's tests have left
beforeAll(() => deleteDB("velk-img"));
beforeEach(() => {
  fetched = [];
  answers = {};
  vi.stubGlobal("fetch", async (url: string) => {
    fetched.push(url);
    // Resolved against the page, so "/a.png" and the same path on an API origin find the same
    // answer.
    const answer = answers[new URL(url, location.href).pathname];
    // A path without an answer fails as a lost network does, which differs from a reply with
    // status 404.
    if (!answer) throw new TypeError("Failed to fetch");
    return answer();
  });
});

afterEach(async () => {
  // Hooks are unmounted first, so that none is still showing an image when the stub and the
  // database go.
  cleanup();
  vi.unstubAllGlobals();
  await deleteDB("velk-img");
});

/**
 * The address is a prop, so a test can change it with `rerender` while the hook stays mounted.
 */
const show = (url: string | null) => renderHook(({ url }) => useCachedImage(url), { initialProps: { url } });

test("shows nothing, then one cached copy for every address with that path", async () => {
  answers["/media/a.png"] = picture(LIMIT);
  const first = show(`${ONE}/media/a.png`);
  const second = show(`${TWO}/media/a.png`);
  expect(first.result.current).toBe("");
  await waitFor(() => expect(first.result.current).toMatch(/^blob:/));
  expect(second.result.current).toBe(first.result.current);
  // A hook that mounts now has the copy at its first render, without the empty string in between.
  // Three hooks on two origins have made one request.
  expect(show(`${ONE}/media/a.png`).result.current).toBe(first.result.current);
  expect(fetched).toHaveLength(1);
  await expect.poll(storedKeys).toEqual(["/media/a.png"]);
});

test("needs no network for an image that an earlier run stored", async () => {
  // The form in which images lie in the store: a type and the bytes. No answer is set, so a
  // request would fail.
  await store({ "/media/old.png": { type: "image/png", buf: new ArrayBuffer(3) } });
  const shown = show(`${ONE}/media/old.png`);
  await waitFor(() => expect(shown.result.current).toMatch(/^blob:/));
  expect(fetched).toEqual([]);
});

test("gives people's drawings, which can hold scripts, no address of the client's own", async () => {
  const drawing = picture(3, "image/svg+xml");
  await store({ "/media/old.svg": { type: "image/svg+xml", buf: new ArrayBuffer(3) } });
  answers = { "/media/new.svg": drawing, "/media/noto/1f43a/emoji.svg": drawing };
  const shown = ["/media/old.svg", ...Object.keys(answers)].map((path) => show(ONE + path).result);
  // Cut at the first colon, an address leaves its scheme. In order: the stored drawing and the
  // fetched one become data addresses, while the one below /media/noto/ gets a blob address
  // despite the same type.
  await waitFor(() =>
    expect(shown.map(({ current }) => current.split(/[:;]/)[0])).toEqual(["data", "data", "blob"]),
  );
});

// The last column counts requests after showing the address twice. A picture that is too large or
// no image is remembered as such and asked for once; a missing or unreachable one is tried again,
// hence 2.
test.each([
  ["too large", "/large.png", picture(LIMIT + 1), 1],
  ["no image", "/text.png", picture(10, "text/html"), 1],
  ["missing", "/missing.png", () => new Response("", { status: 404 }), 2],
  ["out of reach", "/far.png", undefined, 2],
])("shows the plain address when the image is %s", async (_what, url, answer, requests) => {
  if (answer) answers[url] = answer;
  const shown = show(url);
  await waitFor(() => expect(shown.result.current).toBe(url));
  shown.unmount();
  const again = show(url);
  await waitFor(() => expect(again.result.current).toBe(url));
  expect(fetched).toHaveLength(requests);
  expect(await storedKeys()).toEqual([]);
});

test("leaves signed addresses, other hosts and the page's own data alone", () => {
  for (const url of [
    `${ONE}/a.png?sig=1`,
    "data:image/png;base64,AAAA",
    "blob:x",
    "https://other.invalid/a.png",
  ])
    expect(show(url).result.current).toBe(url);
  expect(show(null).result.current).toBe("");
  expect(fetched).toEqual([]);
});

test("a late image doesn't replace the one asked for since", async () => {
  let answerOld: ((reply: Response) => void) | undefined;
  answers["/new.png"] = picture(5);
  // The old address stays unanswered until the test calls `answerOld`, so the new one is sure to
  // arrive first.
  vi.stubGlobal("fetch", (url: string) =>
    url === "/old.png" ? new Promise<Response>((resolve) => (answerOld = resolve)) : answers[url]?.(),
  );
  const shown = show("/old.png");
  await waitFor(() => expect(answerOld).toBeDefined());
  shown.rerender({ url: "/new.png" });
  await waitFor(() => expect(shown.result.current).toMatch(/^blob:/));
  const current = shown.result.current;
  answerOld?.(picture(5)());
  // Waits until the late picture has reached the cache. Checked any earlier, the next line would
  // pass before the late answer could do harm.
  await waitFor(() => expect(cachedImageUrl("/old.png")).toMatch(/^blob:/));
  expect(shown.result.current).toBe(current);
  expect(current).toBe(cachedImageUrl("/new.png"));
});

test("warms what is stored below a path, once, older forms too", async () => {
  await store({
    "/media/noto/1f600/emoji.svg": { type: "image/svg+xml", buf: new ArrayBuffer(3) },
    "/media/noto/1f601/emoji.svg": new Blob(["x"], { type: "image/png" }),
    "/media/other.png": { type: "image/png", buf: new ArrayBuffer(3) },
  });
  // Two of the three records lie below the path, one of them a plain Blob, the older form. The
  // second call gives 0 because both are in memory by then.
  expect(await warmImageCache("/media/noto/")).toBe(2);
  expect(await warmImageCache("/media/noto/")).toBe(0);
  expect(cachedImageUrl("/media/noto/1f600/emoji.svg")).toMatch(/^blob:/);
  expect(cachedImageUrl("/media/other.png")).toBeNull();
});

test("gives back the memory of what was used longest ago and is nowhere shown", async () => {
  const names = ["/m/1.png", "/m/2.png", "/m/3.png", "/m/4.png"];
  for (const name of names) {
    answers[name] = picture(100);
    prefetchImage(name);
    // Waiting for each in turn fixes the order of use: 1 is the oldest, 4 the newest.
    await expect.poll(() => cachedImageUrl(name)).not.toBeNull();
  }
  const shown = show("/m/1.png");
  // With room for 0 bytes everything should go, yet the oldest stays because a mounted hook shows
  // it. Once unmounted, it goes too.
  dropImages(0);
  expect(names.map((name) => cachedImageUrl(name) !== null)).toEqual([true, false, false, false]);
  shown.unmount();
  dropImages(0);
  expect(cachedImageUrl("/m/1.png")).toBeNull();
});

test("removes from the disk what was used longest ago, in earlier runs too", async () => {
  const image = { type: "image/png", buf: new ArrayBuffer(100) };
  await store({ "/s/earlier.png": image, "/s/1.png": image, "/s/2.png": image, "/s/3.png": image });
  for (const name of ["/s/1.png", "/s/2.png", "/s/3.png"]) {
    prefetchImage(name);
    await expect.poll(() => cachedImageUrl(name)).not.toBeNull();
  }
  // Four images of 100 bytes make 400. With 300 allowed one must go, and it is the one that this
  // run hasn't used.
  await tidyImages(300);
  expect(await storedKeys()).toEqual(["/s/1.png", "/s/2.png", "/s/3.png"]);
  // Empties the memory, so the next prefetch has to read the disk; no answer is set for it. That
  // read makes 1 the latest used, after 2 and 3, and with 200 bytes allowed 2 is removed.
  dropImages(0);
  prefetchImage("/s/1.png");
  await expect.poll(() => cachedImageUrl("/s/1.png")).not.toBeNull();
  await tidyImages(200);
  expect(await storedKeys()).toEqual(["/s/1.png", "/s/3.png"]);
});

test("shows an image that was out of reach as soon as the line is back", async () => {
  const shown = show("/back.png");
  await waitFor(() => expect(shown.result.current).toBe("/back.png"));
  answers["/back.png"] = picture(10);
  // The hook is still mounted with the plain address; the event alone sets off the new try.
  raise("velk:socket-open");
  await waitFor(() => expect(shown.result.current).toMatch(/^blob:/));
});
