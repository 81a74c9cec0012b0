/*
 * Checks the encryption of secret chats without screens, by calling the client's own functions
 * through lib inside the pages. A chat needs invite from one side and then accept from the other;
 * only with both halves does chatKey give a key, which send and read then use. The tests compare
 * what different devices can open, and search the service's memory for texts and keys. The helpers
 * return plain strings, because they run in the page and their results have to cross over to the
 * test.
 */
import { expect, type Person, test } from "./fixtures";
import { memoryOf, wordsIn } from "./traces";

const TEXT = "Ключ под третьим цветком";
const FILE_TEXT = "Банка с вареньем стоит за книгами";

/** From now on this page hears at once what the other one does. */
const connect = ({ page, id }: Person): Promise<void> =>
  page.evaluate((userId) => lib.socket.connectUserSocket(userId).waitOpen(), id);

function invite({ page }: Person, peer: Person): Promise<string> {
  return page.evaluate(async (peerId) => {
    const secrets = await lib.loadSecretChats();
    const { priv, pub } = await secrets.newKeyPair();
    const chat = await lib.api.createSecretChat(peerId, pub, lib.deviceId());
    // The pair is stored under the chat's id, which the service gives out, so this can only follow
    // the creation. Without the stored private half Anna could never work out the key once Boris
    // accepts.
    await secrets.rememberPending(chat.id!, priv, pub);
    return chat.id!;
  }, peer.id);
}

function accept({ page }: Person, chatId: string): Promise<void> {
  return page.evaluate(async (id) => {
    const secrets = await lib.loadSecretChats();
    const { priv, pub } = await secrets.newKeyPair();
    // The argument is awaited before the call is made, so Boris's pair is on his device before the
    // service hears that he accepted. What rememberPending returns is sent as his public half.
    await lib.api.acceptSecretChat(id, await secrets.rememberPending(id, priv, pub), lib.deviceId());
  }, chatId);
}

/** The emoji that two people compare; null on a device without the key. */
function emojiOf({ page, id }: Person, chatId: string): Promise<string | null> {
  return page.evaluate(
    async ([chatId, userId]) => {
      const secrets = await lib.loadSecretChats();
      // The chat is asked for anew on every call, so a repeated call sees an acceptance that has
      // come in the meantime.
      const { secret } = await lib.api.getChat(chatId);
      const key = await secrets.chatKey(chatId, secret, userId);
      return key && secrets.fingerprintEmoji(key.fp);
    },
    [chatId, id] as const,
  );
}

/** Sends a text with a file; gives what must stay between the two: the keys of the chat and of the file. */
function send({ page, id }: Person, chatId: string): Promise<string[]> {
  return page.evaluate(
    async ([chatId, userId, text, fileText]) => {
      const secrets = await lib.loadSecretChats();
      const { secret } = await lib.api.getChat(chatId);
      const chat = await secrets.chatKey(chatId, secret, userId);
      if (!chat) throw new Error("no key");
      const file = new File([fileText], "варенье.txt", { type: "text/plain" });
      // Each file gets a key and iv of its own. The upload carries only the encrypted blob under
      // the neutral name secret.bin; the true name and type travel in the message.
      const { blob, key, iv } = await secrets.encryptFile(file);
      const { file_url, file_size } = await lib.api.uploadFile(new File([blob], "secret.bin"));
      // The file's key goes into the payload, which is then encrypted with the chat's key. Whoever
      // can open the message can open the file, and nobody needs the file's key separately.
      const meta = { k: "file", mime: file.type, name: file.name, key, iv, size: file.size } as const;
      const cipher = await secrets.encryptPayload(chat.key, { t: text, e: [], m: meta });
      await lib.api.sendSecretMessage(chatId, cipher, null, { file_url, file_size });
      // This device is in one secret chat, so the export adds one key to that of the file; the
      // test relies on there being two in all.
      const { keys } = await secrets.exportChatKeys();
      return [key, ...keys.map(({ raw }) => raw)];
    },
    [chatId, id, TEXT, FILE_TEXT] as const,
  );
}

/** The newest message as this device opens it: its text, and its file's name and content. */
function read({ page, id }: Person, chatId: string): Promise<string[] | null> {
  return page.evaluate(
    async ([chatId, userId]) => {
      const secrets = await lib.loadSecretChats();
      const { secret } = await lib.api.getChat(chatId);
      const chat = await secrets.chatKey(chatId, secret, userId);
      // Entries without a cipher are passed over, so the last encrypted message is found even if
      // something else follows it.
      const message = (await lib.api.syncMessages(chatId)).messages.findLast(({ cipher }) => cipher);
      const payload = chat && (await secrets.decryptPayload(chat.key, message!.cipher!));
      // A device without the chat's key ends up here too, since payload is then null. So null
      // stands for "can't read", but also for a message without a file.
      if (!payload?.m) return null;
      const reply = await fetch(await lib.api.signMedia(message!.file_url!));
      const file = await secrets.decryptFile(await reply.arrayBuffer(), payload.m);
      return [payload.t, payload.m.name, await file.text()];
    },
    [chatId, id] as const,
  );
}

test("two people share what the service can't read", async ({ service, openLab }) => {
  const [anna, boris] = await Promise.all([openLab("anna"), openLab("boris")]);
  // Anna's page is connected before the invitation, so that it is listening when Boris accepts.
  await connect(anna);
  const chat = await invite(anna, boris);
  // Her own half alone gives no key: Boris hasn't added his yet.
  expect(await emojiOf(anna, chat)).toBeNull();
  await accept(boris, chat);

  const emoji = await emojiOf(boris, chat);
  expect(emoji?.split(" ")).toHaveLength(8);
  // Boris has the key right after accepting, while Anna's page may learn of it a moment later,
  // hence the poll.
  await expect.poll(() => emojiOf(anna, chat)).toBe(emoji);

  const keys = await send(anna, chat);
  expect(await read(boris, chat)).toEqual([TEXT, "варенье.txt", FILE_TEXT]);

  const memory = memoryOf(service);
  const { cipher } = service.requests("POST /messages/")[0]!.body as { cipher: string };
  // A control: the cipher is found in the memory, so the searches that follow do look where the
  // messages lie.
  expect(memory.includes(cipher)).toBe(true);
  expect(wordsIn(memory, [TEXT, FILE_TEXT, "варенье", ...keys])).toEqual([]);
  expect(keys).toHaveLength(2);
  // The keys were searched for as base64 text above; here the same keys are searched for as raw
  // bytes.
  for (const key of keys) expect(memory.includes(Buffer.from(key, "base64")), key).toBe(false);
});

test("another device reads along only with the keys of the first", async ({ openLab }) => {
  const [anna, boris] = await Promise.all([openLab("anna"), openLab("boris")]);
  const chat = await invite(anna, boris);
  await accept(boris, chat);
  await send(anna, chat);
  expect(await read(boris, chat)).not.toBeNull();

  // The same account on a second device, which starts without any pair of its own.
  const phone = await openLab("boris", "boris-phone");
  expect(await read(phone, chat)).toBeNull();
  await phone.page.evaluate(async (id) => {
    const secrets = await lib.loadSecretChats();
    const { priv, pub } = await secrets.newKeyPair();
    await secrets.rememberPending(id, priv, pub);
  }, chat);
  // a new key pair doesn't help the phone: the chat was agreed with the other device's
  expect(await read(phone, chat)).toBeNull();

  // The handle leaves the pair in the phone's page, private half included, for the last step,
  // which must use this very pair. Only the code is taken out, as a person would read it from the
  // screen.
  const pair = await phone.page.evaluateHandle(async () => {
    const secrets = await lib.loadSecretChats();
    const pair = await secrets.transferKeyPair();
    return { ...pair, ...(await lib.api.createKeyTransfer(pair.pub)) };
  });
  const code = await pair.evaluate(({ code }) => code!);
  await boris.page.evaluate(async (code) => {
    const secrets = await lib.loadSecretChats();
    const { id, pub } = await lib.api.lookupKeyTransfer(code);
    const own = await secrets.transferKeyPair();
    const { keys } = await secrets.exportChatKeys();
    // Boris seals with his private half and the phone's public one; the phone opens with its
    // private half and his public one. Both sides must name the same transfer id.
    const blob = await secrets.sealKeys(id!, own.priv, pub!, keys);
    await lib.api.sendKeyTransferBlob(
      id!,
      blob,
      own.pub,
      keys.map(({ chatId }) => chatId),
    );
  }, code);
  await pair.evaluate(async ({ id, priv }) => {
    const secrets = await lib.loadSecretChats();
    // A single poll is enough, because the blob was sent in the step before.
    const { blob, old_pub } = await lib.api.pollKeyTransfer(id!);
    await secrets.importChatKeys(await secrets.openKeys(id!, priv, old_pub!, blob!));
  });
  expect(await read(phone, chat)).toEqual([TEXT, "варенье.txt", FILE_TEXT]);
});

test("a device whose session was ended has no keys left", async ({ service, openLab, expectedErrors }) => {
  expectedErrors.push(/401/);
  const [anna, boris] = await Promise.all([openLab("anna"), openLab("boris")]);
  const chat = await invite(anna, boris);
  await accept(boris, chat);
  expect(await emojiOf(boris, chat)).not.toBeNull();

  service.endSession("boris", boris.device);
  // the next answer of the server says so
  await expect(boris.page.evaluate(() => lib.api.getChats())).rejects.toThrow();
  // The page moves by itself once it learns that its session has ended. Asking for the keys
  // earlier could fail, as a navigation breaks off a running evaluate.
  await boris.page.waitForURL("**/chat");
  const hasKey = () =>
    boris.page.evaluate(async (id) => (await lib.loadSecretChats()).hasLocalHalf(id), chat);
  expect(await hasKey()).toBe(false);
});
