/*
 * Plays people who are online, drop by and answer. visit picks a visitor and a chat, arrive
 * connects them, say shows typing and posts a line; what comes in over a socket goes to hear,
 * which may lead to say again. Presence and typing travel through the socket, while lines and read
 * marks are written to the service directly. Two collections are shared: sockets by account id,
 * and the pending timers that the returned stop clears.
 */
import { WebSocket } from "ws";
import type { Message } from "@/server/api/records";
import { compose } from "../chatting/composing";
import { post, requireWriter } from "../chatting/posting";
import { markRead } from "../chatting/reading";
import { othersIn, type Room, rooms, roomsOf } from "../chatting/rooms";
import { Refusal, type Service } from "../context";
import { accountsOf } from "../profiles";
import type { Login } from "./people";
import { REPLIES, SMALL_TALK } from "./talks";

/** People of the sample whom no developer or test signs in as. */
const VISITORS: readonly Login[] = ["lena", "mama", "timur", "sonya", "emma", "katya", "gosha"];
const REGULARS = 3;
const VISIT_MS = { least: 40_000, most: 100_000 };
const THINKING_MS = { least: 1200, most: 3000 };
const FRAME_MS = 60;
const TYPING_MS = { least: 1500, most: 4000 };

const between = ({ least, most }: { least: number; most: number }): number =>
  least + Math.random() * (most - least);
const oneOf = <T>(list: readonly T[]): T | undefined => list[Math.floor(Math.random() * list.length)];

/**
 * Lets the sample people live a little: some are online, now and then another one drops by and writes a line,
 * and whoever is there answers. They use sockets like everybody else. Nobody writes while no one is looking.
 */
export function startVisits({
  service,
  origins,
}: {
  service: Service;
  origins: readonly string[];
}): () => void {
  const sockets = new Map<string, WebSocket>();
  const timers = new Set<NodeJS.Timeout>();
  // looked up each time: the service may have been filled anew
  const visitors = () =>
    VISITORS.flatMap((login) => accountsOf(service).find((account) => account.login === login)?.id ?? []);
  // Real people who are online. A chat without any is passed over, so visitors don't start talking
  // among themselves.
  const hosts = (room: Room, visitor: string) =>
    othersIn(room, visitor).filter((id) => !visitors().includes(id) && service.isOnline(id));

  const later = (ms: number, act: () => void) => {
    const timer = setTimeout(() => {
      timers.delete(timer);
      act();
    }, ms);
    // Waiting for a visit must not keep the process alive.
    timer.unref();
    timers.add(timer);
  };

  const say = (visitor: string, chatId: string, content: string) => {
    const send = (frame: object) => {
      const socket = sockets.get(visitor);
      if (socket?.readyState === WebSocket.OPEN) socket.send(JSON.stringify(frame));
    };
    send({ type: "activity", chat: chatId, kind: "typing" });
    later(between(TYPING_MS), () => {
      const room = rooms(service).get(chatId);
      // Seconds have passed since the typing began; the room may be gone or the visitor no longer
      // in it.
      if (!room || !Object.hasOwn(room.members, visitor)) return;
      send({ type: "activity", chat: chatId, kind: "stop" });
      try {
        requireWriter(service, room, visitor);
        const draft = compose(service, room, visitor, { content });
        // the frame is on its way: the line must not overtake it and leave the typing behind
        later(FRAME_MS, () => {
          const place = rooms(service).get(chatId);
          if (place) post(service, place, visitor, draft);
        });
      } catch (error) {
        // blocked meanwhile: a visitor takes it like anybody would
        if (!(error instanceof Refusal)) throw error;
      }
    });
  };

  const hear = (visitor: string, text: string) => {
    const { data } = JSON.parse(text) as { data?: { type: string; chat_id?: string; message?: Message } };
    const author = data?.message?.sender_id;
    const room = rooms(service).get(data?.chat_id ?? "");
    // Frames without a message end here, and so do lines by other visitors, who would otherwise
    // answer each other without end.
    if (!author || !room || visitors().includes(author) || author === visitor) return;
    later(between(THINKING_MS), () => {
      markRead(service, rooms(service).get(room.id) ?? room, visitor);
      // in a group one answer is enough
      const answers =
        room.kind === "direct" || othersIn(room, author).find((id) => sockets.has(id)) === visitor;
      if (answers) say(visitor, room.id, oneOf(REPLIES) ?? "");
    });
  };

  const arrive = (visitor: string, then?: () => void) => {
    if (sockets.has(visitor)) {
      then?.();
      return;
    }
    const { access } = service.sessions.open(visitor, { device_id: "visit", device_name: "OVK" });
    // Only the first four letters are replaced, so http becomes ws and https becomes wss.
    const origin = origins.at(-1)?.replace(/^http/, "ws");
    const socket = new WebSocket(`${origin}/ws/user/${visitor}/?token=${access}`);
    sockets.set(visitor, socket);
    const ping = setInterval(() => socket.send('{"type":"ping"}'), 30_000);
    ping.unref();
    socket.on("open", () => {
      socket.send(JSON.stringify({ type: "active", active: true, device: "visit" }));
      then?.();
    });
    socket.on("message", (text) => hear(visitor, String(text)));
    // An error event without a listener would be thrown; the clearing up is left to close.
    socket.on("error", () => {});
    socket.on("close", () => {
      clearInterval(ping);
      sockets.delete(visitor);
    });
  };

  const visit = () => {
    // Planned before anything else, so that a visit which finds nobody doesn't end the chain.
    later(between(VISIT_MS), visit);
    const visitor = oneOf(visitors());
    if (!visitor) return;
    const places = roomsOf(service, visitor).filter(
      (room) => (room.kind === "direct" || room.kind === "group") && hosts(room, visitor).length > 0,
    );
    const place = oneOf(places);
    if (place) arrive(visitor, () => say(visitor, place.id, oneOf(SMALL_TALK) ?? ""));
    // A Map keeps the order of arrival, so whoever came first leaves, but never the one just
    // visiting.
    const someoneElse = [...sockets.keys()].find((id) => id !== visitor);
    if (sockets.size > REGULARS && someoneElse) sockets.get(someoneElse)?.close();
  };

  const stop = () => {
    for (const timer of timers) clearTimeout(timer);
    timers.clear();
    for (const socket of sockets.values()) socket.terminate();
  };
  for (const visitor of visitors().slice(0, REGULARS)) arrive(visitor);
  // The first visit comes sooner, after 10 to 25 seconds.
  later(between(VISIT_MS) / 4, visit);
  service.on("closing", stop);
  return stop;
}
