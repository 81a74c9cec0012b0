/*
 * Lets people search, upload, copy, sort, rename and remove the tracks in their playlists, and
 * lets an admin withdraw a piece of music everywhere. A track is a record with its own caption and
 * place that points to a file, so several tracks can share one file, and `file_url` decides
 * whether two are the same music. Handlers for a playlist first find it among the caller's own and
 * then look for the track inside it. Uploading and adding are each registered under two paths, and
 * the one without a playlist id works on the default playlist.
 */
import type { Context } from "hono";
import { eraseMessage, findMessage, tellChanged } from "../chatting/posting";
import { messagesOf, rooms } from "../chatting/rooms";
import { type Api, bodyOf, callerOf, type Env, refuse, type Service, textOf } from "../context";
import { secondsOf } from "../lengths";
import { captionOf, Library, type NewTrack, type StoredPlaylist, type StoredTrack } from "../library";
import { requireAdmin } from "../profiles";
import { fileOf, formOf } from "./uploads";

const LONGEST_CAPTION = 200;

/** What lies in people's playlists. */
export function tracks(api: Api, service: Service): void {
  const library = new Library(service);

  /** Without a name it is the default one. */
  const findOwn = (userId: string, id: string | undefined): StoredPlaylist =>
    id === undefined ? library.defaultOf(userId) : library.findOwn(userId, id);
  // The collection holds the tracks of all playlists, so finding an id isn't enough. A track that
  // lies in another playlist gets the same 404 as one that doesn't exist.
  const trackIn = (playlist: StoredPlaylist, id: string): StoredTrack => {
    const track = library.tracks.get(id);
    return track?.playlist === playlist.id ? track : refuse(404, "Такого трека нет");
  };

  api.get("/playlists/all-tracks/", (c) => {
    const { userId } = callerOf(c);
    // Without `q` the query is empty, and since any text includes the empty string, all tracks are
    // listed. Artist and title are searched as one text, so "moon ri" finds "River" by "Moon".
    const query = (c.req.query("q") ?? "").toLowerCase();
    const found = library.playlistsOf(userId).flatMap((playlist) =>
      library
        .tracksOf(playlist)
        .filter(({ title, artist }) => `${artist} ${title}`.toLowerCase().includes(query))
        .map((track) => ({ ...library.shownTrack(track), playlist_name: playlist.name })),
    );
    return c.json({ tracks: found });
  });

  const upload = async (c: Context<Env>) => {
    const { userId } = callerOf(c);
    const playlist = findOwn(userId, c.req.param("id"));
    const form = await formOf(c, service);
    const client_id = String(form.get("client_id") ?? "");
    // A client that repeats an upload sends the same `client_id` and gets the first track back
    // instead of a second one. The search is limited to the user's own tracks but covers all their
    // playlists. Without an id nothing is ever matched.
    const findKnown = () =>
      client_id === ""
        ? undefined
        : library.tracks.find((track) => track.owner === userId && track.client_id === client_id);
    const known = findKnown();
    // A repeated upload is answered here, before its file is saved, with status 200 instead of
    // 201.
    if (known) return c.json(library.shownTrack(known));
    const upload = fileOf(form, service);
    const file = await service.files.saveBlob({ owner: userId, name: upload.name, open: false }, upload);
    // The type is known from the saved record, so a file that isn't sound or video has to be
    // removed again before the refusal.
    if (!/^(audio|video)\//.test(file.type)) {
      service.files.remove(file.id);
      refuse(400, "Это не музыка");
    }
    const file_url = `s3://${file.id}`;
    // Other requests can run during this wait, which is why `findKnown` is called once more below.
    // No `await` may be put between that call and `library.add`, or two tries could both add a
    // track.
    const duration = await secondsOf(service, file_url);
    // a second try may have come while this one was being read
    const track =
      findKnown() ?? library.add(playlist, { ...captionOf(upload.name), file_url, duration }, client_id);
    return c.json(library.shownTrack(track), 201);
  };
  api.post("/playlists/tracks/upload/", upload);
  api.post("/playlists/:id/tracks/upload/", upload);

  /** A track of a playlist that the user may hear, or the sound of a message that they see. */
  const sourceOf = async (userId: string, body: Record<string, unknown>): Promise<NewTrack> => {
    // The track id goes first, and the message is tried only if no such track is found. The result
    // of `library.open` isn't used, so it can hold somebody back only by throwing.
    const track = library.tracks.get(textOf(body, "track_id"));
    if (track) {
      library.open(track.playlist, userId, textOf(body, "token"));
      return track;
    }
    const { room, message } = findMessage(service, userId, textOf(body, "message_id"));
    const { id, file_url, file_name } = message;
    if (!file_url) return refuse(404, "Такого трека нет");
    return {
      ...captionOf(file_name ?? ""),
      file_url,
      duration: await secondsOf(service, file_url),
      message: { chat: room.id, id },
    };
  };
  const add = async (c: Context<Env>) => {
    const { userId } = callerOf(c);
    const track = await sourceOf(userId, await bodyOf(c));
    const playlist = findOwn(userId, c.req.param("id"));
    // Only this playlist is searched, so the same file may well lie in another one. A repeat isn't
    // an error: the answer has the same form, with `already` set.
    const already = library.tracksOf(playlist).some(({ file_url }) => file_url === track.file_url);
    if (!already) library.add(playlist, track);
    return c.json({ already, playlist: library.shown(playlist, userId) });
  };
  api.post("/playlists/tracks/", add);
  api.post("/playlists/:id/tracks/", add);

  api.post("/playlists/:id/tracks/reorder/", async (c) => {
    const { userId } = callerOf(c);
    const { ids } = await bodyOf(c);
    const playlist = findOwn(userId, c.req.param("id"));
    if (!Array.isArray(ids)) return refuse(400, "Порядок не понять");
    // The map also serves as a filter, since ids that it doesn't know are dropped below, and the
    // set keeps the first mention of a repeated id. With tracks a, b, c and the ids c, x, c, a the
    // order becomes c, a, b, stored as places 1, 2, 3.
    const known = new Map(library.tracksOf(playlist).map((track) => [track.id, track]));
    // a track that was uploaded while the user sorted is missing in the list: it stays, at the end
    const order = [...new Set([...ids, ...known.keys()])].flatMap((id) => known.get(id) ?? []);
    for (const [at, track] of order.entries()) library.tracks.put({ ...track, place: at + 1 });
    return c.json(library.shownWithTracks(playlist, userId));
  });

  api.patch("/playlists/:id/tracks/:track/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    const track = trackIn(findOwn(userId, c.req.param("id")), c.req.param("track"));
    // Asking whether the field is there, and not whether it is filled, lets an empty artist clear
    // the old one. A field left out keeps its stored value. The title must not end up empty.
    const caption = {
      title: ("title" in body ? textOf(body, "title") : track.title).trim(),
      artist: ("artist" in body ? textOf(body, "artist") : track.artist).trim(),
    };
    if (!caption.title) refuse(400, "Название пустое");
    if (Math.max(caption.title.length, caption.artist.length) > LONGEST_CAPTION) {
      refuse(400, "Подпись длиннее 200 символов");
    }
    return c.json(library.shownTrack(library.tracks.put({ ...track, ...caption })));
  });

  api.delete("/playlists/:id/tracks/:track/", (c) => {
    const { id } = trackIn(findOwn(callerOf(c).userId, c.req.param("id")), c.req.param("track"));
    // Just the record goes. The file stays, because other tracks or a message may point to it.
    library.tracks.remove(id);
    return c.body(null, 204);
  });

  /** For complaints of those to whom the music belongs: it goes everywhere, copies included. */
  api.post("/music/takedown/", async (c) => {
    requireAdmin(service, callerOf(c));
    const wanted = library.tracks.get(textOf(await bodyOf(c), "track_id"));
    if (!wanted) return refuse(404, "Такого трека нет");
    const { file_url } = wanted;
    // The track that was named is among the copies, so the number in the answer includes it.
    const copies = library.tracks.filter((track) => track.file_url === file_url);
    for (const { id } of copies) library.tracks.remove(id);
    const messages = takeOutOfMessages(service, file_url);
    // The file goes last, after the tracks and messages that pointed to it have been dealt with.
    service.files.remove(file_url);
    return c.json({ tracks: copies.length, messages });
  });
}

/** What else a message says stays; one that was only the file goes whole. Gives how many had it. */
function takeOutOfMessages(service: Service, file_url: string): number {
  let count = 0;
  for (const room of rooms(service).all()) {
    const found = messagesOf(service, room).filter((message) => message.file_url === file_url);
    for (const message of found) {
      // The three file fields are picked out only to leave them behind. `rest` is the message
      // without them, and it is stored under the same id.
      const { file_url: _, file_name: __, file_size: ___, ...rest } = message;
      if (message.content) messagesOf(service, room).put({ ...rest, changed_at: service.now() });
      else eraseMessage(service, room, message);
    }
    // Each room is told once, however many of its messages changed, and rooms without the file
    // aren't told at all.
    if (found.length > 0) tellChanged(service, room);
    count += found.length;
  }
  return count;
}
