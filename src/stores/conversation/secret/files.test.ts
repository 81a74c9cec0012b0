import { expect, it, vi } from "vitest";
import { conversationOf } from "../conversations";
import { holdSecretFiles, keepSecretFile } from "./files";
import { applyDecryptedPayload, decryptedPayloads, secretMediaCache } from "./payloads";

it("holds opened files of 200 MB together, and those of an open chat whatever they weigh", () => {
  const revoke = vi.spyOn(URL, "revokeObjectURL").mockImplementation(() => {});
  const media = { k: "file", mime: "", name: "a", iv: "", size: 150 * 1024 ** 2 } as const;
  const seen = (chatId: string) => {
    decryptedPayloads.set(chatId, { t: "", e: [], m: { ...media, key: chatId } });
    const message = { id: chatId, created_at: "1", cipher: chatId, file_url: "s3://a" };
    const { take, change } = conversationOf(chatId);
    take({ from: "newest", messages: [message], hasOlder: false, hasNewer: false });
    const leave = holdSecretFiles(chatId);
    keepSecretFile(chatId, chatId, media, `blob:${chatId}`);
    change(chatId, (row) => applyDecryptedPayload(row, decryptedPayloads.get(chatId)!));
    return leave;
  };
  const leaveFirst = seen("first");
  seen("second")();
  expect([...secretMediaCache.keys()]).toEqual(["first"]);
  seen("third");
  leaveFirst();
  expect([...secretMediaCache.keys()]).toEqual(["third"]);
  expect(revoke.mock.calls).toEqual([["blob:second"], ["blob:first"]]);
  // opened anew by the next window
  expect(conversationOf("first").rowOf("first")?.opened?.state).toBe("loading");
});
