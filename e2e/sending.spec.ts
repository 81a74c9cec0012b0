/*
 * Tests how messages leave the client: mostly through the outbox alone, on a page without screens,
 * and at the end also through the real window. openChat puts a running chat on the page's
 * globalThis, the senders hand content to its outbox, and show turns the rows into short strings
 * to compare. The service is told to hold, refuse or cut requests, which makes the states in
 * between visible. Keys returned by a send are what cancel and retry work on.
 */
import type { Content } from "@/stores/conversation";
import { expect, openChat as openRow, type Person, type RunningService, test, write } from "./fixtures";
import type { startChatting } from "./lab/chatting";

const POST = "POST /messages/";
const UPLOAD = "POST /upload/";

declare global {
  // These live in the page, not in the test, and are gone after a reload; openChat has to run
  // again before anything uses them.
  var chat: ReturnType<typeof startChatting>;
  var stopFollowing: () => void;
}

/** What a test says of a row: "caption|photo-1.png|uploading". */
const show = ({ page }: Person): Promise<string[]> =>
  page.evaluate(() =>
    chat.rows().map(({ content, file_name, voice_url, delivery }) => {
      // A cancelled message is a failed one with a mark, and is told apart only here. A row
      // without a delivery has arrived, so its string has no third part: "look|1.txt|uploading"
      // becomes "look|1.txt".
      const state = delivery?.state === "failed" && delivery.cancelled ? "cancelled" : delivery?.state;
      // A recording without a file name shows as "voice". Empty parts fall out, so a refused one
      // without a caption reads "voice|failed".
      return [content, file_name ?? (voice_url && "voice"), state].filter(Boolean).join("|");
    }),
  );

/** Anna's page without screens, in a chat with Boris. */
async function openChat(service: RunningService, anna: Person): Promise<void> {
  // An empty change is used to read Boris's profile for his id.
  const boris = service.setProfile("boris", {}).id;
  await anna.page.evaluate(async (id) => {
    // When the chat exists, the request is refused and the error brings the id of that chat. This
    // lets the function run a second time after a reload.
    const chatId = await lib.api.createDirectChat(id).then(
      (made) => made.id,
      (error) => error.chatId, // they have one
    );
    globalThis.chat = (await lib.loadChatting()).startChatting(chatId);
    globalThis.stopFollowing = chat.follow();
  }, boris);
  // The list is null until it has loaded; the tests read rows only after that.
  await expect.poll(() => anna.page.evaluate(() => chat.list.get() !== null)).toBe(true);
}

/** Sends this many small files with a caption; gives their keys. */
const sendFiles = ({ page }: Person, count: number, fields: object = {}): Promise<readonly string[]> =>
  page.evaluate(
    ({ count, fields }) => {
      const files = Array.from({ length: count }, (_, at) => {
        // The first file is "1.txt" with 2000 zeros; the twelfth is "12.txt" with "11" 2000 times,
        // 4000 characters. The contents differ, so no two files are alike.
        const file = new File([`${at}`.repeat(2000)], `${at + 1}.txt`, { type: "text/plain" });
        return { id: `att-${at}`, file, mode: "file" as const, url: URL.createObjectURL(file), dims: null };
      });
      const content = { text: "look", entities: [], files };
      // The keys come back while the files may still be on their way, so a test can cancel or
      // watch them at once.
      return chat.outbox.send(chat.chatId, { content, ...fields });
    },
    { count, fields },
  );

test("files go out in albums of ten, one after another, the words under the first", async ({
  service,
  openLab,
}) => {
  const anna = await openLab("anna");
  await openChat(service, anna);
  await anna.page.evaluate(() => {
    chat.outbox.send(chat.chatId, { content: { text: "hi", entities: [], files: [] } });
  });
  await expect.poll(() => show(anna)).toEqual(["hi"]);
  const [target] = await anna.page.evaluate(() => chat.rows().map(({ _key }) => _key));
  // Held before the files are sent, so the first upload stays unfinished and the states can be
  // read at leisure.
  service.hold(UPLOAD);
  await sendFiles(anna, 12, { replyTo: { key: target, quote: "h" }, silent: true });
  await service.whenHeld(UPLOAD);
  const waiting = await show(anna);
  // Row 0 is "hi". Only the first file is going up; the second waits for its turn.
  expect([waiting[1], waiting[2]]).toEqual(["look|1.txt|uploading", "2.txt|queued"]);
  service.release(UPLOAD);
  const names = Array.from({ length: 12 }, (_, at) => `${at + 1}.txt`);
  await expect.poll(() => show(anna)).toEqual(["hi", "look|1.txt", ...names.slice(1)]);

  const sent = await anna.page.evaluate(() => chat.rows().slice(1));
  // Twelve files make albums of ten and two: rows 0 to 9 share one id, rows 10 and 11 another.
  expect(new Set(sent.slice(0, 10).map(({ album_id }) => album_id)).size).toBe(1);
  expect(sent[10]!.album_id).toBe(sent[11]!.album_id);
  expect(sent[10]!.album_id).not.toBe(sent[0]!.album_id);
  // The quote belongs to the first message alone. Array(11) spreads into eleven undefined values
  // for the others, the second album's first file among them.
  expect(sent.map(({ reply_to }) => reply_to?.quote)).toEqual(["h", ...Array(11)]);
  expect(sent.every(({ silent, download_only }) => silent && download_only)).toBe(true);
});

test("a cancel takes the files that still wait, and another try sends them as they were", async ({
  service,
  openLab,
}) => {
  const anna = await openLab("anna");
  await openChat(service, anna);
  service.hold(UPLOAD, "request");
  const keys = await sendFiles(anna, 3);
  await service.whenHeld(UPLOAD);
  // The keys cover both kinds at once: the file whose upload is held and the two still waiting
  // behind it.
  await anna.page.evaluate((all) => chat.outbox.cancel(chat.chatId, all), keys);
  const cancelled = ["look|1.txt|cancelled", "2.txt|cancelled", "3.txt|cancelled"];
  expect(await show(anna)).toEqual(cancelled);
  service.release(UPLOAD);

  // nobody looks at the chat meanwhile
  await anna.page.evaluate(() => stopFollowing());
  // The outbox has to do its work even though the chat is no longer followed.
  await anna.page.evaluate((all) => chat.outbox.retry(chat.chatId, all), keys);
  await expect.poll(() => show(anna)).toEqual(["look|1.txt", "2.txt", "3.txt"]);
  // Three in all, counting from before the cancel: the cancelled try sent no message, and the
  // second try sent one for each file.
  expect(service.requests(POST)).toHaveLength(3);
});

test("a file whose message is refused stays, and isn't uploaded twice when only the answer was lost", async ({
  service,
  openLab,
  expectedErrors,
}) => {
  expectedErrors.push(/400|ERR_EMPTY_RESPONSE|ERR_CONNECTION/);
  const anna = await openLab("anna");
  await openChat(service, anna);
  // The upload goes through and only the message after it is refused, so the row stays as failed.
  service.fail(POST, 400, { error: "Нет" });
  const keys = await sendFiles(anna, 1);
  await expect.poll(() => show(anna)).toEqual(["look|1.txt|failed"]);
  // Counting starts anew, so the upload of the first try isn't part of the one expected at the
  // end.
  service.forgetRequests();
  // The service handles the message but the connection breaks before the answer. The client has to
  // ask again by itself, as retry is called just once, and must do so without another upload.
  service.plan(POST, { cut: "after" });
  await anna.page.evaluate((all) => chat.outbox.retry(chat.chatId, all), keys);
  await expect.poll(() => show(anna)).toEqual(["look|1.txt"]);
  expect(service.requests(UPLOAD)).toHaveLength(1);
});

test("files and recordings outlive a page that closes while they go up", async ({
  service,
  openLab,
  expectedErrors,
}) => {
  expectedErrors.push(/400/); // the chat is there already
  const anna = await openLab("anna");
  await openChat(service, anna);
  service.hold(UPLOAD, "request");
  await sendFiles(anna, 2, { silent: true });
  await record(anna);
  await service.whenHeld(UPLOAD);
  // The reload must wait until two files and the recording are written down; whatever isn't stored
  // by then would be lost with the page.
  await expect.poll(() => countWritten(anna)).toBe(3);
  await anna.page.reload();
  service.release(UPLOAD);
  await openChat(service, anna);
  // Files and recording may arrive in either order, so the rows are sorted: the digit comes first,
  // then "look", then "voice".
  await expect.poll(async () => (await show(anna)).sort()).toEqual(["2.txt", "look|1.txt", "voice"]);
  // The options given to the first page must have been stored with the file, not only its content.
  const [first] = await anna.page.evaluate(() => chat.rows().filter(({ content }) => content === "look"));
  expect(first).toMatchObject({ silent: true, download_only: true });
  // One message for each item shows that the new page sent nothing twice.
  expect(service.requests(POST)).toHaveLength(3);
});

/** How many messages on their way a page that closes now leaves to the next one. */
const countWritten = ({ page }: Person) =>
  page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const opening = indexedDB.open("velk-letters");
        opening.onsuccess = () => {
          const counting = opening.result.transaction("letters").objectStore("letters").count();
          counting.onsuccess = () => resolve(counting.result);
          // Closing doesn't break off the count: IndexedDB lets a transaction that has begun
          // finish first. A connection left open could block a later upgrade or removal of the
          // database.
          opening.result.close();
        };
      }),
  );

/** Sends a voice message of three seconds. */
const record = ({ page }: Person): Promise<readonly string[]> =>
  page.evaluate(() => {
    const file = new File(["x".repeat(2000)], "voice.webm", { type: "audio/webm" });
    // The length is stated here, not measured: the file holds 2000 letters and no sound. It comes
    // back as voice_duration 3 in the test below.
    const recording = { file, kind: "audio" as const, seconds: 3, mirror: false, flip: false };
    return chat.outbox.send(chat.chatId, { content: { recording } });
  });

test("a recording that was refused waits for another try, whatever one looks at, and the page that comes", async ({
  service,
  openLab,
  expectedErrors,
}) => {
  expectedErrors.push(/400/);
  const anna = await openLab("anna");
  await openChat(service, anna);
  service.fail("POST /voice/upload/", 400, {});
  await record(anna);
  // The refusal may come after the chat is no longer followed, and must still reach the row.
  await anna.page.evaluate(() => stopFollowing());
  await expect.poll(() => show(anna)).toEqual(["voice|failed"]);
  await anna.page.reload();
  await openChat(service, anna);
  await expect.poll(() => show(anna)).toEqual(["voice|failed"]);
  // The rows are those of the new page, so the keys are read from them again.
  await anna.page.evaluate(() =>
    chat.outbox.retry(
      chat.chatId,
      chat.rows().map(({ _key }) => _key),
    ),
  );
  await expect.poll(() => show(anna)).toEqual(["voice"]);
  expect(await anna.page.evaluate(() => chat.rows()[0])).toMatchObject({ voice_duration: 3 });
});

test.describe("among friends", () => {
  // Applies only inside this block; the tests above run on the fixtures' own state.
  test.use({ state: "sample" });

  test("photos go up while one reads something else", async ({ service, open }) => {
    const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
    await Promise.all([openRow(anna, "Борис"), openRow(boris, "Анна")]);
    service.hold(UPLOAD, "request");
    await anna.page.getByRole("button", { name: "Прикрепить" }).click();
    // The wait has to begin before the click, or the event could pass unseen. It is awaited only
    // afterwards, since the chooser opens through that click.
    const choosing = anna.page.waitForEvent("filechooser");
    await anna.page.getByRole("menuitem", { name: "Фото" }).click();
    await (await choosing).setFiles(["public/icon-192.png", "public/icon-512.png"]);
    // Both pictures must stand ready in the composer before the text is sent, or the message could
    // leave without them.
    await expect(anna.page.getByRole("button", { name: "Редактировать фото" })).toHaveCount(2);
    await write(anna, "Новый значок");
    const album = anna.page.locator(".msg-row", { hasText: "Новый значок" });
    await expect(album).toContainText("Загружается: 2");
    // Anna leaves the chat while the uploads are still held, so they finish with another chat on
    // screen.
    await openRow(anna, "Мама");
    service.release(UPLOAD);
    const arrived = boris.page.locator(".msg-row", { hasText: "Новый значок" });
    await expect(arrived.getByRole("img")).toHaveCount(2);
    await openRow(anna, "Борис");
    await expect(album).not.toContainText("Загружается");
    // it needn't come back from the server
    await expect(album.locator("img").first()).toHaveAttribute("src", /^blob:/);
  });

  test("what is picked goes out at once, and leaves nothing behind when it can't", async ({
    service,
    openLab,
    expectedErrors,
  }) => {
    expectedErrors.push(/400/);
    const anna = await openLab("anna");
    await openChat(service, anna);
    await expect.poll(() => anna.page.evaluate(() => chat.record.get()?.id)).toBeTruthy();
    const sendAll = () =>
      anna.page.evaluate(async () => {
        const [entry] = await lib.api.getMyStickerPacks();
        // An entry is either a pack itself or a wrapper with the pack inside, so both shapes are
        // taken.
        const { id: packId } = "pack" in entry! ? entry.pack : entry!;
        const [[sticker], actions, { file_url }] = await Promise.all([
          lib.api.getStickers(packId),
          lib.api.getActions(),
          lib.api.uploadFile(new File(["sound"], "song.ogg", { type: "audio/ogg" })),
        ]);
        const track = { id: "song", file_url: file_url!, title: "Дом", artist: "Хор" };
        // An action that isn't solo is aimed at someone; the row is expected to name Boris as its
        // target.
        const action = actions.find(({ solo }) => !solo)!;
        const contents: Content[] = [
          { sticker: sticker! },
          { place: { lat: 0, lng: 37.6 } },
          { action: { ...action, id: action.id! } },
          { track, text: "listen" },
        ];
        // Nothing is awaited, so the function returns 4 while the messages are on their way and
        // the rows read next are the local copies.
        for (const content of contents) chat.outbox.send(chat.chatId, { content });
        return contents.length;
      });
    const newest = (count: number) =>
      anna.page.evaluate(
        (from) =>
          chat
            .rows()
            .slice(-from)
            .map((row) => {
              const { sticker, content, action_target: target, file_name, geo_lat, delivery } = row;
              const shown = [sticker?.id, content, target?.username, file_name, geo_lat];
              // Only null, undefined and empty text are dropped. Filtering by Boolean would also
              // lose the latitude 0, which is all that the row of the place has to show.
              return { isSent: !delivery, shown: shown.filter((part) => part != null && part !== "") };
            }),
        count,
      );
    const copies = await newest(await sendAll());
    // The last two parts are enough. The sticker has only its id and the place only its latitude,
    // while the track's file name is made of artist and title: "Хор — Дом.ogg".
    expect(copies.map(({ shown }) => shown.slice(-2))).toEqual([
      [expect.any(String)],
      [0],
      [expect.stringMatching(/ Борис$/), "Борис"],
      ["listen", "Хор — Дом.ogg"],
    ]);
    // the copies showed what came of them
    await expect.poll(() => newest(4)).toEqual(copies.map(({ shown }) => ({ shown, isSent: true })));

    const before = await show(anna);
    // Four refusals, one for each content that sendAll sends.
    service.fail(POST, 400, { error: "Нет" }, 4);
    await sendAll();
    // Unlike files and recordings, these don't stay as failed rows: the list must be just what it
    // was before.
    await expect.poll(() => show(anna)).toEqual(before);
    // The row is gone, but the words typed with the track are kept as a draft.
    expect(await anna.page.evaluate(() => localStorage.getItem("velk:drafts"))).toContain("listen");
  });
});
