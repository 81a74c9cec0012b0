import { createECDH, randomUUID } from "node:crypto";
import type { NotificationSound, TextEntity } from "@/server/api/records";
import { compose, type Draft } from "./chatting/composing";
import { tellNews } from "./chatting/news";
import { botAccount, createRoom, openSaved, theWall } from "./chatting/opening";
import { blocks } from "./chatting/people";
import { post } from "./chatting/posting";
import { type KeptMessage, type Member, messagesOf, patchMember, type Room, rooms } from "./chatting/rooms";
import { wallReaders } from "./chatting/sight";
import type { Service } from "./context";
import { accountsOf, changeOwn, createAccount } from "./profiles";
import type { Account } from "./records";
import { openChannel } from "./resources/channels";
import { openIdeabox } from "./resources/ideabox";
import { soundsOf } from "./resources/sounds";
import { askVote } from "./resources/votes";
import { CLUB, clubPhotos } from "./sample/club";
import { fillCommunity } from "./sample/community";
import { drawPortrait, hum } from "./sample/drawings";
import { CHANNELS, type SampleChannel, WALL_POSTS } from "./sample/feeds";
import { keepAndHang } from "./sample/keepsakes";
import { fillLongFeeds } from "./sample/long-feeds";
import { fillLongPlaylist, fillMusic } from "./sample/music";
import { dotsIn, figureId, fillActions, fillSoundPacks, fillStickerPacks } from "./sample/packs";
import { FRIENDS, type Login, PEOPLE, type SamplePerson } from "./sample/people";
import { fillPets } from "./sample/pets";
import { Publisher } from "./sample/publishing";
import { linkTalk } from "./sample/shared";
import { type Attachment, Shelf, type ThingName } from "./sample/shelf";
import { NOTES, TALKS, type Talk } from "./sample/talks";
import type { Session } from "./sessions";
import { noteStickerSent } from "./stickers";

export { startVisits } from "./sample/visits";

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
const LINE = /^(\w+): (.*?)((?:\s*\[[^\]]+\])*)$/;

const ago = (ms: number): string => new Date(Date.now() - ms).toISOString();

/** A fortnight in the life of a dozen friends, as Anna, Boris and Mina find it. Their accounts exist already. */
export async function fillSample(service: Service): Promise<void> {
  const ids = await settlePeople(service);
  const shelf = new Shelf(service, ids);
  const [bell] = await tuneSounds(service, ids.sonya);
  await fillStickerPacks(service, ids);
  await fillSoundPacks(service, ids);
  fillActions(service);
  for (const talk of TALKS) await tell(service, ids, shelf, talk);
  await hangPhotos(service, ids, shelf);
  const firstGroup = rooms(service).find(({ kind }) => kind === "group");
  if (firstGroup) rooms(service).patch(firstGroup.id, { notify_sound: bell });

  const publisher = new Publisher(service, ids, shelf);
  for (const channel of CHANNELS) await openSampleChannel(service, ids, publisher, channel);

  await fillMusic(service, ids, shelf);
  await tell(service, ids, shelf, linkTalk(service, ids));

  const wall = theWall(service);
  for (const sample of WALL_POSTS) await publisher.publish(wall, sample.by!, sample);
  for (const login of ["anna", "boris", "mina"] as const) {
    wallReaders(service).put({ id: ids[login], seen_at: ago(6 * HOUR_MS) });
    await openIdeabox(service, ids[login]);
  }

  const saved = openSaved(service, ids.anna);
  for (const [i, content] of NOTES.entries()) {
    write(service, saved, ids.anna, (NOTES.length - i) * 20 * HOUR_MS, { content });
  }
  keepAndHang(service, ids);
  keepApart(service, ids);
  fillPets(service, ids);
  leavePhone(service, ids.anna);
  knock(service, ids);
  await greet(service, ids);
  await plant(service, ids);
  await fillCommunity(service, ids, shelf);
}

/** For tests of channels and the Wall. */
export async function fillFeeds(service: Service): Promise<void> {
  const ids = await settlePeople(service);
  const publisher = new Publisher(service, ids, new Shelf(service, ids));
  await fillLongFeeds(service, ids, publisher, (channel) =>
    openSampleChannel(service, ids, publisher, channel),
  );
}

async function openSampleChannel(
  service: Service,
  ids: Record<Login, string>,
  publisher: Publisher,
  { owner, readers, posts, picture, signed, silent, ...fields }: SampleChannel,
): Promise<Room> {
  const opened = openChannel(service, ids[owner], { ...fields, sign_posts: signed === true });
  const members = Object.fromEntries(
    [owner, ...readers].map((login) => [ids[login], { read_at: ago(12 * HOUR_MS) }]),
  );
  const room = rooms(service).put({
    ...opened,
    members,
    created_at: ago((posts[0]!.hoursAgo + 1) * HOUR_MS),
    avatar_url: await publisher.picture(owner, picture),
    channel: { ...opened.channel!, comments_enabled: !silent },
  });
  for (const sample of posts) await publisher.publish(room, sample.by ?? owner, sample);
  return room;
}

async function settlePeople(service: Service): Promise<Record<Login, string>> {
  const ids = {} as Record<Login, string>;
  const people: Array<[Login, SamplePerson]> = Object.entries(PEOPLE) as Array<[Login, SamplePerson]>;
  for (const [login, { look, ...profile }] of people) {
    const password = FRIENDS.find((friend) => friend.login === login)?.password ?? randomUUID();
    const account =
      accountsOf(service).find((known) => known.login === login) ??
      (await createAccount(service, { login, password, acceptsTerms: true }));
    ids[login] = account.id;
    const portrait =
      look &&
      (await service.files.save({ owner: account.id, name: `${login}.svg`, open: true }, [
        Buffer.from(drawPortrait(look)),
      ]));
    changeOwn(service, account, {
      ...profile,
      ...(portrait && { avatar_url: `/media/${portrait.id}` }),
      is_admin: login === "boris",
      created_at: ago(40 * 24 * HOUR_MS),
      last_seen: ago((10 + 7 * Object.keys(ids).length) * MINUTE_MS),
    });
  }
  return ids;
}

const SOUNDS = [
  { slug: "bell", name: "Колокольчик", notes: [1319, 1760], secondsEach: 0.16 },
  { slug: "drop", name: "Капля", notes: [880, 587], secondsEach: 0.09 },
  { slug: "string", name: "Струна", notes: [392, 494, 587], secondsEach: 0.13 },
];

/** Sounds that people can choose for their messages and groups. */
async function tuneSounds(service: Service, owner: string): Promise<NotificationSound[]> {
  const sounds: NotificationSound[] = [];
  for (const { slug, name, notes, secondsEach } of SOUNDS) {
    const file = await service.files.save({ owner, name: `${slug}.wav`, open: true }, [
      hum(notes, secondsEach),
    ]);
    const url = `/media/${file.id}`;
    const updated_at = service.now();
    sounds.push(soundsOf(service).put({ id: randomUUID(), slug, name, url, caf_url: null, updated_at }));
  }
  return sounds;
}

/** Writes as a client would, only earlier. */
function write(service: Service, room: Room, author: string, msAgo: number, body: Attachment): KeptMessage {
  const message = post(service, room, author, compose(service, room, author, body), { at: ago(msAgo) });
  if (message.sticker) noteStickerSent(service, author, message.sticker.id);
  return message;
}

interface Line {
  login: Login;
  text: string;
  marks: string[];
  msAgo: number;
}

/** Times run backwards from the last line, so that nothing is ever written in the future. */
function readLines({ lines, minutesAgo }: Talk): Line[] {
  const read: Line[] = [];
  let msAgo = minutesAgo * MINUTE_MS;
  for (const line of lines.trim().split("\n").reverse()) {
    const [, span, unit] = /^--- (\d+)(h|m)$/.exec(line) ?? [];
    if (span) {
      msAgo += Number(span) * (unit === "h" ? HOUR_MS : MINUTE_MS);
      continue;
    }
    const [, login = "", text = "", marks = ""] = LINE.exec(line) ?? [];
    read.unshift({ login: login as Login, text, marks: marks.match(/[^[\]]+(?=\])/g) ?? [], msAgo });
    msAgo += MINUTE_MS / 2 + text.length * 1500;
  }
  return read;
}

/** What a line sends along: one message each, the text with the first. */
async function attachmentsOf(service: Service, shelf: Shelf, line: Line): Promise<Attachment[]> {
  const { login, marks } = line;
  for (const mark of marks) {
    const [what, ...rest] = mark.split(" ");
    if (what === "voice") return [await shelf.voice(login)];
    if (what === "sticker") return [{ sticker_id: figureId(service, rest[0]) }];
    if (what === "dots") return [{ entities: dotsIn(service, line.text) }];
    if (what === "note") return [await shelf.note(login, rest[0] === "down")];
    if (what !== "send") continue;
    const things = await Promise.all(rest.map((name) => shelf.thing(login, name as ThingName)));
    const album_id = things.length > 1 ? randomUUID() : undefined;
    return things.map((thing) => ({ ...thing, album_id }));
  }
  return [{}];
}

/** What a line's marks say of its words. */
const stylesOf = ({ text, marks }: Line): TextEntity[] =>
  marks.flatMap((mark) => {
    const [, type, words] = /^(spoiler|bold|italic|scramble) (.+)$/.exec(mark) ?? [];
    return type && words ? [{ type, offset: text.indexOf(words), length: words.length }] : [];
  });

async function tell(service: Service, ids: Record<Login, string>, shelf: Shelf, talk: Talk): Promise<void> {
  const lines = readLines(talk);
  const first = ago((lines[0]?.msAgo ?? 0) + HOUR_MS);
  const room = createRoom(service, {
    kind: talk.name ? "group" : "direct",
    name: talk.name,
    creator: ids[talk.people[0]],
    members: Object.fromEntries(talk.people.map((login) => [ids[login], {}])),
    created_at: first,
    ...(talk.name && { pet_limit: 3 }),
  });
  /** The messages of each line. */
  const written: KeptMessage[][] = [];
  for (const [i, line] of lines.entries()) {
    const { login, text, marks, msAgo } = line;
    let reply_to_id: string | undefined;
    let reactions: KeptMessage["reactions"];
    for (const mark of marks) {
      const [what = "", ...rest] = mark.split(" ");
      if (what.startsWith("↩")) reply_to_id = written[i - Number(what.slice(1))]?.[0]?.id;
      else if (/\P{ASCII}/u.test(what)) {
        reactions = [{ key: what, emoji: what, users: rest.map((name) => ids[name as Login]) }];
      }
    }
    const readers = talk.people.filter(
      (reader) => reader !== login && i < lines.length - (talk.unread?.[reader] ?? 0),
    );
    const read_by = readers.map((reader) => ({ id: ids[reader], read_at: ago(msAgo - MINUTE_MS / 2) }));
    const attachments = await attachmentsOf(service, shelf, line);
    const isSpoken = marks.some((mark) => /^(voice|note)/.test(mark));
    const words = isSpoken ? { spoken: text } : {};
    written.push(
      attachments.map((attachment, at) => {
        const content = isSpoken ? "" : text;
        const first = { content, entities: stylesOf(line), reply_to_id, ...attachment };
        const body = at === 0 ? first : attachment;
        const message = write(service, room, ids[login], msAgo - at, body);
        return messagesOf(service, room).put({
          ...message,
          ...words,
          read_by,
          ...(at === 0 && { reactions }),
        });
      }),
    );
  }
  for (const login of talk.people) {
    const lastRead = written.at(-1 - (talk.unread?.[login] ?? 0))?.at(-1);
    const member: Partial<Member> = { read_at: lastRead?.created_at };
    if (talk.pinnedBy?.includes(login)) member.pinned_at = first;
    if (talk.mutedBy?.includes(login)) Object.assign(member, { muted: true, muted_until: null });
    patchMember(service, room.id, ids[login], member);
  }
  if (talk.pinnedLine) rooms(service).patch(room.id, { pinned: written.at(-talk.pinnedLine)?.[0]?.id });
}

/** A group that has shown each other photos for four months. */
async function hangPhotos(service: Service, ids: Record<Login, string>, shelf: Shelf): Promise<void> {
  const photos = clubPhotos();
  const room = createRoom(service, {
    kind: "group",
    name: "Фотоклуб «Резкость»",
    creator: ids[CLUB[0]!],
    members: Object.fromEntries(CLUB.map((login) => [ids[login], { read_at: service.now() }])),
    created_at: new Date(photos[0]!.at - HOUR_MS).toISOString(),
    pet_limit: 3,
  });
  for (const { at, author, number, text, reaction } of photos) {
    const body = { content: text, ...(await shelf.photo(author, number)) };
    const message = write(service, room, ids[author], Date.now() - at, body);
    if (!reaction) continue;
    const users = CLUB.filter((login) => login !== author).slice(0, 1 + (number % 3));
    const reactions = [{ key: reaction, emoji: reaction, users: users.map((login) => ids[login]) }];
    messagesOf(service, room).put({ ...message, reactions });
  }
}

/** Anna has had enough of Stas, and Rita of Anna. */
function keepApart(service: Service, ids: Record<Login, string>): void {
  const pairs = [
    [ids.anna, ids.stas],
    [ids.rita, ids.anna],
  ] as const;
  for (const [by, whom] of pairs) blocks(service).put({ id: `${by}/${whom}`, by, whom });
}

/** Anna's old phone, which lies in a drawer and is still signed in. */
function leavePhone({ sessions, store }: Service, anna: string): void {
  const device = {
    device_id: "anna-old-phone",
    device_name: "Android · Pixel 6",
    platform: "android",
  } as const;
  sessions.open(anna, { ...device, app_version: "0.1.0" });
  const phone = sessions.ofDevice(anna, device.device_id);
  if (phone) store.collection<Session>("sessions").patch(phone.id, { last_seen: ago(48 * HOUR_MS) });
}

/** Two strangers at Anna's door: one asks to write to her, one invites her to a secret chat. */
function knock(service: Service, ids: Record<Login, string>): void {
  createRoom(service, {
    kind: "direct",
    creator: ids.artyom,
    members: { [ids.artyom]: {}, [ids.anna]: {} },
    pending_for: ids.anna,
    created_at: ago(95 * MINUTE_MS),
  });
  const keys = createECDH("prime256v1");
  createRoom(service, {
    kind: "secret",
    creator: ids.ilya,
    members: { [ids.ilya]: {}, [ids.anna]: {} },
    secret: {
      state: "pending",
      initiator_id: ids.ilya,
      initiator_pub: keys.generateKeys("base64"),
      responder_pub: null,
    },
    created_at: ago(7 * HOUR_MS),
  });
}

/** The service's own word to everybody who signs in here. */
async function greet(service: Service, ids: Record<Login, string>): Promise<void> {
  const welcome = "Добро пожаловать! Здесь появляются новости сервиса.";
  for (const login of ["anna", "boris", "mina"] as const) {
    await tellNews(service, ids[login], welcome, ago(9 * 24 * HOUR_MS));
  }
}

/** A bot that asks Anna something. */
async function plant(service: Service, ids: Record<Login, string>): Promise<void> {
  const bot = await botAccount(service, "ovk-garden", {
    username: "Садовник",
    bio: "Помогу договориться, что где растёт",
    aura_color: "#6ab04c",
    webapp_url: `${service.address()}/apps/garden/`,
    webapp_title: "Мой сад",
  });
  await botAccount(service, "ovk-weather", {
    username: "Синоптик",
    bio: "Скажу, брать ли зонт",
    aura_color: "#4a90d9",
    webapp_url: `${service.address()}/apps/weather/`,
  });
  const created_at = ago(6 * 24 * HOUR_MS);
  const members = { [ids.anna]: { read_at: service.now() }, [bot.id]: {} };
  const room = createRoom(service, { kind: "direct", creator: ids.anna, members, created_at });
  askVote(service, room, bot.id, created_at);
}

interface BenchSize {
  chats: number;
  messages: number;
}

const BENCH_ROUND = 20;
const BENCH_TRACKS = 300;

/** What stands between the texts of a very long chat, by its place in a round of twenty messages. */
async function benchThings(shelf: Shelf): Promise<Record<number, Draft>> {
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

/** Anna with very many chats, one of them very long. Records are written straight away: this has to be quick. */
export async function fillBench(
  service: Service,
  { chats, messages }: BenchSize = { chats: 1000, messages: 10_000 },
): Promise<void> {
  const anna = accountsOf(service).find(({ login }) => login === "anna")!;
  const texts = TALKS.flatMap((talk) => readLines(talk)).map(({ text }) => text);
  const people = Array.from({ length: chats }, (_, i): Account => {
    const id = randomUUID();
    const username = `${Object.values(PEOPLE)[i % 15]?.username} ${i + 1}`;
    // nobody signs in as one of them, and hashing a thousand passwords takes a minute
    const profile = { ...anna.profile, id, username, email: "", email_verified: false };
    return accountsOf(service).put({ id, login: `bench-${i + 1}`, password: "", profile });
  });
  const shelf = new Shelf(service, { anna: anna.id, boris: anna.id } as Record<Login, string>);
  await fillLongPlaylist(service, anna.id, shelf, BENCH_TRACKS);
  const things = await benchThings(shelf);
  const isAlbum = (n: number) => [5, 6].includes(n % BENCH_ROUND);
  for (const [i, person] of people.entries()) {
    const isGroup = i % 12 === 5;
    const members = [anna, person, ...(isGroup ? people.slice(0, 6) : [])].map(({ id }) => id);
    const lines = i === 0 ? messages : 4;
    const endedAgo = i * 17 * MINUTE_MS;
    const room = createRoom(service, {
      kind: isGroup ? "group" : "direct",
      name: isGroup ? `Группа ${i + 1}` : undefined,
      creator: person.id,
      members: Object.fromEntries(members.map((id) => [id, {}])),
      created_at: ago(endedAgo + (lines + 1) * MINUTE_MS),
    });
    let lastRead = "";
    let previous = "";
    for (let n = 0; n < lines; n++) {
      const at = ago(endedAgo + (lines - n) * MINUTE_MS);
      const author = (n * 7 + i) % 3 === 0 ? anna.id : person.id;
      // of the others, those that one sees first hold a picture each
      const thing = lines > BENCH_ROUND ? things[n % BENCH_ROUND] : i < BENCH_ROUND && things[n];
      const draft: Draft = thing ? { ...thing } : { content: `${texts[(n + i) % texts.length]}` };
      if (thing && isAlbum(n)) draft.album_id = `album-${Math.floor(n / BENCH_ROUND)}`;
      if (n % 9 === 8) draft.reply_to = { id: previous };
      if (n % 7 === 4) draft.reactions = [{ key: "👍", emoji: "👍", users: [person.id] }];
      // every seventh chat has something new
      const isRead = n < lines - 2 || i % 7 !== 3;
      if (isRead) {
        draft.read_by = [{ id: author === anna.id ? person.id : anna.id, read_at: at }];
        lastRead = at;
      }
      previous = post(service, room, author, draft, { at }).id;
    }
    for (const id of members) patchMember(service, room.id, id, { read_at: lastRead });
  }
}
