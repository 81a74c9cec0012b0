/*
 * Takes one chat key through its whole life in a browser's own database: a pending half,
 * derivation, reading back, export and wipe. Each step builds on what the one before it stored, so
 * their order matters.
 */
import { expect, test } from "vitest";
import { loadSecretChats } from "./index";

test("the browser's own database keeps halves and keys as key objects", async () => {
  const secret = await loadSecretChats();
  expect(secret.secretSupported()).toBe(true);
  const [own, peer] = [await secret.newKeyPair(), await secret.newKeyPair()];
  expect(own.priv.extractable).toBe(false);
  await secret.rememberPending("chat", own.priv, own.pub);
  const session = {
    state: "active",
    initiator_id: "me",
    initiator_pub: own.pub,
    responder_pub: peer.pub,
  } as const;
  const derived = await secret.chatKey("chat", session, "me");
  // The same call again finds the stored key, so opening the cipher below proves it survived
  // storage.
  const stored = await secret.chatKey("chat", session, "me");
  const cipher = await secret.encryptPayload(derived!.key, { t: "hi", e: [] });
  expect(await secret.decryptPayload(stored!.key, cipher)).toEqual({ t: "hi", e: [] });
  expect((await secret.exportChatKeys()).keys).toHaveLength(1);
  expect(await secret.wipeSecretKeys()).toBe(true);
  expect(await secret.hasLocalHalf("chat")).toBe(false);
});
