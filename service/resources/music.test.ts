/*
 * Runs the playlist and music routes against a started test service, with two guests who call them
 * as clients would. The first test follows one owner through naming, uploading, sorting and
 * covers; the second, what another person may see and copy; the third, what becomes of music when
 * its message is removed or it is taken down. Each test starts a service of its own, but the steps
 * inside one build on each other and cannot be reordered.
 */
import { expect, it } from "vitest";
import type { Message, Playlist, Track } from "@/server/api/records";
import { createRoom } from "../chatting/opening";
import { hum } from "../sample/drawings";
import { startTestService } from "../test-service";
import { Guest } from "./chat-people";

/**
 * Starts a service with anna and boris, who share no room until a test calls talk.
 */
async function meet() {
  const at = await startTestService();
  const anna = new Guest(at, await at.join("anna"));
  const boris = new Guest(at, await at.join("boris"));
  const { service } = at.service;
  // Opens the direct chat straight in the service, without a request.
  const talk = () =>
    createRoom(service, { kind: "direct", creator: anna.id, members: { [anna.id]: {}, [boris.id]: {} } });
  // Uploads as anna. The client_id defaults to the file name, so uploading the same name twice
  // looks like one upload repeated.
  const upload = (name: string, path = "/playlists/tracks/upload/", client_id = name): Promise<Track> => {
    const form = new FormData();
    // A real sound of 1.5 seconds, since the service reports the duration it finds.
    form.set("file", new File([new Uint8Array(hum([440], 1.5))], name));
    form.set("client_id", client_id);
    return anna.call("POST", path, form);
  };
  // The titles in the order in which the playlist returns them.
  const titlesIn = async (playlist: string) =>
    (await anna.call("GET", `/playlists/${playlist}/`)).tracks.map(({ title }: Track) => title);
  return { at, anna, boris, talk, upload, titlesIn };
}

it("keeps a playlist as its owner arranges it", async () => {
  const { anna, upload, titlesIn } = await meet();
  // Spaces alone are trimmed to nothing.
  expect(await anna.refusal("POST", "/playlists/", { name: "  " })).toBe(400);
  // One letter over the limit of 60.
  expect(await anna.refusal("POST", "/playlists/", { name: "ы".repeat(61) })).toBe(400);
  const { id } = await anna.call("POST", "/playlists/", { name: " Лес " });
  const path = `/playlists/${id}/`;
  const [one, two, three] = [
    await upload("Хор - Раз.wav", `${path}tracks/upload/`),
    await upload("Два.wav", `${path}tracks/upload/`),
    await upload("Три.wav", `${path}tracks/upload/`),
  ];
  // Artist and title come from the file name, split at the dash and without its ending.
  expect(one).toMatchObject({ artist: "Хор", title: "Раз", duration: 1.5, source: "upload" });
  // The same client_id gives back the first track instead of adding a second, so a client may
  // safely repeat an upload.
  expect(await upload("Хор - Раз.wav", `${path}tracks/upload/`)).toMatchObject({ id: one.id });

  // the third came while somebody sorted the others
  await anna.call("POST", `${path}tracks/reorder/`, { ids: [two.id, "foreign", one.id] });
  expect(await titlesIn(id)).toEqual(["Два", "Раз", "Три"]);
  await anna.call("PATCH", `${path}tracks/${one.id}/`, { title: "Первый", artist: "" });
  await anna.call("DELETE", `${path}tracks/${three.id}/`);
  expect(await anna.refusal("DELETE", `${path}tracks/${three.id}/`)).toBe(404);
  expect(await titlesIn(id)).toEqual(["Два", "Первый"]);

  // Both files have the same name and no type, so the picture can be told from the text only by
  // its contents.
  const cover = (type: string) => {
    const form = new FormData();
    form.set("file", new File([type === "svg" ? "<svg xmlns='http://www.w3.org/2000/svg'/>" : "text"], "a"));
    return form;
  };
  expect(await anna.refusal("POST", `${path}cover/`, cover("text"))).toBe(400);
  const { cover_url } = await anna.call("POST", `${path}cover/`, cover("svg"));
  // The same picture again still gets a new address.
  expect((await anna.call("POST", `${path}cover/`, cover("svg"))).cover_url).not.toBe(cover_url);
  expect(await anna.call("DELETE", `${path}cover/`)).toEqual({ id, cover_url: null });

  const [first] = (await anna.call("GET", "/playlists/")).playlists;
  expect(first).toMatchObject({ is_default: true });
  // The default playlist cannot be deleted, while the one made above can.
  expect(await anna.refusal("DELETE", `/playlists/${first.id}/`)).toBe(400);
  await anna.call("DELETE", path);
  expect(await anna.refusal("GET", path)).toBe(404);
});

it("shows a public playlist to the people one talks with, and to nobody else", async () => {
  const { at, anna, boris, talk, upload } = await meet();
  // Uploaded without naming a playlist, the track lands in anna's default one, which is why that
  // one is offered with one track further down.
  const { id: track, file_url } = await upload("Раз.wav");
  const [{ id }] = (await anna.call("GET", "/playlists/")).playlists;
  await anna.call("PATCH", `/playlists/${id}/`, { is_public: true });
  const offered = async (): Promise<Playlist[]> => (await boris.call("GET", "/playlists/public/")).playlists;
  // Signing takes the key without its scheme.
  const sign = `/media/sign/?key=${file_url.replace("s3://", "")}`;
  // Public alone is not enough: before the two have a chat, boris is offered nothing and cannot
  // get the file's address either.
  expect([await offered(), await boris.refusal("GET", sign)]).toEqual([[], 404]);

  talk();
  expect(await offered()).toMatchObject([{ id, owner: { username: "anna" }, tracks_count: 1 }]);
  await boris.call("GET", sign);
  await boris.call("POST", "/playlists/tracks/", { track_id: track });
  // Like, unlike and like again must leave a single like.
  for (const method of ["POST", "DELETE", "POST"]) await boris.call(method, `/playlists/${id}/like/`);
  // An empty change is used here just to read the profile.
  expect(at.service.setProfile("anna", {}).vibe).toBe(1); // one person's likes count once
  // The copy of a default playlist is named after its owner and is an ordinary playlist for boris.
  const { playlist: copy } = await boris.call("POST", `/playlists/public/${id}/`);
  expect(copy).toMatchObject({ name: "anna", is_default: false });

  await anna.call("PATCH", `/playlists/${id}/`, { is_public: false });
  expect(await boris.refusal("GET", `/playlists/public/${id}/`)).toBe(404);
  // The copy belongs to boris and keeps its track after anna has closed the original.
  expect((await boris.call("GET", `/playlists/${copy.id}/`)).tracks).toHaveLength(1);
});

it("keeps a message's music when the message goes, and takes down what belongs to others", async () => {
  const { at, anna, boris, talk } = await meet();
  const chat = talk().id;
  const form = new FormData();
  form.set("file", new File([new Uint8Array(hum([440], 2))], "Раз.wav"));
  const { file_url } = await anna.call("POST", "/upload/", form);
  const send = (content: string, url = file_url) =>
    anna.call("POST", "/messages/", { chat, content, file_url: url, file_name: "Раз.wav" });
  const message = await send("");
  // Boris saves the music by the message, not by a track; the answer says which of his playlists
  // took it.
  const { playlist } = await boris.call("POST", "/playlists/tracks/", { message_id: message.id });
  const tracks = async (): Promise<Track[]> => (await boris.call("GET", `/playlists/${playlist.id}/`)).tracks;
  const [track] = await tracks();
  expect(track).toMatchObject({
    duration: 2,
    source: "message",
    file_url: expect.stringMatching(/^s3:\/\/messages\//),
  });

  // Removing the message for everybody cuts the track's tie to it, but the track and its file stay
  // within boris's reach.
  await anna.call("POST", `/messages/${message.id}/remove/`, { scope: "all" });
  expect((await tracks())[0]).toMatchObject({ source: "" });
  await boris.call("GET", `/media/sign/?key=${track!.file_url.replace("s3://", "")}`);

  // The same file is sent once more, now with text, so that the takedown finds a message as well
  // as a track.
  await send("Послушай");
  expect(await boris.refusal("POST", "/music/takedown/", { track_id: track!.id })).toBe(403);
  at.service.setProfile("boris", { is_admin: true });
  // One message, not two: the first was already removed.
  expect(await boris.call("POST", "/music/takedown/", { track_id: track!.id })).toEqual({
    tracks: 1,
    messages: 1,
  });
  expect(await tracks()).toEqual([]);
  // The message with text survives the takedown and loses only its file.
  const { messages } = await boris.call("GET", `/messages/sync/?chat=${chat}`);
  expect(messages.map(({ content, file_url = null }: Message) => [content, file_url])).toEqual([
    ["Послушай", null],
  ]);
});
