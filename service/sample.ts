/*
 * Fills a service with people, chats, channels, Wall posts, sounds, bots and scores, so that it
 * looks lived in. fillSample settles the people first and hands the map from login to account id
 * on to the later steps, along with one Shelf for files and one Publisher for posts. Steps that
 * look something up in the store come after those that put it there, so their order matters. Times
 * are mostly counted back from the moment of filling, which keeps the data equally recent whenever
 * it is made. fillFeeds goes a shorter way through the same code for people and channels.
 */
import { createECDH, randomUUID } from "node:crypto";
import type { NotificationSound } from "@/server/api/records";
import { tellNews } from "./chatting/news";
import { botAccount, createRoom, openSaved, theWall } from "./chatting/opening";
import { blocks } from "./chatting/people";
import { messagesOf, type Room, rooms } from "./chatting/rooms";
import { wallReaders } from "./chatting/sight";
import type { Service } from "./context";
import { accountsOf, changeOwn, createAccount } from "./profiles";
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
import { fillMusic } from "./sample/music";
import { fillActions, fillSoundPacks, fillStickerPacks } from "./sample/packs";
import { FRIENDS, type Login, PEOPLE, type SamplePerson } from "./sample/people";
import { fillPets } from "./sample/pets";
import { Publisher } from "./sample/publishing";
import { linkTalk } from "./sample/shared";
import { Shelf } from "./sample/shelf";
import { NOTES, TALKS } from "./sample/talks";
import { tell, write } from "./sample/telling";
import { ago, HOUR_MS, MINUTE_MS } from "./sample/times";
import type { Session } from "./sessions";

/** The tool that measures the client beside others is no part of this repository, and looks for it here. */
export { fillBench } from "./sample/bench";

/** A fortnight in the life of a dozen friends, as Anna, Boris and Mina find it. Their accounts exist already. */
export async function fillSample(service: Service): Promise<void> {
  const ids = await settlePeople(service);
  const shelf = new Shelf(service, ids);
  // Takes the first of the sounds by position; the others are merely there to be chosen.
  const [bell] = await tuneSounds(service, ids.sonya);
  await fillStickerPacks(service, ids);
  await fillSoundPacks(service, ids);
  fillActions(service);
  for (const talk of TALKS) await tell(service, ids, shelf, talk);
  await hangPhotos(service, ids, shelf);
  // Has to wait until the talks and the photo club have made their groups. The first group found
  // gets the bell, and without one nothing happens.
  const firstGroup = rooms(service).find(({ kind }) => kind === "group");
  if (firstGroup) rooms(service).patch(firstGroup.id, { notify_sound: bell });

  const publisher = new Publisher(service, ids, shelf);
  for (const channel of CHANNELS) await openSampleChannel(service, ids, publisher, channel);

  await fillMusic(service, ids, shelf);
  // This talk is built here and not kept among TALKS, with the channels and the music already in
  // the store when linkTalk is called.
  await tell(service, ids, shelf, linkTalk(service, ids));

  const wall = theWall(service);
  // The Wall has no owner to stand in as author, as a channel has, so its posts must name theirs.
  for (const sample of WALL_POSTS) await publisher.publish(wall, sample.by!, sample);
  for (const login of ["anna", "boris", "mina"] as const) {
    wallReaders(service).put({ id: ids[login], seen_at: ago(6 * HOUR_MS) });
    await openIdeabox(service, ids[login]);
  }

  const saved = openSaved(service, ids.anna);
  for (const [i, content] of NOTES.entries()) {
    // Counting down makes the first note the oldest: three notes would be 60, 40 and 20 hours old.
    write(service, saved, ids.anna, (NOTES.length - i) * 20 * HOUR_MS, { content });
  }
  keepAndHang(service, ids);
  keepApart(service, ids);
  fillPets(service, ids);
  leavePhone(service, ids.anna);
  knock(service, ids);
  await greet(service, ids);
  await plant(service, ids);
  // Stays behind the steps above, because it searches the store for an image that Anna has saved
  // and changes profiles that settlePeople has written.
  await fillCommunity(service, ids, shelf);
}

/** For tests of channels and the Wall. */
export async function fillFeeds(service: Service): Promise<void> {
  const ids = await settlePeople(service);
  const publisher = new Publisher(service, ids, new Shelf(service, ids));
  // The callback lends out openSampleChannel with the ids and the publisher already filled in, so
  // long feeds open their channels the same way as the sample does.
  await fillLongFeeds(service, ids, publisher, (channel) =>
    openSampleChannel(service, ids, publisher, channel),
  );
}

/**
 * Opens the channel in the ordinary way, then overwrites its record with a past and with readers,
 * and publishes the posts last. There must be at least one post, and the first has to be the
 * oldest, because the channel's age is taken from it: a first post of 20 hours ago gives a channel
 * of 21.
 */
async function openSampleChannel(
  service: Service,
  ids: Record<Login, string>,
  publisher: Publisher,
  { owner, readers, posts, picture, signed, silent, ...fields }: SampleChannel,
): Promise<Room> {
  const opened = openChannel(service, ids[owner], { ...fields, sign_posts: signed === true });
  // Owner and readers alike have read up to twelve hours ago, so younger posts lie beyond their
  // marks. An owner who is also listed as a reader still gets one entry.
  const members = Object.fromEntries(
    [owner, ...readers].map((login) => [ids[login], { read_at: ago(12 * HOUR_MS) }]),
  );
  // put stores a whole record, so what openChannel returned is spread in first, and its channel
  // part once more inside; otherwise settings such as sign_posts would be lost.
  const room = rooms(service).put({
    ...opened,
    members,
    created_at: ago((posts[0]!.hoursAgo + 1) * HOUR_MS),
    avatar_url: await publisher.picture(owner, picture),
    channel: { ...opened.channel!, comments_enabled: !silent },
  });
  // One after another, so the posts are stored in the order of the list. The room passed on is the
  // rewritten one.
  for (const sample of posts) await publisher.publish(room, sample.by ?? owner, sample);
  return room;
}

/**
 * Finds or creates an account for each entry of PEOPLE and dresses it with portrait, profile and
 * times. An account that exists keeps its id and password, so those made beforehand can still sign
 * in.
 */
async function settlePeople(service: Service): Promise<Record<Login, string>> {
  const ids = {} as Record<Login, string>;
  const people: Array<[Login, SamplePerson]> = Object.entries(PEOPLE) as Array<[Login, SamplePerson]>;
  for (const [login, { look, ...profile }] of people) {
    // Counts only for a new account. Whoever isn't among FRIENDS gets a random password that is
    // kept nowhere, so nobody can sign in as them.
    const password = FRIENDS.find((friend) => friend.login === login)?.password ?? randomUUID();
    const account =
      accountsOf(service).find((known) => known.login === login) ??
      (await createAccount(service, { login, password, acceptsTerms: true }));
    ids[login] = account.id;
    // Somebody without a look gets no file, and the spread below then leaves avatar_url alone.
    const portrait =
      look &&
      (await service.files.save({ owner: account.id, name: `${login}.svg`, open: true }, [
        Buffer.from(drawPortrait(look)),
      ]));
    // The person is already in ids here, so the first was last seen 17 minutes ago, the second 24,
    // and so on. is_admin is written for everybody, which leaves Boris as the only one.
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

/**
 * The bell has to stay first, because fillSample picks it by its place.
 */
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
    // Keeps the order of SOUNDS in the result, which the caller relies on.
    sounds.push(soundsOf(service).put({ id: randomUUID(), slug, name, url, caf_url: null, updated_at }));
  }
  return sounds;
}

/** A group that has shown each other photos for four months. */
async function hangPhotos(service: Service, ids: Record<Login, string>, shelf: Shelf): Promise<void> {
  const photos = clubPhotos();
  // The photos are sorted, so the first gives the age of the group, one hour more than its own.
  // Members have read up to now, and the old photos don't count as new.
  const room = createRoom(service, {
    kind: "group",
    name: "Фотоклуб «Резкость»",
    creator: ids[CLUB[0]!],
    members: Object.fromEntries(CLUB.map((login) => [ids[login], { read_at: service.now() }])),
    created_at: new Date(photos[0]!.at - HOUR_MS).toISOString(),
    pet_limit: 3,
  });
  // Goes from oldest to newest, as stored messages are expected to be in order of time. write
  // wants an age and not a moment, hence the subtraction.
  for (const { at, author, number, text, reaction } of photos) {
    const body = { content: text, ...(await shelf.photo(author, number)) };
    const message = write(service, room, ids[author], Date.now() - at, body);
    if (!reaction) continue;
    // One to three people react, and the author isn't among them. Photo number 7 is Anna's and
    // gives 1 + 7 % 3 = 2, so Katya and Lena.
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
  // A block works in one direction and its id says which, so the reverse pair would be a record of
  // its own.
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
  // The session has to be opened before it can be aged: this moves its last use two days back.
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
  // The invitation carries a real public key on this curve. The private half isn't stored, and
  // responder_pub stays null while the chat is pending.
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
  // The same three logins that get an idea box and a mark on the Wall.
  for (const login of ["anna", "boris", "mina"] as const) {
    await tellNews(service, ids[login], welcome, ago(9 * 24 * HOUR_MS));
  }
}

/** A bot that asks Anna something. */
async function plant(service: Service, ids: Record<Login, string>): Promise<void> {
  // The service's address is read now and becomes part of the stored link.
  const bot = await botAccount(service, "ovk-garden", {
    username: "Садовник",
    bio: "Помогу договориться, что где растёт",
    aura_color: "#6ab04c",
    webapp_url: `${service.address()}/apps/garden/`,
    webapp_title: "Мой сад",
  });
  // This bot merely exists; no chat is opened with it here.
  await botAccount(service, "ovk-weather", {
    username: "Синоптик",
    bio: "Скажу, брать ли зонт",
    aura_color: "#4a90d9",
    webapp_url: `${service.address()}/apps/weather/`,
  });
  const created_at = ago(6 * 24 * HOUR_MS);
  // Anna has read up to now, so the bot's question of six days ago isn't new to her.
  const members = { [ids.anna]: { read_at: service.now() }, [bot.id]: {} };
  const room = createRoom(service, { kind: "direct", creator: ids.anna, members, created_at });
  // Nothing is written to the room before this, which makes the question its first message.
  askVote(service, room, bot.id, created_at);
}
