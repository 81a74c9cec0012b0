/*
 * Holds texts until their time and then posts them under their author's name. One timer serves the
 * whole collection: it is set for the earliest entry, sends what is due when it fires, and is set
 * again. Routes that change the entries call plan afterwards, or the timer would keep to the old
 * earliest time. Sending by the timer and sending by hand share one path, which removes an entry
 * once it has been posted. A refused entry stays with its reason and waits for its author to act.
 */
import { randomUUID } from "node:crypto";
import type { ScheduledMessage, TextEntity } from "@/server/api/records";
import { clientIdOf, compose } from "../chatting/composing";
import { post, requireWriter } from "../chatting/posting";
import { roomOf, rooms } from "../chatting/rooms";
import { messageFor } from "../chatting/views";
import { type Api, bodyOf, callerOf, Refusal, refuse, type Service, textOf } from "../context";

/** Longer waits than this overflow a timer; it looks again in between. */
const LONGEST_WAIT_MS = 3_600_000;
/**
 * LONGEST_WAIT_MS serves as one hour here, making 365 days; changing that constant moves this
 * limit too.
 */
const FURTHEST_MS = 365 * 24 * LONGEST_WAIT_MS;
const KINDS = ["direct", "group", "saved"];

/** A text that waits for its time; `error` says why it couldn't go out. */
interface Scheduled {
  id: string;
  chat: string;
  user: string;
  /**
   * ISO time in UTC, as timeOf returns it.
   */
  send_at: string;
  content: string;
  entities: TextEntity[];
  silent: boolean;
  reply_to_id?: string;
  reply_quote?: string;
  /** What its author's client calls it: one that comes twice goes out once. */
  client_id?: string;
  /**
   * While this is set the timer passes the entry over; a new time clears it, and sending by hand
   * works regardless.
   */
  error?: string;
}

export function scheduled(api: Api, service: Service): void {
  const waiting = service.store.collection<Scheduled>("scheduled");
  let timer: NodeJS.Timeout | undefined;

  const view = ({ id, send_at, content, entities, silent, error }: Scheduled): ScheduledMessage => ({
    id,
    send_at,
    content,
    entities,
    silent,
    ...(error && { error }),
  });

  /** Sends it as if its author pressed the button now. */
  const send = (entry: Scheduled) => {
    // Room and right to write are looked up again, since both may have changed since the text was
    // put aside. A refusal at this point leaves the entry where it is.
    const room = roomOf(service, entry.user, entry.chat);
    requireWriter(service, room, entry.user);
    const message = post(service, room, entry.user, compose(service, room, entry.user, { ...entry }));
    // Comes after the post, so a text that was refused isn't lost.
    waiting.remove(entry.id);
    return messageFor(service, room, message, entry.user);
  };

  const sendDue = () => {
    const now = Date.now();
    for (const entry of waiting.filter(({ error, send_at }) => !error && Date.parse(send_at) <= now)) {
      try {
        send(entry);
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        // If the room still exists, the reason is kept for the author to read there. If it is
        // gone, the entry could no longer be listed, so it is dropped.
        if (rooms(service).get(entry.chat)) waiting.patch(entry.id, { error: String(error.body.error) });
        else waiting.remove(entry.id);
      }
    }
    plan();
  };

  // Replaces the timer with one for the earliest entry that hasn't failed, or leaves none. For an
  // entry due in 3 hours the wait of 10,800,000 ms is cut to 3,600,000; sendDue then finds nothing
  // due and plans again, until the rest fits.
  const plan = () => {
    clearTimeout(timer);
    const times = waiting.filter(({ error }) => !error).map(({ send_at }) => Date.parse(send_at));
    if (times.length === 0) return;
    // An overdue entry gives a negative difference, which becomes 0 and fires as soon as possible.
    const wait = Math.max(0, Math.min(...times) - Date.now());
    timer = setTimeout(sendDue, Math.min(wait, LONGEST_WAIT_MS));
    // A waiting text alone doesn't keep the process running.
    timer.unref();
  };

  const timeOf = (body: Record<string, unknown>): string => {
    const time = Date.parse(textOf(body, "send_at"));
    const ahead = time - Date.now();
    // written so that "not a number" is refused as well
    if (!(ahead > 0 && ahead < FURTHEST_MS)) refuse(400, "Выберите время в будущем, не дальше года");
    // Whatever form of date the client sent, one form is stored.
    return new Date(time).toISOString();
  };

  // An entry of somebody else gets the same answer as one that doesn't exist.
  const own = (userId: string, id: string): Scheduled => {
    const entry = waiting.get(id);
    return entry?.user === userId ? entry : refuse(404, "Это сообщение уже отправлено или удалено");
  };

  api.get("/scheduled/", (c) => {
    const { userId } = callerOf(c);
    const room = roomOf(service, userId, c.req.query("chat") ?? "");
    const list = waiting
      .filter(({ chat, user }) => chat === room.id && user === userId)
      .sort((a, b) => Date.parse(a.send_at) - Date.parse(b.send_at));
    return c.json({ scheduled: list.map(view) });
  });

  api.post("/scheduled/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    const room = roomOf(service, userId, textOf(body, "chat"));
    const client_id = clientIdOf(service, body);
    const known = waiting.find((entry) => entry.user === userId && entry.client_id === client_id);
    // The test of client_id is needed: without one, undefined equals undefined and the search
    // would hit any entry of this user that has none either.
    if (client_id && known) return c.json(view(known));
    if (!KINDS.includes(room.kind)) refuse(400, "Здесь нельзя отложить сообщение");
    requireWriter(service, room, userId);
    // refused now rather than at night, when nobody is there to mend it
    const { content, entities } = compose(service, room, userId, body);
    const entry = waiting.put({
      id: randomUUID(),
      chat: room.id,
      user: userId,
      send_at: timeOf(body),
      content: content ?? "",
      entities: entities ?? [],
      silent: body.silent === true,
      client_id,
      ...(textOf(body, "reply_to_id") && { reply_to_id: textOf(body, "reply_to_id") }),
      ...(textOf(body, "reply_quote") && { reply_quote: textOf(body, "reply_quote") }),
    });
    plan();
    return c.json(view(entry), 201);
  });

  api.patch("/scheduled/:id/", async (c) => {
    // Drops the old failure from the entry, so that the timer considers it again at its new time.
    const { error: _failure, ...entry } = own(callerOf(c).userId, c.req.param("id"));
    const moved = waiting.put({ ...entry, send_at: timeOf(await bodyOf(c)) });
    plan();
    return c.json(view(moved));
  });

  api.delete("/scheduled/:id/", (c) => {
    waiting.remove(own(callerOf(c).userId, c.req.param("id")).id);
    plan();
    return c.body(null, 204);
  });

  api.post("/scheduled/:id/send/", (c) => {
    const message = send(own(callerOf(c).userId, c.req.param("id")));
    plan();
    return c.json(message);
  });

  // The timer may stay as it is: if it fires with nothing due, it just plans again.
  service.on("accountDeleted", (userId) => waiting.removeWhere(({ user }) => user === userId));
  service.on("closing", () => clearTimeout(timer));
  // what came due while the service was down goes out now
  plan();
}
