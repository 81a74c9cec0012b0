/*
 * Runs the secret chat code in Node over an in-memory IndexedDB, from key agreement and encryption
 * to device transfer, the file cache and the wipe. One loaded module plays both members: swapping
 * the global database factory decides whose device the next call works on. That choice stays until
 * the next swap, so each test must pick a device before it reads or writes. Agreeing on a chat
 * comes first, and the key is derived and stored when it is first asked for.
 */
import "fake-indexeddb/auto";
import { createECDH, createHash, hkdfSync } from "node:crypto";
import { IDBFactory } from "fake-indexeddb";
import { openDB } from "idb";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { SecretSession } from "@/server/api/records";
import type { ChatKey, SecretChats, SecretPayload } from "./index";

const CHAT = "5c0f7a52-chat";
const MIB = 1024 * 1024;

let secret: SecretChats;
/**
 * Must be the same module instance that the secret code uses, or freezing it in the wipe test
 * would have no effect there.
 */
let caches: typeof import("@/server/cache");
/** Each device has its own storage. */
let ann: IDBFactory;
let bob: IDBFactory;

const use = (device: IDBFactory) => {
  globalThis.indexedDB = device;
};

beforeEach(async () => {
  // Only the date is faked: the database and the code's own waits still need real timers. The
  // clock starts at 1000 so that the file cache test can place its entries after it.
  vi.useFakeTimers({ toFake: ["Date"], now: 1000 });
  [ann, bob] = [new IDBFactory(), new IDBFactory()];
  use(ann);
  // Gives each test fresh module state, so no open database or frozen flag carries over. Both
  // imports below must come after it to share one new set of modules.
  vi.resetModules();
  caches = await import("@/server/cache");
  secret = await (await import("./index")).loadSecretChats();
});

afterEach(() => {
  vi.useRealTimers();
});

/** Ann creates the chat, Bob accepts; as the server then describes it. */
async function agree(chatId = CHAT): Promise<SecretSession> {
  // Returns what the store answers, not the new public half: when a half is already kept for the
  // chat, that older one counts.
  const publicHalf = async (device: IDBFactory) => {
    use(device);
    const { priv, pub } = await secret.newKeyPair();
    return secret.rememberPending(chatId, priv, pub);
  };
  const initiator_pub = await publicHalf(ann);
  // The second half is made last, so Bob's device stays selected when this returns.
  return { state: "active", initiator_id: "ann", initiator_pub, responder_pub: await publicHalf(bob) };
}

/**
 * Selects the device and leaves it selected. Any device other than Ann's asks as "bob", which also
 * means that it is treated as the responder.
 */
async function keyOf(device: IDBFactory, session: SecretSession, chatId = CHAT): Promise<ChatKey> {
  use(device);
  const found = await secret.chatKey(chatId, session, device === ann ? "ann" : "bob");
  if (!found) throw new Error("no key");
  return found;
}

test("two members share a key, a fingerprint and eight emoji, and read each other", async () => {
  const session = await agree();
  const annKey = await keyOf(ann, session);
  const bobKey = await keyOf(bob, session);
  expect(annKey.fp).toMatch(/^([0-9A-F]{4} ){7}[0-9A-F]{4}$/);
  expect(bobKey.fp).toBe(annKey.fp);
  expect(secret.fingerprintEmoji(annKey.fp).split(" ")).toHaveLength(8);
  expect(secret.fingerprintEmoji(annKey.fp.replaceAll(" ", ""))).toBe(secret.fingerprintEmoji(bobKey.fp));

  const photo = new Blob(["pixels".repeat(50_000)], { type: "image/png" });
  const { blob, key, iv } = await secret.encryptFile(photo);
  const meta = { k: "image", mime: photo.type, name: "a.png", key, iv, size: photo.size } as const;
  const payload: SecretPayload = { t: "привет 👋", e: [{ type: "bold", offset: 0, length: 6 }], m: meta };
  const cipher = await secret.encryptPayload(annKey.key, payload);
  // The same payload gives another cipher text each time, because each sealing draws a fresh
  // nonce.
  expect(await secret.encryptPayload(annKey.key, payload)).not.toBe(cipher);

  // Base64 without its closing "=" signs must open as well.
  const read = await secret.decryptPayload(bobKey.key, cipher.replace(/=+$/, ""));
  expect(read).toEqual(payload);
  const sealed = await blob.arrayBuffer();
  const opened = await secret.decryptFile(sealed, read!.m!);
  expect(opened.type).toBe("image/png");
  expect(await opened.text()).toBe(await photo.text());
  // The array is a view of the same buffer, so this flips one bit of the sealed file itself.
  // AES-GCM then refuses the whole file, which is why the good decryption has to come first.
  new Uint8Array(sealed)[5]! ^= 1;
  await expect(secret.decryptFile(sealed, meta)).rejects.toThrow();
});

test.each([
  ["audio/webm;codecs=opus", "audio/webm;codecs=opus"],
  ["VIDEO/mp4", "video/mp4"],
  ["text/html", "application/octet-stream"],
  ["image/svg+xml", "application/octet-stream"],
  ["application/pdf", "application/octet-stream"],
  ["text/html;image/png", "application/octet-stream"],
  [undefined, "application/octet-stream"],
])("a file that says it is %s opens as %s", async (mime, type) => {
  // The upper-case type passes the check, which ignores case, and Blob itself turns it to lower
  // case. The drawing fails on its "+", and "text/html;image/png" fails because the match starts
  // at the first character.
  const { blob, key, iv } = await secret.encryptFile(new Blob(["<script>"]));
  expect((await secret.decryptFile(await blob.arrayBuffer(), { key, iv, mime })).type).toBe(type);
});

test("derives keys and fingerprints as every other client does", async () => {
  // Node's own crypto plays the other member, so the result is compared with a second
  // implementation and not with itself. "prime256v1" is its name for P-256.
  const peer = createECDH("prime256v1");
  const peerPub = peer.generateKeys("base64");
  const { priv, pub } = await secret.newKeyPair();
  await secret.rememberPending(CHAT, priv, pub);
  const session = {
    state: "active",
    initiator_id: "peer",
    initiator_pub: peerPub,
    responder_pub: pub,
  } as const;
  // Asks as "ann", who isn't the initiator "peer", so her half is matched with the responder's.
  const found = await keyOf(ann, session);

  const shared = peer.computeSecret(pub, "base64");
  // The chat id is the salt and the label is the info, so the same two halves would give a
  // different key in another chat.
  const expected = hkdfSync("sha256", shared, CHAT, "velkox-secret-v1", 32);
  const raw = await crypto.subtle.exportKey("raw", found.key);
  expect(Buffer.from(raw).toString("hex")).toBe(Buffer.from(expected).toString("hex"));
  // Sorting the public halves gives both members the same text to hash, whoever began the chat.
  const digest = createHash("sha256")
    .update([CHAT, ...[pub, peerPub].sort()].join("|"))
    .digest("hex");
  // Half of the digest is used: 32 of 64 hex digits, shown as eight groups of four.
  expect(found.fp.replaceAll(" ", "")).toBe(digest.slice(0, 32).toUpperCase());
});

test("what can't be opened gives null", async () => {
  const { key } = await keyOf(ann, await agree());
  const other = await keyOf(ann, await agree("other"), "other");
  const cipher = await secret.encryptPayload(key, { t: "hi", e: [] });
  expect(await secret.decryptPayload(other.key, cipher)).toBeNull();
  expect(await secret.decryptPayload(key, "not base64!")).toBeNull();
  expect(await secret.decryptPayload(key, "")).toBeNull();
  // These are sealed correctly and decrypt without an error; it is the missing text in "t" that
  // makes them null.
  for (const damaged of [null, { t: 5 }, [], "text"]) {
    const sealed = await secret.encryptPayload(key, damaged as never);
    expect(await secret.decryptPayload(key, sealed)).toBeNull();
  }
  const bold = { type: "bold", offset: 0, length: 2 };
  const mixed = await secret.encryptPayload(key, { t: "hi", e: [null, 7, bold, { type: "bold" }] as never });
  expect(await secret.decryptPayload(key, mixed)).toEqual({ t: "hi", e: [bold] });
});

test("makes the key once the chat is active, and only from its own half", async () => {
  const session = await agree();
  use(ann);
  expect(await secret.chatKey(CHAT, { ...session, state: "pending" }, "ann")).toBeNull();
  // With Bob's half in both places, neither matches the one that Ann holds.
  expect(await secret.chatKey(CHAT, { ...session, initiator_pub: session.responder_pub! }, "ann")).toBeNull();
  expect(await secret.chatKey(CHAT, null, "ann")).toBeNull();
  expect(await secret.chatKey("unknown", session, "ann")).toBeNull();
  expect(await secret.hasLocalHalf("unknown")).toBe(false);
  expect(await secret.hasLocalHalf(CHAT)).toBe(true);
  // another device of hers was the one that the two agreed with
  const others = { ...session, initiator_pub: session.responder_pub! };
  expect(await secret.hasLocalHalf(CHAT, session, "ann")).toBe(true);
  expect(await secret.hasLocalHalf(CHAT, others, "ann")).toBe(false);
  const { fp } = await keyOf(ann, session);
  // stored for good: the session is no longer asked
  expect(await secret.chatKey(CHAT, { ...session, state: "declined" }, "ann")).toMatchObject({ fp });
});

test("accepting again uses the half that the server may hold already", async () => {
  const session = await agree();
  use(bob);
  const second = await secret.newKeyPair();
  // The new pair is dropped and the first public half comes back. A replaced half would no longer
  // fit the one in the session.
  expect(await secret.rememberPending(CHAT, second.priv, second.pub)).toBe(session.responder_pub);
  const { fp } = await keyOf(bob, session);
  expect(await secret.rememberPending(CHAT, second.priv, second.pub)).toBe(session.responder_pub);
  expect(await keyOf(bob, session)).toMatchObject({ fp });
});

test("keys move to another device of the same person", async () => {
  const sessions = { one: await agree("one"), two: await agree("two") };
  const first = await keyOf(ann, sessions.one, "one");
  await keyOf(ann, sessions.two, "two");
  // This chat has a half but no derived key, so it is neither exported nor counted as skipped.
  await agree("waiting");
  use(ann);
  const { keys, skipped } = await secret.exportChatKeys();
  expect([keys.map(({ chatId }) => chatId), skipped]).toEqual([["one", "two"], 0]);

  const [from, to] = [await secret.transferKeyPair(), await secret.transferKeyPair()];
  const blob = await secret.sealKeys("t1", from.priv, to.pub, keys);
  // The transfer id salts the key, so a blob sealed for "t1" can't be opened as "t2".
  await expect(secret.openKeys("t2", to.priv, from.pub, blob)).rejects.toThrow();
  // The sender's private half with its own public half gives another secret than the one shared
  // with the receiver.
  await expect(secret.openKeys("t1", from.priv, from.pub, blob)).rejects.toThrow();
  const opened = await secret.openKeys("t1", to.priv, from.pub, blob);

  const tablet = new IDBFactory();
  use(tablet);
  // Null can't be taken apart, and "AAAA" decodes to 3 bytes where a key needs 32. They stand
  // first to show that a damaged entry doesn't stop those after it.
  const damaged = [null, { ...opened[0], chatId: "three", raw: "AAAA" }] as typeof opened;
  expect(await secret.importChatKeys([...damaged, ...opened])).toBe(2);
  // Chats that already have a derived key keep it, so nothing is counted the second time.
  expect(await secret.importChatKeys(opened)).toBe(0);
  const moved = await secret.chatKey("one", sessions.one, "ann");
  expect(moved?.fp).toBe(first.fp);
  const cipher = await secret.encryptPayload(first.key, { t: "still here", e: [] });
  expect(await secret.decryptPayload(moved!.key, cipher)).toMatchObject({ t: "still here" });

  const noList = await secret.sealKeys("t1", from.priv, to.pub, { keys } as never);
  expect(await secret.openKeys("t1", to.priv, from.pub, noList)).toEqual([]);
});

test("the transfer code keeps its leading zeros", async () => {
  // SHA-256 of these bytes begins with a number that ends in few digits
  const pub = findPublicKey((number) => number % 1_000_000 < 1000);
  const number = createHash("sha256").update(pub).digest().readUInt32BE() % 1_000_000;
  const code = await secret.transferCode(pub.toString("base64"));
  expect(code).toMatch(/^000\d{3}$/);
  expect(Number(code)).toBe(number);
});

/**
 * Counts up in bytes 1 to 4 until the hash fits; about one in a thousand does. The fill value 4
 * also gives the leading byte of an uncompressed point, but the rest needn't lie on the curve,
 * since the code only hashes it.
 */
function findPublicKey(fits: (number: number) => boolean): Buffer {
  for (let n = 0; ; n++) {
    const bytes = Buffer.alloc(65, 4);
    bytes.writeUInt32BE(n, 1);
    if (fits(createHash("sha256").update(bytes).digest().readUInt32BE())) return bytes;
  }
}

test("the file cache drops what was used longest ago and takes nothing over 25 MiB", async () => {
  await secret.storeCipherFile("file 1", new ArrayBuffer(1));
  // No upgrade step is given here, so the stores must exist already: the call above has created
  // them.
  const database = await openDB("velk-secret", 2);
  // Fills the cache to 300 files, used at 1002 to 1300, while "file 1" dates from 1000 and is the
  // oldest.
  for (let n = 2; n <= 300; n++) {
    void database.put("files", new ArrayBuffer(n), `file ${n}`);
    await database.put("filesAt", 1000 + n, `file ${n}`);
  }
  database.close();
  vi.setSystemTime(2000);
  // Reading counts as use: "file 1" moves from 1000 to 2000 and is no longer the next to go.
  expect((await secret.cachedCipherFile("file 1"))?.byteLength).toBe(1);
  await secret.storeCipherFile("too large", new ArrayBuffer(25 * MIB + 1));
  expect(await secret.cachedCipherFile("too large")).toBeNull();
  // Still there, so the refused file pushed nothing out. This read also renews "file 2", which
  // leaves "file 3", used at 1003, as the oldest when the next file comes in.
  expect(await secret.cachedCipherFile("file 2")).not.toBeNull();
  await secret.storeCipherFile("largest", new ArrayBuffer(25 * MIB));
  expect(await secret.cachedCipherFile("largest")).not.toBeNull();
  expect(await secret.cachedCipherFile("file 3")).toBeNull();
  expect(await secret.cachedCipherFile("file 1")).not.toBeNull();
});

test("a wipe leaves nothing, and nothing is written behind it", async () => {
  const session = await agree();
  await keyOf(ann, session);
  await secret.storeCipherFile("a", new ArrayBuffer(3));
  const { keys } = await secret.exportChatKeys();
  // Freezing comes before the wipe, so that work still under way can't write again once the stores
  // are empty.
  caches.freezeCaches();
  expect(await secret.wipeSecretKeys()).toBe(true);

  const { priv, pub } = await secret.newKeyPair();
  // The three writers refuse differently: a pending half fails loudly, an import counts nothing,
  // and the file cache stays silent.
  await expect(secret.rememberPending("new", priv, pub)).rejects.toThrow();
  expect(await secret.importChatKeys(keys)).toBe(0);
  await secret.storeCipherFile("b", new ArrayBuffer(3));
  const database = await openDB("velk-secret", 2);
  for (const store of ["keys", "files", "filesAt"]) expect(await database.count(store)).toBe(0);
  database.close();
});

test("a page that holds the database open stops neither a wipe nor a chat", async () => {
  // An open connection at version 1 holds up the upgrade to version 2, so the wipe reports false
  // until it is closed.
  const older = await openDB("velk-secret", 1);
  expect(await secret.wipeSecretKeys()).toBe(false);
  older.close();
  expect(await secret.wipeSecretKeys()).toBe(true);
});
