/*
 * Sets up secret chats by passing each person's public key to the other through the room's record.
 * A chat starts as "pending" with the initiator's key and moves once, to "active" with the
 * responder's key or to "declined". Both members are pushed a notice when it is created and when
 * it is answered, and it carries just the chat's id. It also adds a line to a chat when a member's
 * keys move.
 */
import type { SecretSession } from "@/server/api/records";
import { createRoom, freshMembers, requireInvitable } from "../chatting/opening";
import { post } from "../chatting/posting";
import { patchRoom, type Room, roomOf, rooms } from "../chatting/rooms";
import { openChatFor } from "../chatting/views";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";

/** A raw P-256 point in base64; what is behind it only the two devices know. */
const PUBLIC_KEY = /^[\w+/=-]{40,200}$/;

/** Carries public keys between two people; the messages themselves pass as ciphers. */
export function secretChats(api: Api, service: Service): void {
  const tell = (room: Room) =>
    service.push(Object.keys(room.members), { type: "secret_chat", chat_id: room.id });
  const keyOf = (body: Record<string, unknown>): string => {
    const key = textOf(body, "pub");
    // Looks at characters and length, not at whether the key is a valid point. An uncompressed
    // P-256 point has 65 bytes, which makes 88 characters in base64.
    return PUBLIC_KEY.test(key) ? key : refuse(400, "Ключ секретного чата повреждён");
  };
  // Stores the new state, then tells both members; the replies are built from the room it returns.
  const answer = (room: Room, secret: SecretSession): Room => {
    const changed = patchRoom(service, room, { secret });
    tell(changed);
    return changed;
  };

  api.post("/secret-chats/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    const peerId = textOf(body, "peer_id");
    requireInvitable(service, userId, [peerId]);
    if (peerId === userId) refuse(400, "Для заметок себе есть Избранное");
    // The key is checked while these arguments are built, so a damaged one refuses the request
    // before a room exists.
    const room = createRoom(service, {
      kind: "secret",
      creator: userId,
      members: freshMembers(service, [userId, peerId]),
      secret: { state: "pending", initiator_id: userId, initiator_pub: keyOf(body), responder_pub: null },
    });
    tell(room);
    return c.json(openChatFor(service, room, userId), 201);
  });

  /** The chat with its invitation, for the person who was invited. */
  const invitationOf = (userId: string, id: string): { room: Room; secret: SecretSession } => {
    // Three cases end here: roomOf deals with a chat the caller can't open, a room without a
    // secret session gets 403, and so does the initiator, who can't answer their own invitation.
    const room = roomOf(service, userId, id);
    if (!room.secret || room.secret.initiator_id === userId)
      refuse(403, "Ответить может только приглашённый");
    return { room, secret: room.secret };
  };

  api.post("/secret-chats/:id/accept/", async (c) => {
    const { userId } = callerOf(c);
    const { room, secret } = invitationOf(userId, c.req.param("id"));
    const responder_pub = keyOf(await bodyOf(c));
    // the answer to an earlier try may have been lost on its way
    const isRepeated = secret.state === "active" && secret.responder_pub === responder_pub;
    if (secret.state !== "pending" && !isRepeated) refuse(400, "На это приглашение уже ответили");
    const changed = isRepeated ? room : answer(room, { ...secret, state: "active", responder_pub });
    return c.json(openChatFor(service, changed, userId));
  });

  api.post("/secret-chats/:id/decline/", (c) => {
    const { userId } = callerOf(c);
    const { room, secret } = invitationOf(userId, c.req.param("id"));
    // Unlike accepting, declining has no allowance for a repeat: the second try gets 400.
    if (secret.state !== "pending") refuse(400, "На это приглашение уже ответили");
    return c.json(openChatFor(service, answer(room, { ...secret, state: "declined" }), userId));
  });

  service.on("keysMoved", (userId, chatIds) => {
    // A chat named several times still gets one line.
    for (const id of new Set(chatIds)) {
      const room = rooms(service).get(id);
      // The room is fetched without the access check of roomOf, so kind and membership are tested
      // here; hasOwn keeps inherited property names from passing as members.
      if (room?.kind !== "secret" || !Object.hasOwn(room.members, userId)) continue;
      // a line without a sender is shown as the service's own
      post(service, room, "", { content: "Собеседник добавил устройство", hidden_for: [userId] });
    }
  });
}
