/*
 * Follows a secret chat through invitation, answer and messages, with made-up strings as keys and
 * ciphers. The first test accepts and then sends, edits and tries to forward; the second declines.
 * Refusals are checked by who asks and in which state the chat is.
 */
import { expect, it } from "vitest";
import { meet } from "./chat-people";

/**
 * 88 characters fall within the 40 to 200 that the route accepts.
 */
const KEY = { anna: "A".repeat(88), mark: "M".repeat(88) };

it("carries keys and ciphers, and never takes a readable text", async () => {
  const [anna, mark, olga] = await meet("anna", "mark", "olga");
  const { id, secret } = await anna.call("POST", "/secret-chats/", {
    peer_id: mark.id,
    pub: KEY.anna,
    device_id: "anna-1",
  });
  expect(secret).toEqual({
    state: "pending",
    initiator_id: anna.id,
    initiator_pub: KEY.anna,
    responder_pub: null,
  });
  expect(await mark.events()).toEqual([{ type: "secret_chat", chat_id: id }]);
  // As a tuple it can be spread into both call and refusal; the key is the part that varies.
  const accept = (pub: string) => ["POST", `/secret-chats/${id}/accept/`, { pub, device_id: "m" }] as const;
  // Until the invitation is accepted, even the person who sent it can't write.
  expect(await anna.refusal("POST", "/messages/", { chat: id, cipher: "AAAA" })).toBe(403);
  // Anna made the invitation, so she can't answer it; Olga isn't a member and doesn't find the
  // chat at all.
  expect(await anna.refusal(...accept(KEY.anna))).toBe(403);
  expect(await olga.refusal(...accept(KEY.anna))).toBe(404);

  await mark.call(...accept(KEY.mark));
  // the first answer was lost and the button pressed again; another device comes too late
  await mark.call(...accept(KEY.mark));
  // The chat is already active with Mark's first key, so a different one is refused instead of
  // replacing it.
  expect(await mark.refusal(...accept(KEY.anna))).toBe(400);
  expect((await anna.chat(id))?.secret).toMatchObject({ state: "active", responder_pub: KEY.mark });

  // A valid cipher beside it doesn't make the readable text acceptable.
  expect(await anna.refusal("POST", "/messages/", { chat: id, content: "Открыто", cipher: "AAAA" })).toBe(
    400,
  );
  const sent = await anna.call("POST", "/messages/", { chat: id, cipher: "c2VjcmV0" });
  expect(sent.content).toBeUndefined();
  expect((await mark.chat(id))?.last_message).toMatchObject({
    text: "Зашифрованное сообщение",
    cipher: "c2VjcmV0",
  });
  await anna.call("POST", `/messages/${sent.id}/edit/`, { cipher: "bmV3" });
  expect((await mark.call("GET", `/messages/sync/?chat=${id}`)).messages).toMatchObject([
    { cipher: "bmV3", is_edited: true },
  ]);
  const own = await mark.call("GET", "/chats/saved/");
  // Mark owns the target chat, so the refusal comes from the secret message.
  expect(await mark.refusal("POST", `/messages/${sent.id}/forward/`, { chat_id: own.id })).toBe(400);
});

it("stays closed when it is declined", async () => {
  const [anna, mark] = await meet("anna", "mark");
  const { id } = await anna.call("POST", "/secret-chats/", { peer_id: mark.id, pub: KEY.anna });
  await mark.call("POST", `/secret-chats/${id}/decline/`);
  expect((await anna.chat(id))?.secret?.state).toBe("declined");
  // Declining is final: the state is no longer "pending", and accepting answers 400.
  expect(await mark.refusal("POST", `/secret-chats/${id}/accept/`, { pub: KEY.mark })).toBe(400);
});
