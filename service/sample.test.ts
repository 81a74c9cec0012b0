/*
 * Runs the service on its sample and bench data and looks at it as signed-in people do, through
 * requests and pushed events. Each test starts a service of its own and resets it to a named data
 * set before anybody signs in, since the accounts and chats come from that reset. signIn turns a
 * login into a connected Guest, and the tests read, press and write through that guest. Where a
 * guest's view isn't enough, as with the times of photos or ten thousand messages, the store is
 * read directly.
 */
import { expect, it } from "vitest";
import type { Message } from "@/server/api/records";
import { FRIENDS, SAMPLE_ACCOUNTS } from "./index";
import { Guest } from "./resources/chat-people";
import { startVisits } from "./sample/visits";
import { startTestService, type TestService } from "./test-service";

/**
 * Tokens come first, because the profile request needs the access token and the Guest needs the id
 * from the profile. The login doubles as the device id. The connection is awaited before the guest
 * is handed out, so a test can wait for events straight away.
 */
async function signIn(at: TestService, login: string, password: string): Promise<Guest> {
  const tokens = (await at.send("POST", "/token/", { username: login, password, device_id: login })).body;
  const { id } = (await at.send("GET", "/profiles/current/", undefined, tokens.access)).body;
  const guest = new Guest(at, { id, login, device: login, ...tokens });
  await guest.connect();
  return guest;
}

it("gives everybody who can sign in a list worth looking at, and nothing from the future", async () => {
  const at = await startTestService();
  await at.service.reset("sample");
  for (const { login, password } of SAMPLE_ACCOUNTS) {
    const guest = await signIn(at, login, password);
    const chats = await guest.chats();
    expect(chats.length).toBeGreaterThan(3);
    for (const { participants, kind, last_message_at } of chats) {
      // In any kind but a channel the reader must be among the participants, and a missing list
      // fails too.
      if (kind !== "channel") expect(participants?.map(({ id }) => id)).toContain(guest.id);
      // ISO times in UTC sort as text, so comparing strings is enough to find a chat dated later
      // than now.
      expect((last_message_at ?? "") < new Date().toISOString()).toBe(true);
    }
    const partners = chats
      .filter(({ kind }) => kind === "direct")
      .map(({ participants }) => participants?.find(({ id }) => id !== guest.id)?.id);
    // A Set drops repeated values and keeps the order, so the lists agree only if nobody has two
    // direct chats with the same person.
    expect(partners).toEqual([...new Set(partners)]);
  }
  // a call of six can be shown
  const callers = [...SAMPLE_ACCOUNTS, ...FRIENDS];
  for (const { login, password } of FRIENDS) {
    const groups = (await (await signIn(at, login, password)).chats()).filter(({ kind }) => kind === "group");
    // The number must match exactly: a larger group would not pass for the one that holds
    // everybody who can sign in.
    expect(groups.map(({ participants }) => participants?.length)).toContain(callers.length);
  }
  const anna = await signIn(at, "anna", "anna-demo");
  const chats = await anna.chats();
  const kinds = new Set(chats.map(({ kind }) => kind));
  // Sets are compared both ways, so a kind that is missing fails and so does one that is new.
  expect(kinds).toEqual(new Set(["direct", "group", "channel", "saved", "secret", "system", "ideabox"]));
  expect(chats).toContainEqual(expect.objectContaining({ unread_mention: true, unread_count: 4 }));
  for (const mark of ["muted", "pinned_at", "pending_for"] as const) {
    expect(chats.some((chat) => chat[mark])).toBe(true);
  }
  // fillSample puts Anna's mark on the Wall six hours back, which leaves the younger posts to be
  // counted.
  expect((await anna.call("GET", "/wall/")).new_count).toBeGreaterThan(0);

  // what people say can be read, a moment later and only where it isn't long
  const talkWith = (name: string) =>
    chats.find(
      ({ kind, participants }) =>
        kind === "direct" && participants?.some(({ username }) => username === name),
    )!;
  // Asks the service afresh on each call, so the second look at a voice message shows what
  // transcription has changed.
  const messagesWith = async (name: string): Promise<Message[]> =>
    (await anna.call("GET", `/messages/sync/?chat=${talkWith(name).id}`)).messages;
  const voiceFrom = async (name: string) => (await messagesWith(name)).find(({ voice_url }) => voice_url)!;
  const voice = await voiceFrom("Мама");
  // Until somebody asks, the message has no transcript, and not even a key called spoken.
  expect([voice.voice_transcript, "spoken" in voice]).toEqual([undefined, false]);
  // Takes out the events that have come so far; otherwise an older new_message could end the wait
  // below too early.
  await anna.events();
  const asked = await anna.call("POST", `/messages/${voice.id}/transcribe/`);
  // The answer says only that the work has begun. The text is read again after the event that
  // reports the changed message.
  expect(asked.transcript_status).toBe("pending");
  await anna.event("new_message");
  expect((await voiceFrom("Мама")).voice_transcript).toMatch(/^Это ромашки/);
  const long = await voiceFrom("Катя Лисицына");
  expect(long.voice_duration).toBe(75);
  // At 75 seconds this one is too long to transcribe, and the request is turned down.
  expect(await anna.refusal("POST", `/messages/${long.id}/transcribe/`)).toBe(400);

  const [question] = await messagesWith("Садовник");
  const press = (data: string) => anna.call("POST", `/messages/${question!.id}/press/`, { data });
  expect((await press("poppy")).message.content).toContain("Маки: 1");
  // The same choice twice brings an error toast and changes nothing. The press after it moves the
  // vote, so poppies go from 1 back to 0 and asters get 1.
  expect(await press("poppy")).toMatchObject({ toast_kind: "error" });
  expect((await press("aster")).message.content).toContain("Маки: 0 · Астры: 1");
});

it("has people who keep something from each other", async () => {
  const at = await startTestService();
  await at.service.reset("sample");
  const anna = await signIn(at, "anna", "anna-demo");
  const boris = await signIn(at, "boris", "boris-demo");
  const personCalled = async (name: string) =>
    (await anna.call("GET", `/profiles/by-username/${encodeURIComponent(name)}/`)).id;

  const { blocked } = await anna.call("GET", "/blocks/");
  // The arrays must be equally long, so Rita's block of Anna must not show up in Anna's own list.
  expect(blocked).toMatchObject([{ username: "Стас Выгодин" }]);
  const write = (chat: string) => anna.refusal("POST", "/messages/", { chat, content: "Привет" });
  const rita = await personCalled("Рита");
  const withRita = (await anna.chats()).find(({ participants }) =>
    participants?.some(({ id }) => id === rita),
  );
  // Rita has blocked Anna: the chat is still in Anna's list, but writing to it is refused.
  expect(await write(withRita!.id)).toBe(403);

  const kept = `/saved-images/?profile=${await personCalled("Мина")}`;
  // One and the same request counts none of Mina's saved images for Anna and one for Boris.
  expect([(await anna.call("GET", kept)).count, (await boris.call("GET", kept)).count]).toEqual([0, 1]);
  const themesOf = async (who: Guest) =>
    (await who.call("GET", "/themes/")).themes.map(({ name }: { name: string }) => name);
  expect(await themesOf(anna)).toEqual(["Веломастерская"]);
  expect((await themesOf(boris)).sort()).toEqual(["Веломастерская", "Гараж ночью"]);

  // The first device is skipped; the second has to be the phone that leavePhone signed in.
  const [, phone] = (await anna.call("GET", "/account/devices/")).devices;
  expect(phone).toMatchObject({ name: "Android · Pixel 6", current: false });
  // The phone was dated 48 hours back, so 47 leaves an hour to spare.
  expect(Date.now() - Date.parse(phone.last_seen)).toBeGreaterThan(47 * 3_600_000);
  expect((await boris.call("GET", "/profiles/current/")).is_admin).toBe(true);
});

it("has months of photos to look through, one of them from the last minutes of a month", async () => {
  const at = await startTestService();
  await at.service.reset("sample");
  const anna = await signIn(at, "anna", "anna-demo");
  const club = (await anna.chats()).find(({ name }) => name?.startsWith("Фотоклуб"))!;
  const list = await anna.call("GET", `/messages/media/?chat=${club.id}&type=photo`);
  expect(list.counts.photo).toBe(90);
  const messages = at.service.service.store.collection<Message>(`messages/${club.id}`).all();
  const times = messages.map(({ created_at }) => created_at);
  expect(times).toEqual([...times].sort());
  // The first seven characters are year and month. The photos span about 117 days, more than three
  // months can hold, so at least four must occur.
  expect(new Set(times.map((time) => time.slice(0, 7))).size).toBeGreaterThan(3);
  // An hour after 23:30 on the last day of a month it is 00:30 on the first: 31 May becomes 1
  // June.
  const lastEvening = (time: string) => new Date(Date.parse(time) + 3_600_000).getUTCDate() === 1;
  expect(times.filter((time) => time.includes("T23:30:00") && lastEvening(time))).toHaveLength(1);
});

it("makes a thousand chats and one of ten thousand messages", async () => {
  const at = await startTestService();
  await at.service.reset("bench");
  const anna = await signIn(at, "anna", "anna-demo");
  const chats = await anna.chats();
  expect(chats).toHaveLength(1000);
  // The first chat of fillBench ends latest and is the long one. A read stops at its limit of 200,
  // while the store holds the full ten thousand.
  expect(await anna.read(chats[0]!.id, "&limit=200")).toHaveLength(200);
  expect(at.service.service.store.collection(`messages/${chats[0]!.id}`).all()).toHaveLength(10_000);
});

it("has people come and go", async () => {
  const at = await startTestService();
  await at.service.reset("sample");
  const anna = await signIn(at, "anna", "anna-demo");
  const leave = startVisits(at.service);
  expect(await anna.event("presence")).toMatchObject({ online: true });
  // Arrivals are taken out first, so the presence awaited after leave() tells of somebody going.
  await anna.events();
  leave();
  expect(await anna.event("presence")).toMatchObject({ online: false });
});
