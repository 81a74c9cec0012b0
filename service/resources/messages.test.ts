/*
 * Plays conversations between people from meet() against the message endpoints and the live
 * frames. Guests act through HTTP calls or sendFrame, and the outcome is checked in the replies,
 * in the events their devices receive and in later syncs. Reading events empties a device's queue,
 * so many tests do that first and then expect exactly what the next steps cause. Each sync returns
 * a `now` that a later one takes as `since`, so the moment a cursor is fetched decides which
 * changes it will report.
 */
import { describe, expect, it } from "vitest";
import type { Message } from "@/server/api/records";
import { meet } from "./chat-people";

describe("a new message", () => {
  it("reaches every member once, and the sender too", async () => {
    const [anna, mark, olga] = await meet("anna", "mark", "olga");
    const id = await anna.openDirect(mark);
    const phone = await anna.onAnotherDevice();
    // Opening the chat may have queued events of its own, which would spoil the exact lists below.
    for (const guest of [anna, mark]) await guest.events();
    // A reply to an unknown id still goes out, as an ordinary message whose `reply_to` is null.
    const sent = await anna.write(id, "Привет", { reply_to_id: "nothing" });
    expect(sent).toMatchObject({ chat: id, sender: { id: anna.id, username: "anna" }, reply_to: null });
    // another tab of the sender's own device has to hear of it as well
    for (const device of [mark, phone, anna]) {
      // toMatchObject compares the length of arrays too, so an event delivered twice would fail
      // here.
      expect(await device.events()).toMatchObject([
        {
          type: "new_message",
          chat_id: id,
          chat_kind: "direct",
          message: { id: sent.id, content: "Привет" },
        },
      ]);
    }
    // Olga isn't in the chat, and her queue was not emptied before: nothing has reached her at
    // all.
    expect(await olga.types()).toEqual([]);
  });

  it("counts as unread for the others until they read it, and the sender sees that", async () => {
    const [anna, mark] = await meet("anna", "mark");
    const id = await anna.openDirect(mark);
    const first = await anna.write(id, "Раз");
    await anna.write(id, "Два");
    // Chats without a mention get no entry, so the second map is empty instead of holding false.
    const counts = { unread_by_chat: { [id]: 2 }, mention_by_chat: {} };
    expect(await mark.call("GET", "/messages/unread_count/")).toEqual(counts);
    // looking at the messages is not reading them
    await mark.read(id);
    expect(await mark.chat(id)).toMatchObject({ unread_count: 2 });
    expect(await anna.call("GET", "/messages/unread_count/")).toMatchObject({ unread_by_chat: {} });

    // Taken before anything is marked as read, so that both marks count as changes after this
    // cursor.
    const cursor = (await anna.call("GET", `/messages/sync/?chat=${id}`)).now;
    const phone = await mark.onAnotherDevice();
    await mark.call("POST", `/messages/${first.id}/mark_as_read/`);
    // Marking the first of two messages leaves the later one unread: 2 becomes 1.
    expect((await mark.chat(id))?.unread_count).toBe(1);
    // Drops the events of the first mark from this device only; the phone keeps them in its queue
    // for the comparison below.
    await mark.events();
    await mark.call("POST", "/messages/mark_chat_as_read/", { chat_id: id });
    // The repeat finds nothing left to read and must stay silent, or the lists below would grow by
    // another pair.
    await mark.call("POST", "/messages/mark_chat_as_read/", { chat_id: id });
    expect(await mark.types()).toEqual(["read", "chat_changed"]);
    // One pair comes from mark_as_read and one from the first mark_chat_as_read. The phone's queue
    // wasn't emptied in between, so it shows both.
    expect(await phone.types()).toEqual(["read", "chat_changed", "read", "chat_changed"]);
    // The sender hears of each step once. The first event carries the creation time of the message
    // that was read, not the moment of reading.
    expect(await anna.events("read")).toMatchObject([
      { chat_id: id, reader_id: mark.id, read_at: first.created_at },
      { chat_id: id, reader_id: mark.id },
    ]);
    expect((await anna.chat(id))?.last_message?.read).toBe(true);
    // a device that missed the event finds the marks in its next sync
    const { messages } = await anna.call("GET", `/messages/sync/?chat=${id}&since=${cursor}`);
    // Neither text has changed since the cursor, but a new read mark is enough to bring a message
    // into the sync.
    expect(messages.map(({ read_by }: Message) => read_by?.[0]?.id)).toEqual([mark.id, mark.id]);
  });

  it("says when somebody is mentioned or answered", async () => {
    const [anna, mark, olga] = await meet("anna", "mark", "mark twain");
    const id = await anna.openGroup(mark, olga);
    const hasMention = async (who: typeof anna) => (await who.chat(id))?.unread_mention;
    const { mentions } = await anna.write(id, "Спроси @Mark Twain, не a@mark");
    expect(mentions).toEqual([{ offset: 7, length: 11, id: olga.id }]);
    expect([await hasMention(mark), await hasMention(olga)]).toEqual([false, true]);
    const question = await mark.write(id, "Кто едет?");
    // An answer counts as a mention for the author of the question, though no name is written in
    // it.
    await anna.write(id, "Я", { reply_to_id: question.id, reply_quote: "едет" });
    expect(await hasMention(mark)).toBe(true);
    const { messages } = await mark.call("GET", `/messages/sync/?chat=${id}`);
    // The preview shows the answered message, while the quote keeps just the part that was picked
    // from it.
    expect(messages.at(-1).reply_to).toEqual({
      id: question.id,
      sender_username: "mark",
      preview: "Кто едет?",
      quote: "едет",
    });
  });

  it("is stored once however often it is sent, and only its sender learns what they called it", async () => {
    const [anna, mark] = await meet("anna", "mark");
    const id = await anna.openDirect(mark);
    const phone = await anna.onAnotherDevice();
    await mark.events();
    const first = await anna.write(id, "Привет", { client_id: "1" });
    // The same `client_id` from the same sender returns the stored message, equal in every field,
    // instead of writing a second one.
    expect(await anna.write(id, "Привет", { client_id: "1" })).toEqual(first);
    // another person's, and another message's
    const others = [await mark.write(id, "Привет", { client_id: "1" }), await anna.write(id, "Привет")];
    // Four more or less equal writes after all leave three messages: anna's repeat adds none,
    // mark's "1" is separate because the id counts per sender, and a message without an id is
    // always new.
    const ids = new Set([first, ...others].map((message) => message.id));
    expect([ids.size, (await mark.read(id)).length]).toEqual([3, 3]);

    // Looks in both places where a name could slip out, the sync and the new_message event.
    const namesSeenBy = async (who: typeof anna) => {
      const { messages } = await who.call("GET", `/messages/sync/?chat=${id}`);
      const heard = (await who.events("new_message")).map(({ message }) => message as Message);
      return [messages[0].client_id, heard.find((message) => message.id === first.id)?.client_id];
    };
    // The sender's other device learns the name as well, so it can match the message too.
    expect(await namesSeenBy(phone)).toEqual(["1", "1"]);
    // Mark has used "1" himself, yet he isn't told that anna's message bears the same name.
    expect(await namesSeenBy(mark)).toEqual([undefined, undefined]);

    await anna.call("POST", `/messages/${first.id}/remove/`, { scope: "all" });
    // Once the message is removed for all, its `client_id` no longer leads to it, and the same
    // request writes a new message.
    expect((await anna.write(id, "Привет", { client_id: "1" })).id).not.toBe(first.id);
  });

  it("is refused when it is empty, from outside, or brings a stranger's file", async () => {
    const [anna, mark, olga] = await meet("anna", "mark", "olga");
    const id = await anna.openDirect(mark);
    const form = new FormData();
    // Uploaded by olga and not yet sent to anybody, so neither anna nor mark has a claim to it.
    form.set("file", new File(["Секрет"], "письмо.txt"));
    const { file_url } = await olga.call("POST", "/upload/", form);
    const send = (who: typeof anna, body: object) => who.refusal("POST", "/messages/", { chat: id, ...body });
    expect(await send(anna, { content: "  " })).toBe(400);
    // Unlike the unknown id in the first test, which was dropped quietly, this one makes the whole
    // message fail.
    expect(await send(anna, { content: "Да", reply_to_id: "pending-1" })).toBe(400);
    // A chat one isn't in answers 404, as if it didn't exist, while faulty content gets 400.
    expect(await send(olga, { content: "Привет" })).toBe(404);
    expect(await send(anna, { file_url })).toBe(400);
    expect(await send(anna, { file_url: "https://elsewhere.invalid/a.png" })).toBe(400);

    const own = await olga.openDirect(anna);
    // Olga may send her own file. The reply maps its storage address to a signed one, which the
    // plain fetch below opens without any login.
    const { signed } = await olga.call("POST", "/messages/", {
      chat: own,
      file_url,
      file_name: "письмо.txt",
    });
    expect(await (await fetch(signed[file_url])).text()).toBe("Секрет");
    const key = file_url.replace("s3://", "");
    // Anna can have the key signed now because a message in her chat with olga holds the file;
    // mark shares no chat with that message.
    await anna.call("GET", `/media/sign/?key=${key}`);
    expect(await mark.refusal("GET", `/media/sign/?key=${key}`)).toBeGreaterThanOrEqual(403);
  });
});

describe("a changed message", () => {
  it("is found by the next sync, and lists refresh without a notification", async () => {
    const [anna, mark] = await meet("anna", "mark");
    const id = await anna.openDirect(mark);
    // Each write is awaited before the next begins, so their order is fixed; the checks of
    // `deleted` and of the last message rely on it.
    const [kept, gone, hidden] = [
      await anna.write(id, "Превет"),
      await anna.write(id, "Лишнее"),
      await anna.write(id, "Не для меня"),
    ];
    const cursor = (await mark.call("GET", `/messages/sync/?chat=${id}`)).now;
    await mark.events();
    // Mark can see the message, so the answer is 403 and not the 404 of a chat he isn't in.
    expect(await mark.refusal("POST", `/messages/${kept.id}/edit/`, { content: "!" })).toBe(403);
    expect(await mark.refusal("POST", `/messages/${kept.id}/remove/`, { scope: "all" })).toBe(403);

    await anna.call("POST", `/messages/${kept.id}/edit/`, { content: "Привет", entities: [] });
    await anna.call("POST", `/messages/${gone.id}/remove/`, { scope: "all" });
    await mark.call("POST", `/messages/${hidden.id}/remove/`, { scope: "me" });
    // One bare event for each of the three changes. They have no `message` field, unlike the event
    // of a really new message, so there is nothing to notify about.
    expect(await mark.events()).toEqual(Array(3).fill({ type: "new_message", chat_id: id }));

    const changes = await mark.call("GET", `/messages/sync/?chat=${id}&since=${cursor}`);
    expect(changes.messages).toMatchObject([{ id: kept.id, content: "Привет", is_edited: true }]);
    // For mark, a message he removed only for himself is as deleted as one that anna removed for
    // all.
    expect(changes.deleted).toEqual([gone.id, hidden.id]);
    expect(await anna.read(id)).toEqual(["Привет", "Не для меня"]);
    // With the third message hidden from him and the second gone, the edited first one is the last
    // that mark can see.
    expect((await mark.chat(id))?.last_message?.text).toBe("Привет");
    expect(changes.now > cursor).toBe(true);
  });

  it("carries everybody's reactions, and each sees their own", async () => {
    const [anna, mark] = await meet("anna", "mark");
    const id = await anna.openDirect(mark);
    const { id: message } = await anna.write(id, "Сдал экзамен!");
    await mark.events();
    const react = (who: typeof anna, emoji: string) =>
      who.call("POST", `/messages/${message}/react/`, { emoji });
    await react(anna, "🎉");
    expect(await react(mark, "🎉")).toEqual({ reactions: [{ emoji: "🎉", count: 2, mine: true }] });
    // The same emoji a second time takes one's own reaction back: the count falls from 2 to 1 and
    // `mine` turns false.
    expect(await react(anna, "🎉")).toEqual({ reactions: [{ emoji: "🎉", count: 1, mine: false }] });
    // The event names the users instead of `mine`, which would differ from one receiver to the
    // next.
    expect((await mark.events("reaction")).at(-1)).toMatchObject({
      chat_id: id,
      message_id: message,
      reactions: [{ emoji: "🎉", count: 1, users: [mark.id] }],
    });
    // Text that isn't an emoji is refused and not stored as a reaction.
    expect(await anna.refusal("POST", `/messages/${message}/react/`, { emoji: "<b>" })).toBe(400);
  });

  it("can be pinned above the chat until it is deleted", async () => {
    const [anna, mark] = await meet("anna", "mark");
    const id = await anna.openDirect(mark);
    const message = await anna.write(id, "Код от подъезда 12");
    // Mark pins a message that anna wrote: in a direct chat one needn't be the author.
    const { pinned_message } = await mark.call("POST", `/messages/${message.id}/pin/`, { pin: true });
    expect(pinned_message).toEqual({
      id: message.id,
      sender_username: "anna",
      preview: "Код от подъезда 12",
    });
    expect((await anna.call("GET", `/chats/${id}/`)).pinned_message).toEqual(pinned_message);
    await anna.call("POST", `/messages/${message.id}/remove/`, { scope: "all" });
    // Removing the message for all clears the pin too, so no preview of a deleted text stays above
    // the chat.
    expect((await anna.call("GET", `/chats/${id}/`)).pinned_message).toBeNull();
  });
});

it("forwards in order and names who wrote first", async () => {
  const [anna, mark, olga] = await meet("anna", "mark", "olga");
  const source = await anna.openDirect(mark);
  const target = await mark.openDirect(olga);
  const ids = [(await anna.write(source, "Раз")).id, (await mark.write(source, "Два")).id];
  await mark.call("POST", "/messages/forward_many/", { message_ids: ids, chat_id: target });
  const { messages } = await olga.call("GET", `/messages/sync/?chat=${target}`);
  // Mark becomes the sender of both copies, while `forwarded_from` keeps the first author, even
  // where that is mark himself.
  expect(messages).toMatchObject([
    { content: "Раз", sender: { id: mark.id }, forwarded_from: { id: anna.id, username: "anna" } },
    { content: "Два", forwarded_from: { id: mark.id } },
  ]);
  // a browser repeats a request by itself when its connection is cut
  const again = { message_ids: ids, chat_id: target, client_id: "1" };
  // The copies made above had no `client_id`, so this request still writes two new ones.
  const first = await mark.call("POST", "/messages/forward_many/", again);
  expect(await mark.call("POST", "/messages/forward_many/", again)).toEqual(first);
  // Two messages per request, and the repeat adds none: 2 copies from the first forwarding and 2
  // from the second make 4.
  expect([first.messages.length, (await mark.read(target)).length]).toEqual([ids.length, 2 * ids.length]);
  // neither from a chat one isn't in, nor into one
  expect(await olga.refusal("POST", `/messages/${ids[0]}/forward/`, { chat_id: target })).toBe(404);
  expect(await mark.refusal("POST", `/messages/${ids[0]}/forward/`, { chat_id: "other" })).toBe(404);
});

it("pages through a long chat in both directions", async () => {
  const [anna, mark] = await meet("anna", "mark");
  const id = await anna.openDirect(mark);
  const sent: Message[] = [];
  // The contents "0" to "8" follow the order of sending, so a page can be read as a string of
  // digits.
  for (let n = 0; n < 9; n++) sent.push(await anna.write(id, String(n)));
  const page = async (query: string) => {
    const { messages, has_more, has_newer } = await mark.call("GET", `/messages/sync/?chat=${id}${query}`);
    return [messages.map(({ content }: Message) => content).join(""), has_more, has_newer];
  };
  expect(await page("&limit=3")).toEqual(["678", true, false]);
  // `before` leaves out the message at that time: four older than "4" are "0" to "3", with nothing
  // earlier left.
  expect(await page(`&limit=4&before=${sent[4]!.created_at}`)).toEqual(["0123", false, true]);
  expect(await page(`&limit=4&before=${sent[6]!.created_at}`)).toEqual(["2345", true, true]);
  expect(await page(`&limit=4&after=${sent[4]!.created_at}`)).toEqual(["5678", true, false]);
  // `around` takes an id, not a time. Four places give two older messages, the message itself and
  // one newer.
  expect(await page(`&limit=4&around=${sent[4]!.id}`)).toEqual(["2345", true, true]);
  // An unknown id yields an empty page instead of an error.
  expect(await page("&around=nothing")).toEqual(["", false, false]);
});

it("finds text in the user's chats only, newest first, page by page", async () => {
  const [anna, mark, olga] = await meet("anna", "mark", "olga");
  const id = await anna.openDirect(mark);
  for (let n = 0; n < 22; n++) await anna.write(id, `Рецепт ${n}`);
  const search = (who: typeof anna, query: string) => who.call("GET", `/messages/search/?q=${query}`);
  // The query is in capitals while the texts aren't, so case has to be ignored.
  const first = await search(mark, "РЕЦЕПТ");
  expect(first).toMatchObject({ has_more: true, items: { length: 20 } });
  expect(first.items[0]).toMatchObject({
    text: "Рецепт 21",
    chat: { id, kind: "direct", title: "anna", peer_id: anna.id },
    sender: { username: "anna" },
  });
  // Of 22 messages the first page holds 21 down to 2. Its oldest time serves as `before`, which
  // leaves 1 and 0.
  const next = await search(mark, `рецепт&before=${first.items.at(-1).created_at}`);
  expect(next.items.map(({ text }: { text: string }) => text)).toEqual(["Рецепт 1", "Рецепт 0"]);
  expect(await search(olga, "рецепт")).toEqual({ items: [], has_more: false });
  // Each text contains this letter, but a query of a single one finds nothing, and without an
  // error.
  expect(await search(mark, "р")).toEqual({ items: [], has_more: false });
});

describe("what people see of each other at once", () => {
  it("is presence, among those who share a chat and unless hidden", async () => {
    const [anna, mark, olga] = await meet("anna", "mark", "olga");
    const id = await anna.openDirect(mark);
    await mark.events();
    anna.sendFrame({ type: "active", active: true, device: "anna-1" });
    expect(await mark.event("presence")).toEqual({ type: "presence", profile_id: anna.id, online: true });
    const isOnline = async () =>
      (await mark.chat(id))?.participants?.find((person) => person.id === anna.id)?.is_online;
    expect(await isOnline()).toBe(true);
    await anna.call("PATCH", `/profiles/${anna.id}/`, { hide_online: true });
    // Anna is still active; hiding alone makes her look offline to mark.
    expect(await isOnline()).toBe(false);
    // Hiding sends a last `online: false`, or mark's screen would go on showing her as present.
    expect(await mark.events("presence")).toMatchObject([{ online: true }, { online: false }]);
    anna.sendFrame({ type: "active", active: false, device: "anna-1" });
    // The frame was sent without waiting, so anna's own events are awaited before silence is
    // checked on the others.
    await anna.events();
    expect([await mark.types(), await olga.types()]).toEqual([[], []]);
  });

  it("is typing and roaring, never on the sender's own devices", async () => {
    const [anna, mark, olga] = await meet("anna", "mark", "olga");
    const id = await anna.openGroup(mark, olga);
    const phone = await anna.onAnotherDevice();
    await olga.call("PATCH", `/profiles/${olga.id}/`, { rov_enabled: false });
    for (const guest of [anna, mark, olga]) await guest.events();
    // the frame claims to be somebody else's
    anna.sendFrame({ type: "activity", chat: id, kind: "typing", user_id: mark.id });
    anna.sendFrame({ type: "rov", chat: id, on: true });
    await anna.events();
    // The `user_id` is anna's although the frame named mark: it comes from the connection, not
    // from what the frame says.
    const typing = { type: "activity", chat_id: id, user_id: anna.id, username: "anna", kind: "typing" };
    expect(await mark.events()).toEqual([typing, { type: "rov", on: true, from_username: "anna" }]);
    // Switching `rov_enabled` off holds back only that event; olga still sees who is typing.
    expect(await olga.events()).toEqual([typing]);
    expect(await phone.events()).toEqual([]);
  });

  it("is nothing from a chat that the sender isn't in", async () => {
    const [anna, mark, olga] = await meet("anna", "mark", "olga");
    const id = await anna.openDirect(mark);
    await mark.events();
    olga.sendFrame({ type: "activity", chat: id, kind: "typing" });
    olga.sendFrame({ type: "rov", chat: id, on: true });
    await olga.events();
    expect(await mark.events()).toEqual([]);
  });
});

it("sorts what was sent into a gallery", async () => {
  const [anna, mark] = await meet("anna", "mark");
  const id = await anna.openDirect(mark);
  // The files contain nothing but their names, so the extension has to decide the kind, in
  // capitals as well.
  for (const name of ["кот.JPG", "песня.mp3", "смета.pdf", "второй кот.png"]) {
    const form = new FormData();
    form.set("file", new File([name], name));
    const { file_url } = await anna.call("POST", "/upload/", form);
    await anna.call("POST", "/messages/", { chat: id, file_url, file_name: name });
  }
  const photos = await mark.call("GET", `/messages/media/?chat=${id}&type=photo`);
  // The counts cover all kinds even though only photos were asked for.
  expect(photos).toMatchObject({ counts: { photo: 2, music: 1, file: 1 }, has_more: false });
  expect(photos.results.map((row: Message) => row.file_name)).toEqual(["второй кот.png", "кот.JPG"]);
});

it("translates for those who asked, and single messages on demand", async () => {
  const [anna, mina] = await meet("anna", "mina");
  await mina.call("PATCH", `/profiles/${mina.id}/`, { language: "ko" });
  const id = await anna.openDirect(mina);
  // Written before mina asks for translations, so it has none, and switching them on later doesn't
  // add any.
  const plain = await anna.write(id, "Привет");
  expect(plain.translations).toEqual({});
  expect(await mina.call("PATCH", `/chats/${id}/translate/`, { translate_in: true })).toMatchObject({
    available: true,
    my_language: "ko",
    peer_language: "ru",
    translate_in: true,
  });
  expect((await anna.write(id, "Спасибо")).translations).toEqual({ ko: expect.stringContaining("고마워") });
  // Only English is expected afterwards: a translation on demand brings the language asked for,
  // not mina's Korean as well.
  const asked = await mina.call("POST", `/messages/${plain.id}/translate/`, { to: "en" });
  expect(asked.translations).toEqual({ en: expect.stringContaining("Hello") });
});

it("has a box for ideas whose button leads to their board", async () => {
  const [anna] = await meet("anna");
  // Both requests start together, when no box exists yet, and still have to end up with the same
  // one.
  const [box, again] = await Promise.all([anna.call("GET", "/ideabox/"), anna.call("GET", "/ideabox/")]);
  expect(again.id).toBe(box.id);
  expect(box.participants).toContainEqual(expect.objectContaining({ is_bot: true }));
  const { messages } = await anna.call("GET", `/messages/sync/?chat=${box.id}`);
  const [[button]] = messages[0].buttons;
  const press = (data: string) => anna.ask("POST", `/messages/${messages[0].id}/press/`, { data });
  expect((await press(button.data)).body).toEqual({ open: "/profile/ideas" });
  // Data that belongs to no button is refused and opens nothing.
  expect((await press("other")).status).toBe(400);
});
