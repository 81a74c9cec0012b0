/*
 * Runs the real client against a test service, with Anna as the page and Boris as a guest who
 * calls the service directly. Each test starts with inviteBoris, which gives an invitation that is
 * not accepted yet; accept then brings the shared key that writing and sealing need. The checks
 * compare two views: rows, which is what Anna's page shows, and held, which is what the service
 * stores, decrypted with the chat's key.
 */
import "fake-indexeddb/auto";
import { afterEach, expect, it, vi } from "vitest";
import { WebSocket } from "ws";
import type { Chat, Message } from "@/server/api/records";
import { loadSecretChats, type SecretPayload } from "@/server/secret";
import { Guest } from "../../../../service/resources/chat-people";
import { playPage } from "../../../../service/test-page";
import { startTestService } from "../../../../service/test-service";
// prepared before the first test: the page's own copy comes with its settings
import "..";

let close = () => {};
afterEach(() => {
  // Before the globals are restored, because closing still dispatches an event on the stubbed
  // window.
  close();
  // A test that fails before its own setup is done then doesn't close the previous client a second
  // time.
  close = () => {};
  vi.unstubAllGlobals();
});

/** Anna's client without its screens, in a secret chat that Boris accepts when the test wants it. */
async function inviteBoris() {
  const at = await startTestService();
  const boris = new Guest(at, await at.join("boris"));
  const anna = await at.join("anna");
  const storage = new Map([
    ["access_token", anna.access],
    ["cache_user", JSON.stringify({ id: anna.id, username: "anna" })],
  ]);
  // Makes the imports below load the client anew, so that no conversations, keys or toasts are
  // left from the test before. The globals are stubbed first, for modules that look at them while
  // loading.
  vi.resetModules();
  vi.stubGlobal("window", new EventTarget());
  playPage(at, storage);
  vi.stubGlobal("WebSocket", WebSocket);

  const client = await import("..");
  const { toasts } = await import("@/platform/toast");
  const { forgetSharedReads } = await import("@/server/http");
  client.setWaits({ poll: 50 });
  const chatId = await client.startSecretChat(boris.id);
  const stops = [client.followConversation(chatId, true), client.openSecretMessages(chatId)];
  close = () => {
    for (const stop of stops) stop();
    window.dispatchEvent(new CustomEvent("velk:session-cleared"));
  };

  const conversation = client.conversationOf(chatId);
  const { state } = client.secretAccessOf(chatId);
  const rows = () => {
    const list = conversation.list.get();
    return (list?.order ?? []).map((key) => {
      const row = list!.byKey.get(key)!;
      // Opened fields win over those of the record, so content is the decrypted text where there
      // is one.
      return { ...row, ...row.opened?.fields };
    });
  };
  const secrets = await loadSecretChats();
  return {
    service: at.service,
    client,
    boris,
    chatId,
    state,
    rows,
    toasts: () => toasts.get().map(({ text }) => text),
    async accept() {
      // Boris's private half is thrown away: the tests read with Anna's key, which both halves
      // lead to.
      const { pub } = await secrets.newKeyPair();
      await boris.call("POST", `/secret-chats/${chatId}/accept/`, { pub, device_id: "b" });
      forgetSharedReads();
      await client.refreshChat(conversation);
      // Until the key is there sealedCourierFor refuses to send, and held and seal have nothing to
      // work with.
      await vi.waitFor(() => expect(state.get()?.key).toBeTruthy());
    },
    // Gives the keys of the new rows, or an empty list when nothing was sent. What is in `more`
    // goes into the content, and `rest` lies beside it, such as replyTo.
    write: (text: string, rest: object = {}, more: object = {}) =>
      client.outbox.send(chatId, { content: { text, entities: [], files: [], ...more }, ...rest }),
    /** What the service holds, and what somebody with the key reads in it. */
    async held(): Promise<Array<Message & { payload: SecretPayload | null }>> {
      // Fetched as Boris, so that a check sees what has reached the service and not what Anna's
      // page remembers.
      const { messages } = await boris.call("GET", `/messages/sync/?chat=${chatId}`);
      const key = state.get()!.key!.key;
      return Promise.all(
        messages.map(async (message: Message) => ({
          ...message,
          payload: await secrets.decryptPayload(key, message.cipher!),
        })),
      );
    },
    seal: (payload: SecretPayload) => secrets.encryptPayload(state.get()!.key!.key, payload),
  };
}

it("sends nothing before there is a key, and afterwards only what is sealed", async () => {
  const { accept, write, state, rows, held, toasts, client, chatId } = await inviteBoris();
  // This device has its own half, but without an acceptance there is no other half to make a key
  // from.
  await vi.waitFor(() => expect(state.get()).toMatchObject({ key: null, localHalf: true }));
  expect(write("Рано")).toEqual([]);
  expect(toasts()).toEqual(["Ключ этого секретного чата не на этом устройстве"]);

  await accept();
  const sound = { id: "s", url: "/s", name: "Гонг" };
  expect(write("Со звуком", {}, { sound })).toEqual([]);
  expect(toasts()).toContain("Звуки в секретный чат не отправляются");
  // A plain object is enough, as its size alone decides: 51 MB is over the limit of 50 and the
  // file is filtered out before anything reads it. The words were to go with the first file, so
  // with no file left no row is drawn at all.
  const file = { size: 51 * 2 ** 20, name: "фильм.mp4", type: "video/mp4" };
  expect(write("Смотри", {}, { files: [{ id: "f", file, mode: "file", url: "", dims: null }] })).toEqual([]);
  expect(toasts()).toContain("В секретный чат — файлы до 50 МБ");
  // Content without files or a recording gets no courier, and here no reason is shown either.
  const sticker = { id: "s", file_url: "/s" };
  expect(client.outbox.send(chatId, { content: { sticker } })).toEqual([]);

  const [key] = write("Ключ под третьим цветком");
  // The reply names the first message by its key on this page; further down the stored record must
  // have the server's id in its place.
  expect(write("А замок?", { replyTo: { key, quote: "цветком" } })).toHaveLength(1);
  await vi.waitFor(() => expect(rows().map(({ delivery }) => delivery)).toEqual([undefined, undefined]));
  expect(rows().map(({ content, reply_to }) => [content, reply_to?.quote])).toEqual([
    ["Ключ под третьим цветком", undefined],
    ["А замок?", "цветком"],
  ]);
  const [first, second] = await held();
  expect(first).toMatchObject({ payload: { t: "Ключ под третьим цветком" } });
  expect(second).toMatchObject({ reply_to: { id: first!.id }, payload: { t: "А замок?", q: "цветком" } });
  // The decrypted payload was added by held and has to be taken out, or its plain text would match
  // below.
  const { payload: _, ...asStored } = second!;
  expect(JSON.stringify(asStored)).not.toMatch(/замок|цветком/);
});

it.each([true, false])(
  "neither loses nor doubles a message whose answer is lost (`client_id` ignored: %s)",
  async (ignoresClientId) => {
    const { service, accept, write, rows, held } = await inviteBoris();
    await accept();
    service.settings({ ignoresClientId });
    // The service stores the message, but its answer doesn't arrive, so the client can't tell this
    // from a failure.
    service.plan("POST /messages/", { cut: "after" });
    // The same words twice on purpose: text can't tell the two apart. Where the service ignores
    // client_id, only the cipher kept as the row's sign can.
    write("Ключ под ковриком");
    write("Ключ под ковриком");
    await vi.waitFor(() => expect(rows().map(({ delivery }) => delivery)).toEqual([undefined, undefined]));
    expect(rows().map(({ content }) => content)).toEqual(["Ключ под ковриком", "Ключ под ковриком"]);
    expect(await held()).toHaveLength(2);
  },
);

it("reads what others sealed, and keeps a file's only key when its words are changed", async () => {
  const { accept, boris, chatId, rows, held, seal, client } = await inviteBoris();
  await accept();
  // The key and iv are never used to decrypt: the message is sent without a file, so the row has
  // no address to load from and stays in the loading state.
  const media = { k: "file", mime: "text/plain", name: "план.txt", key: "k", iv: "i", size: 5 } as const;
  const mine = await seal({ t: "План", e: [], q: "где?", m: media });
  // Imported here to get the copy that the client uses since the modules were reset, and so to
  // send as Anna.
  const { api } = await import("@/server/api");
  await api.sendSecretMessage(chatId, mine);
  await boris.call("POST", "/messages/", { chat: chatId, cipher: await seal({ t: "Вижу", e: [] }) });
  // This one doesn't open with the chat's key, so its payload is null and the row shows the notice
  // instead of a text.
  await boris.call("POST", "/messages/", { chat: chatId, cipher: "AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA" });
  await vi.waitFor(() =>
    expect(rows().map(({ content }) => content)).toEqual([
      "План",
      "Вижу",
      "🔒 Сообщение не открывается на этом устройстве",
    ]),
  );
  expect(rows()[0]!.opened).toMatchObject({ state: "loading", media: { name: "план.txt" } });

  await client.editSealed(chatId, rows()[0]!._key, { text: "Новый план", entities: [] });
  // The new cipher must still carry the quote and the media, since an edit seals the entire
  // payload again and anything left out would be lost.
  expect((await held())[0]).toMatchObject({
    is_edited: true,
    payload: { t: "Новый план", q: "где?", m: media },
  });
  await vi.waitFor(() => expect(rows()[0]!.content).toBe("Новый план"));
});

it("opens by itself when another tab has fetched the key", async () => {
  const { boris, chatId, state, client } = await inviteBoris();
  const secrets = await loadSecretChats();
  // Takes away the half made for the invitation. Once Boris has accepted, the chat is active but
  // this page can't work out a key, hence localHalf false below.
  await secrets.wipeSecretKeys();
  const { pub } = await secrets.newKeyPair();
  await boris.call("POST", `/secret-chats/${chatId}/accept/`, { pub, device_id: "b" });
  await vi.waitFor(async () => {
    await client.refreshChat(client.conversationOf(chatId));
    expect(state.get()).toMatchObject({ session: { state: "active" }, key: null, localHalf: false });
  });
  // Puts a finished key into storage without telling the page, as another tab would; the focus
  // event then makes the page look again.
  await secrets.importChatKeys([{ chatId, myPub: pub, fp: "AB", raw: btoa("k".repeat(32)) }]);
  window.dispatchEvent(new Event("focus"));
  await vi.waitFor(() => expect(state.get()?.key?.fp).toBe("AB"));
});

it("leaves no invitation behind where the device can't keep the key", async () => {
  const { boris, client } = await inviteBoris();
  const secretChats = async () =>
    (await boris.call("GET", "/chats/")).filter(({ kind }: Chat) => kind === "secret").length;
  // The one that inviteBoris has made; the count must not grow.
  expect(await secretChats()).toBe(1);
  vi.spyOn(IDBObjectStore.prototype, "put").mockImplementation(() => {
    throw new DOMException("The object could not be cloned.", "DataCloneError");
  });
  // The empty message comes from refuseToStore. The pair is stored before the chat is created, so
  // a failure here stops the invitation from going out.
  await expect(client.startSecretChat(boris.id)).rejects.toThrow(/^$/);
  vi.restoreAllMocks();
  expect(await secretChats()).toBe(1);
});

it("can read a chat whose invitation went out, though its answer was lost", async () => {
  const { service, boris, client } = await inviteBoris();
  // The chat comes into being on the service, yet startSecretChat fails and never learns its id.
  service.plan("POST /secret-chats/", { cut: "after" });
  await expect(client.startSecretChat(boris.id)).rejects.toThrow();
  const { pub } = await (await loadSecretChats()).newKeyPair();
  const chats: Chat[] = await boris.call("GET", "/chats/");
  const invitations = chats.filter(({ kind }) => kind === "secret");
  // One from inviteBoris and one whose answer was lost.
  expect(invitations).toHaveLength(2);
  for (const { id } of invitations) {
    await boris.call("POST", `/secret-chats/${id}/accept/`, { pub, device_id: "b" });
    await client.refreshChat(client.conversationOf(id));
    await client.secretAccessOf(id).lookAgain();
    // Works for the lost one too, because its pair was remembered before the request and without a
    // chat id.
    expect(client.secretAccessOf(id).state.get()).toMatchObject({ key: { emoji: expect.anything() } });
  }
});
