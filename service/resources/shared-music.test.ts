/*
 * Takes a playlist from private to shared and back, with Anna as its owner and Boris as the person
 * holding the link. While the token is valid it opens playing, liking, progress, the files and
 * copying to him. After it is withdrawn the link fails, but what he copied remains.
 */
import { expect, it } from "vitest";
import { startTestService } from "../test-service";
import { Guest } from "./chat-people";

/**
 * Starts a service with two guests and one uploaded track. The playlist is the first one listed
 * for Anna after the upload, and the shared view below finds the track in it.
 */
async function meet() {
  const at = await startTestService();
  const anna = new Guest(at, await at.join("anna"));
  const boris = new Guest(at, await at.join("boris"));
  const form = new FormData();
  form.set("file", new File(["ID3\x04 and so on"], "Band - Song.mp3"));
  const { id: track } = await anna.call("POST", "/playlists/tracks/upload/", form);
  const [{ id: playlist }] = (await anna.call("GET", "/playlists/")).playlists;
  return { at, anna, boris, track, playlist };
}

it("opens a playlist to whoever has its link, until that is taken back", async () => {
  const { anna, boris, track, playlist } = await meet();
  const play = `/playlists/${playlist}/play/`;
  // Before sharing there is no token, and an empty one must not count as a match.
  expect(await boris.refusal("POST", play, { token: "" })).toBe(404);
  const { share_token: token } = await anna.call("POST", `/playlists/${playlist}/share/`);
  expect(await boris.call("POST", play, { token })).toEqual({ plays: 1, likes: 0, liked: false });
  expect(await boris.call("POST", `/playlists/${playlist}/like/`, { token })).toMatchObject({ likes: 1 });
  // Anna sends no token: she reaches her own playlist without one, and is refused because it is
  // hers.
  expect(await anna.refusal("POST", `/playlists/${playlist}/like/`)).toBe(400);
  const place = { track_id: track, position: 12.5 };
  // The place is stored for Boris and comes back as "resume" when he opens the shared playlist.
  await boris.call("PUT", `/playlists/${playlist}/progress/`, { ...place, token });

  const shared = await boris.call("GET", `/playlists/shared/${token}/`);
  expect(shared).toMatchObject({ owner: "anna", playlist: { plays: 1, liked: true, resume: place } });
  // The token appears in the reply to its owner, not in what a visitor receives.
  expect(shared.playlist).not.toHaveProperty("share_token");
  const key = shared.tracks[0].file_url.replace("s3://", "");
  // The file was uploaded by Anna; sharing the playlist is what lets Boris have its address
  // signed.
  expect(await boris.call("GET", `/media/sign/?key=${key}`)).toHaveProperty("url");
  expect(await boris.call("POST", "/playlists/tracks/", { track_id: track, token })).toMatchObject({
    already: false,
  });
  const { playlist: copy } = await boris.call("POST", `/playlists/shared/${token}/`);
  // The copy is an ordinary playlist of his own that carries the owner's name.
  expect(copy).toMatchObject({ name: "anna", is_default: false, tracks_count: 1 });

  await anna.call("DELETE", `/playlists/${playlist}/share/`);
  expect(await boris.refusal("GET", `/playlists/shared/${token}/`)).toBe(404);
  expect(await boris.refusal("POST", play, { token })).toBe(404);
  // The copy doesn't depend on the link, so its track is still there.
  expect((await boris.call("GET", `/playlists/${copy.id}/`)).tracks).toHaveLength(1);
});
