/*
 * Checks the two limits on what secret chats keep in memory: the bytes of opened files and the
 * number of decrypted texts. Both tests fill the module's shared maps directly, with made-up
 * ciphers and keys, so nothing is really decrypted.
 */
import { expect, it, vi } from "vitest";
import { conversationOf } from "../conversations";
import { holdSecretFiles, keepSecretFile } from "./files";
import { dropUnusedTexts } from "./opening";
import { applyDecryptedPayload, decryptedPayloads, secretMediaCache } from "./payloads";

it("holds opened files of 200 MB together, and those of an open chat whatever they weigh", () => {
  const revoke = vi.spyOn(URL, "revokeObjectURL").mockImplementation(() => {});
  // One such file fits into 200 MB and two don't, so a second one forces a choice.
  const media = { k: "file", mime: "", name: "a", iv: "", size: 150 * 1024 ** 2 } as const;
  const seen = (chatId: string) => {
    decryptedPayloads.set(chatId, { t: "", e: [], m: { ...media, key: chatId } });
    const message = { id: chatId, created_at: "1", cipher: chatId, file_url: "s3://a" };
    const { take, change } = conversationOf(chatId);
    take({ from: "newest", messages: [message], hasOlder: false, hasNewer: false });
    const leave = holdSecretFiles(chatId);
    keepSecretFile(chatId, chatId, media, `blob:${chatId}`);
    // Comes after the file is kept: with its key in the cache the row becomes ready instead of
    // loading.
    change(chatId, (row) => applyDecryptedPayload(row, decryptedPayloads.get(chatId)!));
    return leave;
  };
  const leaveFirst = seen("first");
  // Left at once: 300 MB are held, the first chat is still open and is passed over, so the second
  // one's file goes.
  seen("second")();
  expect([...secretMediaCache.keys()]).toEqual(["first"]);
  seen("third");
  // Again 300 MB, but now the third chat is the open one and the first has to give way.
  leaveFirst();
  expect([...secretMediaCache.keys()]).toEqual(["third"]);
  expect(revoke.mock.calls).toEqual([["blob:second"], ["blob:first"]]);
  // opened anew by the next window
  expect(conversationOf("first").rowOf("first")?.opened?.state).toBe("loading");
});

it("forgets what was read in secret chats once no message in memory says it", () => {
  // Dropping starts only above 2000 texts, so 2001 are just enough.
  for (let at = 0; at < 2001; at++) decryptedPayloads.set(`cipher-${at}`, { t: "Тайна", e: [] });
  const message = { id: "1", created_at: "1", cipher: "cipher-7" };
  conversationOf("told").take({ from: "newest", messages: [message], hasOlder: false, hasNewer: false });
  dropUnusedTexts();
  // The filter leaves out the entries of the test above, whose ciphers are chat ids.
  expect([...decryptedPayloads.keys()].filter((cipher) => cipher.startsWith("cipher"))).toEqual(["cipher-7"]);
});
