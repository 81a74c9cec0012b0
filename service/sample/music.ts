/*
 * Fills a service with playlists, either a small varied set that belongs to several people or one
 * very long list for measuring. The small set comes from a table: a playlist is found or created,
 * patched with its looks and likes, given its songs, and only then given a listening position and
 * put on air. Songs and covers come from the shelf, which works in the name of a login, while the
 * library stores account ids, so the ids have to be known first.
 */
import { randomUUID } from "node:crypto";
import { rooms } from "../chatting/rooms";
import type { Service } from "../context";
import { Library } from "../library";
import { openStation } from "../stations";
import type { Login } from "./people";
import type { Shelf, ThingName } from "./shelf";

interface SamplePlaylist {
  owner: Login;
  /** Without a name it is the default playlist. */
  name?: string;
  songs: readonly ThingName[];
  cover?: ThingName;
  isPublic?: true;
  isShared?: true;
  plays?: number;
  likedBy?: readonly Login[];
  /** Where its owner stopped: at which song, after how many seconds. */
  place?: readonly [song: number, seconds: number];
  /** On air: by its owner, or for a channel of theirs. */
  onAir?: "self" | `@${string}`;
}

const PLAYLISTS: readonly SamplePlaylist[] = [
  { owner: "anna", songs: ["station", "tea"] },
  {
    owner: "anna",
    name: "Дорога",
    songs: ["turn", "tea", "yards", "windows", "station"],
    cover: "ridge",
    isPublic: true,
    isShared: true,
    plays: 12,
    likedBy: ["sonya", "timur", "boris"],
    place: [2, 17],
  },
  {
    owner: "sonya",
    name: "Прогулка под дождём",
    songs: ["rain", "lullaby", "ride", "windows"],
    cover: "lake",
    isPublic: true,
    isShared: true,
    plays: 41,
    likedBy: ["katya", "emma", "boris"],
    onAir: "self",
  },
  { owner: "boris", songs: ["ride", "turn"], isPublic: true, plays: 3 },
  {
    owner: "katya",
    name: "Дворами и переулками",
    songs: ["yards", "windows", "turn"],
    cover: "forest",
    onAir: "@walks",
  },
];

/** What people listen to, and let others hear. */
export async function fillMusic(service: Service, ids: Record<Login, string>, shelf: Shelf): Promise<void> {
  const library = new Library(service);
  for (const { owner, name, songs, cover, isPublic, isShared, plays, likedBy, place, onAir } of PLAYLISTS) {
    const { id } = name
      ? library.playlists.put({ id: randomUUID(), owner: ids[owner], name, is_default: false })
      : library.defaultOf(ids[owner]);
    // For a playlist that is not shared, the token is undefined and not false, because isShared is
    // either true or missing.
    const playlist = library.playlists.patch(id, {
      cover_url: cover ? `/media/${await shelf.openCopy(owner, cover)}` : null,
      is_public: isPublic === true,
      share_token: isShared && randomUUID(),
      plays,
      liked_by: likedBy?.map((login) => ids[login]),
    })!;
    // Songs are added one at a time, so that this list has the order of the table and a place can
    // count into it from zero: [2, 17] means 17 seconds into "yards", the third song.
    const tracks = [];
    for (const song of songs) tracks.push(library.add(playlist, await shelf.song(owner, song)));
    const last = place && tracks[place[0]];
    if (last) {
      library.playlists.patch(id, { places: { [ids[owner]]: { track_id: last.id, position: place[1] } } });
    }
    if (!onAir) continue;
    // The channel has to exist before this runs. "self" has no @ in front and so matches no room,
    // which leaves the channel id undefined.
    const channel = rooms(service).find((room) => `@${room.channel?.username}` === onAir);
    openStation(service, ids[owner], id, channel?.id);
  }
}

/** For measuring: very many songs, which share a few files. */
export async function fillLongPlaylist(service: Service, owner: string, shelf: Shelf, count: number) {
  const library = new Library(service);
  const playlist = library.playlists.put({ id: randomUUID(), owner, name: "Всё подряд", is_default: false });
  const songs = [];
  for (const name of ["rain", "lullaby", "ride"] as const) songs.push(await shelf.song("anna", name));
  for (let n = 0; n < count; n++) {
    // The songs take turns: with n = 3 it is "rain" again, with " 4" after its title and place 4.
    // The spread comes first so that the new id, owner and place win over those of the shared
    // song.
    const song = songs[n % songs.length]!;
    // not one by one through the library, which looks for the last place each time
    library.tracks.put({
      ...song,
      id: randomUUID(),
      playlist: playlist.id,
      owner,
      title: `${song.title} ${n + 1}`,
      place: n + 1,
      client_id: "",
    });
  }
}
