import { hasBlocked, profileOf } from "../chatting/people";
import { memberIds, type Room, roomOf, rooms, sharesRoom } from "../chatting/rooms";
import type { Api, Caller, Service } from "../context";

type Fields = Record<string, unknown>;

/** Somebody who takes part, through one of their pages. */
interface Seat {
  /** Null while the page is gone; it, or another of the same person, may come back. */
  socket: string | null;
  /** When that page last said anything about the call, in ms. */
  heardAt: number;
  leaving?: NodeJS.Timeout;
}

interface Call {
  id: string;
  chat: string;
  isGroup: boolean;
  from: string;
  seats: Map<string, Seat>;
  /** People who are being rung, each with the timer that ends it. */
  ringing: Map<string, NodeJS.Timeout>;
  /** People of a group's call who didn't answer in time: if they press just as the ringing ends, they still get in. */
  missed: Set<string>;
}

/** When calls began: administrators see how many there were. */
interface Begun {
  id: string;
  at: string;
}

const begun = (service: Service) => service.store.collection<Begun>("calls");

export const callsSince = (service: Service, time: string): number =>
  begun(service).filter(({ at }) => at >= time).length;

const textIn = (fields: Fields, key: string): string => {
  const value = fields[key];
  return typeof value === "string" ? value : "";
};

/** Media flow directly between the clients; the signals that set up and steer a call pass here. */
class Switchboard {
  readonly #calls = new Map<string, Call>();
  /** Calls that are over, and whether they were a group's: for clients that have missed the end. */
  readonly #over = new Map<string, boolean>();

  constructor(private readonly service: Service) {
    const hear = (type: string, act: (sender: Caller, data: Fields, socket: string) => void) =>
      service.onFrame(type, (sender, { data }, socket) => {
        if (data === null || typeof data !== "object") return;
        this.#keepSeat(sender, data as Fields, socket);
        act(sender, data as Fields, socket);
      });
    hear("call_invite", this.#invite);
    hear("call_accept", this.#accept);
    hear("call_reject", this.#reject);
    hear("call_end", this.#hangUp);
    hear("call_add", this.#add);
    for (const type of ["webrtc_offer", "webrtc_answer", "webrtc_ice_candidate", "webrtc_media"]) {
      hear(type, (sender, data, socket) => this.#relay(type, sender, data, socket));
    }
    service.on("socketOpened", this.#greet);
    service.on("socketClosed", this.#lose);
    service.on("accountDeleted", (userId) => {
      for (const call of this.#calls.values()) this.#leave(call, userId);
    });
    service.on("reset", this.#forget);
    service.on("closing", this.#forget);
  }

  // --- what clients say

  #invite = ({ userId }: Caller, data: Fields, socket: string): void => {
    const id = textIn(data, "call_id");
    const room = this.#roomFor(userId, textIn(data, "chat_id"));
    const to = textIn(data, "to_user_id");
    if (!id || this.#calls.has(id) || !room || room.pending_for) return;
    const isGroup = to === "";
    if (isGroup ? room.kind !== "group" : to === userId || !Object.hasOwn(room.members, to)) return;
    const call: Call = {
      id,
      chat: room.id,
      isGroup,
      from: userId,
      seats: new Map(),
      ringing: new Map(),
      missed: new Set(),
    };
    call.seats.set(userId, { socket, heardAt: Date.now() });
    this.#calls.set(id, call);
    begun(this.service).put({ id, at: this.service.now() });
    for (const callee of isGroup ? memberIds(room) : [to]) if (callee !== userId) this.#ring(call, callee);
  };

  #accept = (sender: Caller, data: Fields, socket: string): void => {
    const id = textIn(data, "call_id");
    const call = this.#calls.get(id);
    const { userId } = sender;
    const seat = call?.seats.get(userId);
    if (call && seat && seat.socket === socket) {
      // the client repeats this until the caller answers, whose connection may have been broken
      if (!call.isGroup) this.#pass("call_accept", this.#others(call, userId), userId, data);
      return;
    }
    if (!call || seat || !(call.ringing.has(userId) || call.missed.has(userId))) {
      // the call is over, or was answered on another device
      const isGroup = call?.isGroup ?? this.#over.get(id) ?? textIn(data, "to_user_id") === "";
      this.#tellOver(id, isGroup, userId, socket, call?.from);
      return;
    }
    this.#stopRinging(call, userId);
    call.missed.delete(userId);
    call.seats.set(userId, { socket, heardAt: Date.now() });
    this.#tellHandled(call, userId, socket);
    if (call.isGroup) this.#tellPeers(call);
    else this.#pass("call_accept", this.#others(call, userId), userId, data);
  };

  #reject = ({ userId }: Caller, data: Fields, socket: string): void => {
    const call = this.#calls.get(textIn(data, "call_id"));
    if (!call?.ringing.has(userId)) return;
    this.#stopRinging(call, userId);
    this.#tellHandled(call, userId, socket);
    this.#pass("call_reject", [...call.seats.keys()], userId, data);
    if (!call.isGroup) this.#end(call);
  };

  #hangUp = ({ userId }: Caller, data: Fields, socket: string): void => {
    const call = this.#calls.get(textIn(data, "call_id"));
    if (call?.seats.get(userId)?.socket === socket) this.#leave(call, userId, data);
  };

  #add = ({ userId }: Caller, data: Fields, socket: string): void => {
    const call = this.#calls.get(textIn(data, "call_id"));
    if (call?.seats.get(userId)?.socket !== socket || !Array.isArray(data.user_ids)) return;
    const added = [...new Set(data.user_ids)].filter(
      (id): id is string =>
        typeof id === "string" &&
        !call.seats.has(id) &&
        !call.ringing.has(id) &&
        profileOf(this.service, id) !== undefined &&
        sharesRoom(this.service, userId, id),
    );
    if (added.length === 0) return;
    call.isGroup = true;
    this.#tellPeers(call);
    for (const id of added) this.#ring(call, id, userId);
  };

  #relay(type: string, { userId }: Caller, data: Fields, socket: string): void {
    const id = textIn(data, "call_id");
    const call = this.#calls.get(id);
    const to = textIn(data, "to_user_id");
    const isOut = call && !call.seats.has(userId) && !call.ringing.has(userId);
    const wasGroup = isOut ? call.isGroup : this.#over.get(id);
    // a client that was offline at the end of the call, or for too long, still believes that it takes part
    if (wasGroup !== undefined && type === "webrtc_media") this.#tellOver(id, wasGroup, userId, socket);
    if (call?.seats.get(userId)?.socket === socket && to !== userId && call.seats.has(to)) {
      this.#pass(type, [to], userId, data);
    }
  }

  // --- who is there

  /**
   * Somebody who lost their page takes part again through the next page that sends a signal of this call. A connection
   * that broke without a word counts as lost once it is silent.
   */
  #keepSeat({ userId }: Caller, data: Fields, socket: string): void {
    const call = this.#calls.get(textIn(data, "call_id"));
    const seat = call?.seats.get(userId);
    if (!call || !seat) return;
    const now = Date.now();
    const isNew = seat.socket !== socket;
    if (isNew && seat.socket !== null && now - seat.heardAt < this.service.settings.callSilentMs) return;
    seat.heardAt = now;
    if (!isNew) return;
    clearTimeout(seat.leaving);
    seat.socket = socket;
    if (call.isGroup) this.#tellPeers(call, socket);
  }

  /** A page that opens while its user is being rung rings, too. */
  #greet = (caller: Caller, socket: string): void => {
    for (const call of this.#calls.values()) {
      if (call.ringing.has(caller.userId)) this.#announce(call, caller.userId, socket);
    }
  };

  #lose = ({ userId, sessionId }: Caller, socket: string): void => {
    for (const call of this.#calls.values()) {
      const seat = call.seats.get(userId);
      if (seat?.socket !== socket) continue;
      seat.socket = null;
      const isOver = this.service.sessions.get(sessionId)?.ended !== false;
      // media go on without the socket, so a short break ends nothing
      const wait = isOver ? 0 : this.service.settings.callGoneMs;
      seat.leaving = setTimeout(() => this.#leave(call, userId), wait);
    }
  };

  #leave(call: Call, userId: string, data: Fields = { call_id: call.id, chat_id: call.chat }): void {
    const seat = call.seats.get(userId);
    if (this.#calls.get(call.id) !== call) return;
    this.#stopRinging(call, userId);
    if (!seat) return;
    clearTimeout(seat.leaving);
    call.seats.delete(userId);
    const others = call.isGroup ? [...call.seats.keys()] : this.#others(call, userId);
    this.#pass("call_end", others, userId, call.isGroup ? data : { status: "ended", ...data });
    if (!call.isGroup) {
      this.#end(call);
      return;
    }
    this.#tellPeers(call);
    if (call.seats.size === 0) {
      for (const id of call.ringing.keys()) this.#tellHandled(call, id);
      this.#end(call);
    }
  }

  #end(call: Call): void {
    for (const id of [...call.ringing.keys()]) this.#stopRinging(call, id);
    for (const { leaving } of call.seats.values()) clearTimeout(leaving);
    this.#calls.delete(call.id);
    this.#over.set(call.id, call.isGroup);
  }

  #forget = (): void => {
    for (const call of [...this.#calls.values()]) this.#end(call);
    this.#over.clear();
  };

  /** Everybody else in a call of two, whether they have joined or are still being rung. */
  #others = ({ seats, ringing }: Call, userId: string): string[] =>
    [...seats.keys(), ...ringing.keys()].filter((id) => id !== userId);

  #roomFor(userId: string, chatId: string): Room | null {
    try {
      return roomOf(this.service, userId, chatId);
    } catch {
      return null;
    }
  }

  // --- ringing

  #ring(call: Call, userId: string, by = call.from): void {
    const timer = setTimeout(() => this.#miss(call, userId), this.service.settings.callRingMs);
    call.ringing.set(userId, timer);
    // the caller hears it ring, but somebody who has blocked them isn't disturbed
    if (!hasBlocked(this.service, userId, by)) this.#announce(call, userId);
  }

  #stopRinging(call: Call, userId: string): void {
    clearTimeout(call.ringing.get(userId));
    call.ringing.delete(userId);
  }

  #miss(call: Call, userId: string): void {
    if (call.isGroup) {
      this.#stopRinging(call, userId);
      call.missed.add(userId);
      this.#tellHandled(call, userId);
      return;
    }
    const data = { call_id: call.id, chat_id: call.chat, status: "missed" };
    this.#pass("call_end", [call.from], userId, data);
    this.#pass("call_end", [userId], call.from, data);
    this.#end(call);
  }

  #isPhone = ({ sessionId }: Caller): boolean =>
    ["ios", "android"].includes(this.service.sessions.get(sessionId)?.platform ?? "");

  #announce(call: Call, userId: string, only?: string): void {
    if (hasBlocked(this.service, userId, call.from)) return;
    const room = rooms(this.service).get(call.chat);
    const caller = profileOf(this.service, call.from);
    const data = {
      call_id: call.id,
      chat_id: call.chat,
      call_type: "audio",
      from_user_id: call.from,
      from_username: caller?.username,
      from_user_avatar: caller?.avatar_url ?? null,
    };
    const isMeant = (person: Caller, socket: string) =>
      person.userId === userId && (only === undefined || socket === only);
    const group = { group: "1", chat_name: room?.kind === "group" ? (room.name ?? "") : "" };
    const notification = {
      type: "notification",
      data: { type: "incoming_call", ...data, ...(call.isGroup && group) },
    };
    const signal = { type: "call_signal", signal_type: "call_invite", data };
    this.#send(
      (person, socket) => isMeant(person, socket) && (call.isGroup || this.#isPhone(person)),
      notification,
    );
    if (!call.isGroup) {
      this.#send((person, socket) => isMeant(person, socket) && !this.#isPhone(person), signal);
    }
  }

  // --- what clients hear

  #pass(type: string, userIds: string[], from: string, data: Fields): void {
    this.#send(({ userId }) => userIds.includes(userId), {
      type: "call_signal",
      signal_type: type,
      data: { ...data, from_user_id: from },
    });
  }

  #sendTo(socket: string, type: string, data: Fields): void {
    this.#send((_, id) => id === socket, { type: "call_signal", signal_type: type, data });
  }

  #tellOver(call_id: string, isGroup: boolean, userId: string, socket: string, from_user_id?: string): void {
    const nobody = isGroup ? { peers: [userId] } : { status: "ended" };
    this.#sendTo(socket, isGroup ? "call_peers" : "call_end", { call_id, ...nobody, from_user_id });
  }

  /** Tells everybody in the call who takes part; with `only`, just this page. */
  #tellPeers(call: Call, only?: string): void {
    const peers = [...call.seats.keys()];
    this.#send(({ userId }, socket) => peers.includes(userId) && (only ?? socket) === socket, {
      type: "call_signal",
      signal_type: "call_peers",
      data: { call_id: call.id, chat_id: call.chat, peers },
    });
  }

  /** Ends the ringing on the user's pages, but for the one that spoke. */
  #tellHandled(call: Call, userId: string, but?: string): void {
    this.#send((person, socket) => person.userId === userId && socket !== but, {
      type: "call_signal",
      signal_type: "call_handled_elsewhere",
      data: { call_id: call.id },
    });
  }

  #send(isMeant: (person: Caller, socket: string) => boolean, frame: Fields): void {
    const { lateMs, twice } = this.service.settings.callFrames;
    const send = () => {
      this.service.live.sendWhere(isMeant, frame);
      if (twice) this.service.live.sendWhere(isMeant, frame);
    };
    if (lateMs > 0) setTimeout(send, lateMs).unref();
    else send();
  }
}

export function calls(_api: Api, service: Service): void {
  new Switchboard(service);
}
