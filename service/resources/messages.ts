/*
 * Maps HTTP requests about messages onto the chat functions. Most handlers identify the caller,
 * read the body, look the message up as that user sees it, hand it to the function that does the
 * work and return the caller's own view of the result. Lookups refuse by throwing, so the code
 * after them can count on a message the caller may see. A new message also passes a check for
 * repeats, before the right to write is examined.
 */
import type { UnreadCounts } from "@/server/api/records";
import { editMessage, forward, pinMessage, react, removeMessage } from "../chatting/changing";
import { compose, findSent } from "../chatting/composing";
import { faceOf, profileOf } from "../chatting/people";
import { type Found, findMessage, post, requireWriter } from "../chatting/posting";
import { markRead } from "../chatting/reading";
import { messagesOf, readableRoom, roomsOf } from "../chatting/rooms";
import { seesFile, unreadOf } from "../chatting/sight";
import { messageFor, openChatFor, reactionsFor } from "../chatting/views";
import { type Api, bodyOf, callerOf, Refusal, refuse, type Service, textOf } from "../context";
import { noteStickerSent } from "../stickers";
import { pressIdeaButton } from "./ideabox";
import { noteSpokenIdea } from "./ideas";
import { pressVoteButton } from "./votes";

/**
 * Anything but an array becomes an empty list, and entries that aren't strings are dropped, so a
 * malformed body means no ids.
 */
const textsOf = (value: unknown): string[] =>
  Array.isArray(value) ? (value as unknown[]).filter((entry) => typeof entry === "string") : [];

/** Writing messages and everything one does with a single one. */
export function messages(api: Api, service: Service): void {
  const find = (userId: string, id: string) => findMessage(service, userId, id);
  const show = ({ room, message }: Found, userId: string) => messageFor(service, room, message, userId);

  api.post("/messages/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    const room = readableRoom(service, userId, textOf(body, "chat"));
    // A repeat is answered with the stored message before the right to write is checked, so it
    // succeeds even if that right has since been lost. Nothing is awaited from here until post(),
    // so two equal requests can't both find nothing.
    const known = findSent(service, room, userId, body);
    if (known) return c.json(show({ room, message: known }, userId));
    requireWriter(service, room, userId);
    const draft = compose(service, room, userId, body);
    const message = post(service, room, userId, draft);
    // Reached only for a new message; a repeat has returned above and isn't noted twice.
    if (message.sticker) noteStickerSent(service, userId, message.sticker.id);
    if (room.kind === "ideabox") noteSpokenIdea(service, message);
    return c.json(show({ room, message }, userId), 201);
  });

  api.get("/messages/unread_count/", (c) => {
    const { userId } = callerOf(c);
    const counts: UnreadCounts = { unread_by_chat: {}, mention_by_chat: {} };
    for (const room of roomsOf(service, userId)) {
      const { count, mention } = unreadOf(service, room, userId);
      // Chats with nothing unread are left out, so a missing entry means zero.
      if (count > 0) counts.unread_by_chat[room.id] = count;
      if (mention) counts.mention_by_chat[room.id] = true;
    }
    return c.json(counts);
  });

  api.post("/messages/mark_chat_as_read/", async (c) => {
    const { userId } = callerOf(c);
    const room = readableRoom(service, userId, textOf(await bodyOf(c), "chat_id"));
    return c.json({ read: markRead(service, room, userId) });
  });

  // Turns a refusal into null, so that one vanished message doesn't stop the rest of a list. Other
  // errors are real failures and go on.
  const findOrNot = (userId: string, id: string): Found | null => {
    try {
      return find(userId, id);
    } catch (error) {
      if (error instanceof Refusal) return null;
      throw error;
    }
  };
  api.post("/messages/effects_seen/", async (c) => {
    const { userId } = callerOf(c);
    for (const id of textsOf((await bodyOf(c)).ids)) {
      const found = findOrNot(userId, id);
      const seenBy = found?.message.effect_seen_by ?? [];
      if (found && !seenBy.includes(userId)) {
        // told to nobody: it concerns only what this person's devices play
        messagesOf(service, found.room).put({ ...found.message, effect_seen_by: [...seenBy, userId] });
      }
    }
    return c.json({});
  });

  api.post("/messages/forward_many/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    // All messages are looked up before the first is copied: a single one that can't be found
    // refuses the whole request, and nothing is forwarded.
    const sources = textsOf(body.message_ids).map((id) => find(userId, id));
    const copies = forward(service, userId, sources, body);
    return c.json({ messages: copies.map((copy) => show(copy, userId)) }, 201);
  });

  api.post("/messages/:id/forward/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    // One source gives one copy, hence the assertion below.
    const [copy] = forward(service, userId, [find(userId, c.req.param("id"))], body);
    return c.json(show(copy!, userId), 201);
  });

  api.post("/messages/:id/edit/", async (c) => {
    const { userId } = callerOf(c);
    // The body is awaited before the message is looked up. The other way round, another request
    // could change the message in between, and the edit would start from an outdated one.
    const body = await bodyOf(c);
    return c.json(show(editMessage(service, find(userId, c.req.param("id")), userId, body), userId));
  });

  api.post("/messages/:id/remove/", async (c) => {
    const { userId } = callerOf(c);
    const { scope } = await bodyOf(c);
    removeMessage(service, find(userId, c.req.param("id")), userId, scope);
    return c.json({});
  });

  api.post("/messages/:id/pin/", async (c) => {
    const { userId } = callerOf(c);
    const { pin } = await bodyOf(c);
    // Only an explicit false unpins; a body without `pin` pins.
    const room = pinMessage(service, find(userId, c.req.param("id")), userId, pin !== false);
    return c.json({ pinned_message: openChatFor(service, room, userId).pinned_message });
  });

  api.post("/messages/:id/react/", async (c) => {
    const { userId } = callerOf(c);
    const key = textOf(await bodyOf(c), "emoji");
    const reactions = react(service, find(userId, c.req.param("id")), userId, key);
    return c.json({ reactions: reactionsFor(reactions, userId) });
  });

  api.post("/messages/:id/mark_as_read/", (c) => {
    const { userId } = callerOf(c);
    const { room, message } = find(userId, c.req.param("id"));
    // Messages after this one stay unread, while mark_chat_as_read passes no message and covers
    // the whole chat.
    return c.json({ read: markRead(service, room, userId, message) });
  });

  api.get("/messages/:id/viewers/", (c) => {
    const { message } = find(callerOf(c).userId, c.req.param("id"));
    // whoever hides being online doesn't show when they read either
    const readers = (message.read_by ?? []).filter(
      ({ id }) => id !== message.sender_id && profileOf(service, id)?.hide_online === false,
    );
    // The sender and readers without a profile are missing from `read_by`. Reactions aren't
    // filtered, so whoever hides being online still appears with theirs.
    return c.json({
      read_by: readers.map(({ id, read_at }) => ({ ...faceOf(service, id), read_at })),
      reactions: (message.reactions ?? []).map(({ users, ...reaction }) => ({
        ...reaction,
        users: users.map((id) => faceOf(service, id)),
      })),
    });
  });

  api.post("/messages/:id/press/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    const found = find(userId, c.req.param("id"));
    const data = textOf(body, "data");
    // Votes are tried only if the idea button returns null or undefined; if neither knows the
    // data, the request is refused.
    const reply = pressIdeaButton(found, data) ?? pressVoteButton(service, found, userId, data);
    return c.json(reply ?? refuse(400, "Кнопка больше не работает"));
  });

  // Lets the file service ask whether a user may see a key, which /media/sign/ depends on.
  service.allowMedia((userId, key) => seesFile(service, userId, key));
}
