/*
 * Follows broadcast pages through the life of a key: signing in, passing signals both ways between
 * pages and the owner's clients, coming back after a cut, and being turned out when a new key is
 * made. Boris is there to show that nothing crosses over to another user. The steps share sockets
 * and the frames gathered so far, so their order matters.
 */
import { expect, test, vi } from "vitest";
import { WebSocket } from "ws";
import { startTestService } from "../test-service";

type Frame = Record<string, unknown>;

test("pages with the key talk with the user's clients until there is a new one", async () => {
  // A short grace period, so the test need not wait long for a lost page to be declared gone.
  const service = await startTestService({ settings: { obsPageGoneMs: 400 } });
  const [anna, boris] = [await service.join("anna"), await service.join("boris")];
  const ask = async (method: string) =>
    (await service.send(method, "/obs/key/", undefined, anna.access)).body;
  const clients = [await service.listen(anna), await service.listen(boris)] as const;
  // What each client was told by pages, anna's list first and boris's second.
  const heard = () =>
    clients.map(({ frames }) => frames.filter(({ type }) => type === "obs_signal").map(({ data }) => data));

  /** A page in broadcast software, which signs in unless it has something else to say first. */
  const open = async (key: string, page: string, first: Frame = { type: "auth", key, page }) => {
    const socket = new WebSocket(`${service.service.origins[4]?.replace("http", "ws")}/ws/obs/`);
    const frames: Frame[] = [];
    const closed = new Promise((resolve) => socket.on("close", resolve));
    // Listening starts before the socket opens, so the first answer cannot be missed.
    socket.on("message", (text) => frames.push(JSON.parse(String(text))));
    await new Promise((resolve) => socket.on("open", resolve));
    const send = (frame: Frame) => socket.send(JSON.stringify(frame));
    send(first);
    await vi.waitFor(() => expect(frames).toHaveLength(1));
    return { frames, closed, send, type: () => frames.at(-1)?.type };
  };

  expect(await ask("GET")).toEqual({});
  const { key } = await ask("POST");
  expect(await ask("GET")).toEqual({ key });

  // One has a wrong key; the other has the right one but sends a signal before signing in. Both
  // get the same answer and are closed.
  for (const stranger of [await open("guessed", "p0"), await open(key, "p0", { type: "signal", data: {} })]) {
    await stranger.closed;
    expect(stranger.frames).toEqual([{ type: "auth_error" }]);
  }
  const [first, second] = [await open(key, "p1"), await open(key, "p2")];
  expect(first.frames[0]).toMatchObject({ type: "auth_ok", ice_servers: [{}, { credential: "local" }] });

  first.send({ type: "signal", data: { kind: "hello", page: "p2" } }); // speaks for another page
  first.send({ type: "signal", data: { kind: "hello", page: "p1" } });
  await vi.waitFor(() => expect(heard()).toEqual([[{ kind: "hello", page: "p1" }], []]));
  // Boris pings first, so if his signal reached anna's pages, it would take the place checked
  // below.
  clients[1].socket.send(JSON.stringify({ type: "obs_signal", data: { kind: "ping", from: "boris" } }));
  clients[0].socket.send(JSON.stringify({ type: "obs_signal", data: { kind: "ping", from: "anna" } }));
  for (const page of [first, second]) {
    await vi.waitFor(() =>
      expect(page.frames[1]).toEqual({ type: "signal", data: { kind: "ping", from: "anna" } }),
    );
  }

  // Both pages are cut, but p1 signs in again within the 400 ms. Clients therefore hear a farewell
  // for p2 alone; slice(1) skips the earlier hello.
  service.service.cutObsPages("anna");
  const back = await open(key, "p1");
  await vi.waitFor(() => expect(heard()[0]?.slice(1)).toEqual([{ kind: "bye", page: "p2" }]));

  // A new key closes the page that is open, and from then on only the new one signs in.
  const next = (await ask("POST")).key;
  await back.closed;
  expect([back.type(), (await open(key, "p1")).type(), (await open(next, "p1")).type()]).toEqual([
    "revoked",
    "auth_error",
    "auth_ok",
  ]);
});
