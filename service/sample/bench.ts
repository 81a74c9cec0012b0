import { randomUUID } from "node:crypto";
import type { Draft } from "../chatting/composing";
import { createRoom } from "../chatting/opening";
import { post } from "../chatting/posting";
import { patchMember } from "../chatting/rooms";
import type { Service } from "../context";
import { accountsOf } from "../profiles";
import type { Account } from "../records";
import { fillLongPlaylist } from "./music";
import { type Login, PEOPLE } from "./people";
import { Shelf, type ThingName } from "./shelf";
import { TALKS } from "./talks";
import { readLines } from "./telling";
import { ago, MINUTE_MS } from "./times";

const SHORT_CHAT = 4;
const TRACKS = 300;
const ROUND = 20;

/** What stands between the texts, by its place in a round of twenty messages. */
async function prepareThings(shelf: Shelf): Promise<Record<number, Draft>> {
  const thing = (name: ThingName) => shelf.thing("anna", name);
  return {
    1: await thing("sunset"),
    3: await shelf.voice("boris"),
    5: await thing("lake"),
    6: await thing("forest"),
    8: await thing("estimate"),
    10: await thing("road"),
    12: await shelf.note("boris", false),
    14: await thing("lullaby"),
    16: { geo_lat: 55.75, geo_lng: 37.62 },
  };
}

/** Anna with so many chats, the first of them so long. Records are written straight away: this has to be quick. */
export async function fillBench(
  service: Service,
  { chats, messages } = { chats: 1000, messages: 10_000 },
): Promise<void> {
  const anna = accountsOf(service).find(({ login }) => login === "anna")!;
  const people = Array.from({ length: chats }, (_, i): Account => {
    const id = randomUUID();
    const username = `${Object.values(PEOPLE)[i % 15]?.username} ${i + 1}`;
    // nobody signs in as one of them, and hashing a thousand passwords takes a minute
    const profile = { ...anna.profile, id, username, email: "", email_verified: false };
    return accountsOf(service).put({ id, login: `bench-${i + 1}`, password: "", profile });
  });
  const shelf = new Shelf(service, { anna: anna.id, boris: anna.id } as Record<Login, string>);
  await fillLongPlaylist(service, anna.id, shelf, TRACKS);
  const texts = TALKS.flatMap((talk) => readLines(talk)).map(({ text }) => text);
  const things = await prepareThings(shelf);
  /** What the message at this place of a chat says or shows. */
  const draftOf = (chat: number, place: number): Draft => {
    // of the short chats, those that one sees first hold a picture each
    const thing = chat < ROUND ? things[place % ROUND] : undefined;
    if (!thing) return { content: `${texts[(place + chat) % texts.length]}` };
    const isInAlbum = [5, 6].includes(place % ROUND);
    return isInAlbum ? { ...thing, album_id: `album-${Math.floor(place / ROUND)}` } : { ...thing };
  };

  for (const [i, person] of people.entries()) {
    const isGroup = i % 12 === 5;
    const members = [anna, person, ...(isGroup ? people.slice(0, 6) : [])].map(({ id }) => id);
    const length = i === 0 ? messages : SHORT_CHAT;
    const endedAgo = i * 17 * MINUTE_MS;
    const room = createRoom(service, {
      kind: isGroup ? "group" : "direct",
      name: isGroup ? `Группа ${i + 1}` : undefined,
      creator: person.id,
      members: Object.fromEntries(members.map((id) => [id, {}])),
      created_at: ago(endedAgo + (length + 1) * MINUTE_MS),
    });
    let lastRead = "";
    let previous = "";
    for (let n = 0; n < length; n++) {
      const at = ago(endedAgo + (length - n) * MINUTE_MS);
      const author = (n * 7 + i) % 3 === 0 ? anna.id : person.id;
      const draft = draftOf(i, n);
      if (n % 9 === 8) draft.reply_to = { id: previous };
      if (n % 7 === 4) draft.reactions = [{ key: "👍", emoji: "👍", users: [person.id] }];
      // every seventh chat has something new
      const isRead = n < length - 2 || i % 7 !== 3;
      if (isRead) {
        draft.read_by = [{ id: author === anna.id ? person.id : anna.id, read_at: at }];
        lastRead = at;
      }
      previous = post(service, room, author, draft, { at }).id;
    }
    for (const id of members) patchMember(service, room.id, id, { read_at: lastRead });
  }
}
