/*
 * Plays secret chats through the screens of two people and then looks for their words wherever
 * they might have been left. The first test goes from the invitation through text, photos, a file,
 * an edit and a reload; the second through drafts, refusals, edits and a page closed in the middle
 * of sending. Both gather snapshots of the service's memory and of the browsers' storages, and
 * expect wordsIn to find none of the secret words there. The moment of a snapshot matters, because
 * a word that lay somewhere for a short while shows only in one taken at that time.
 */
import type { Locator } from "@playwright/test";
import { composerOf, expect, openChat, type Person, scrollTo, test, write } from "./fixtures";
import { memoryOf, storagesOf, wordsIn } from "./traces";

test.use({ state: "sample" });

/**
 * Fragments are enough: the first is part of the longer message sent below. The small "кизил" is
 * in the file's name, the capital one in the file's text, so name and content are both looked for.
 */
const WORDS = ["под третьим цветком", "Девять открыток", "Десять открыток", "кизил", "Кизил", "недописанное"];

const roomOf = ({ page }: Person, name: string) => page.getByRole("region", { name });

async function openMenuOf({ page }: Person, item: string): Promise<void> {
  await page.getByRole("button", { name: "Меню чата" }).click();
  await page.getByRole("menuitem", { name: item }).click();
}

/** One invites, the other accepts, and both stand in the chat. */
async function openSecretChat(anna: Person, boris: Person): Promise<void> {
  // Anna must have her ordinary chat with Boris open already, since the menu is that of the chat
  // on screen.
  await openMenuOf(anna, "Секретный чат");
  await anna.page.getByRole("button", { name: "Понятно, создать секретный чат" }).click();
  await expect(
    anna.page.getByText("Ждём, когда Борис примет секретный чат на своём устройстве."),
  ).toBeVisible();
  // No chat is opened for Boris beforehand: he gets to the secret one through the invitation shown
  // on his page.
  await boris.page.getByText("Приглашение в секретный чат").click();
  await boris.page.getByRole("button", { name: "Принять на этом устройстве" }).click();
  await expect(composerOf(boris)).toBeVisible();
}

/** Nine pictures that differ. */
const drawCards = ({ page }: Person) =>
  page.evaluate(async () => {
    const cards: string[] = [];
    for (let at = 1; at <= 9; at++) {
      const canvas = document.createElement("canvas");
      // Card 1 is 130 high with hue 40, card 9 is 210 high with hue 360. The fill of 240 by 240
      // covers even the highest card, as the canvas cuts off the rest.
      [canvas.width, canvas.height] = [240, 120 + at * 10];
      const pen = canvas.getContext("2d")!;
      pen.fillStyle = `hsl(${at * 40} 70% 60%)`;
      pen.fillRect(0, 0, 240, 240);
      // A data URL has its base64 after the comma; only that part is kept, as the test turns it
      // into bytes with Buffer.from.
      cards.push(canvas.toDataURL("image/png").split(",")[1]!);
    }
    return cards;
  });

/** The element shows a picture that has really been read. */
const isDrawn = (picture: Locator) =>
  picture.evaluate((image: HTMLImageElement) => image.complete && image.naturalWidth > 0);

test("a secret chat, from the invitation to the ninth photo, stays between the two", async ({
  service,
  open,
  openPhone,
}) => {
  const [anna, boris] = await Promise.all([open("anna"), openPhone("boris")]);
  const logs: string[] = [];
  // The listeners are set before the first secret word and stay with the page objects through the
  // reload, so the log covers the whole conversation.
  for (const { page } of [anna, boris]) page.on("console", (line) => logs.push(line.text()));
  await openChat(anna, "Борис");
  // Ordinary words are sent as a control: at the end they must be found where the secret ones must
  // not.
  await write(anna, "Обычные слова");

  await openSecretChat(anna, boris);

  // both read the same signs
  const signs: string[] = [];
  for (const person of [anna, boris]) {
    await openMenuOf(person, "Ключ шифрования");
    const dialog = person.page.getByRole("dialog", { name: "Ключ шифрования" });
    // The pattern takes eight groups of four hex digits. Without the g flag and with no capturing
    // group a match holds one entry, so each person adds exactly one. If the dialog shows no such
    // text, spreading null throws and the test stops here.
    signs.push(...(await dialog.innerText()).match(/(?:[\dA-F]{4} ){7}[\dA-F]{4}/)!);
    await person.page.keyboard.press("Escape");
    await expect(dialog).toHaveCount(0);
  }
  expect(signs[1]).toBe(signs[0]);

  await write(anna, "Ключ под третьим цветком");
  await expect(roomOf(boris, "Анна").getByText("Ключ под третьим цветком")).toBeVisible();

  const cards = (await drawCards(anna)).map((card, at) => ({
    name: `открытка-${at}.png`,
    mimeType: "image/png",
    buffer: Buffer.from(card, "base64"),
  }));
  const chooser = roomOf(anna, "Борис").locator("input[type=file]");
  await chooser.setInputFiles(cards);
  await write(anna, "Девять открыток");
  await chooser.setInputFiles({
    name: "кизил.txt",
    mimeType: "text/plain",
    buffer: Buffer.from("Кизиловое варенье за книгами"),
  });
  await anna.page.getByRole("button", { name: "Отправить" }).click();
  const pictures = roomOf(boris, "Анна").locator("[data-bubble] img");
  // The text file also arrives, but not as an img, so nine is the number of cards alone. The count
  // has to be awaited before all() in the loop, which doesn't wait and would list only the
  // pictures present at that moment.
  await expect(pictures).toHaveCount(9);
  for (const picture of await pictures.all()) await expect.poll(() => isDrawn(picture)).toBe(true);
  await expect(roomOf(boris, "Анна").getByText("кизил.txt")).toBeVisible();

  // other words, the same picture
  const caption = roomOf(anna, "Борис").getByText("Девять открыток");
  await scrollTo(caption);
  await caption.click({ button: "right" });
  await anna.page.getByRole("menuitem", { name: "Редактировать" }).click();
  await write(anna, "Десять открыток");
  await expect(roomOf(boris, "Анна").getByText("Десять открыток")).toBeVisible();
  // Editing the caption must neither drop the pictures nor add them a second time.
  await expect(pictures).toHaveCount(9);

  // the key stays on the device, what is being written doesn't
  await composerOf(boris).fill("недописанное");
  await boris.page.reload();
  // After the reload the ordinary chat and the secret one can both bear Anna's name. The upper row
  // is taken, and the next check fails if that isn't the secret chat.
  await boris.page.locator('[id^="chat-row-"]').filter({ hasText: "Анна" }).first().click();
  await expect(roomOf(boris, "Анна").getByText("Десять открыток")).toBeVisible();

  // Taken after the reload, so that whatever Boris's page wrote while closing or starting again is
  // searched too.
  const places = { service: memoryOf(service), log: Buffer.from(logs.join("\n")) };
  const kept = { anna: await storagesOf(anna), boris: await storagesOf(boris) };
  for (const [place, memory] of Object.entries({ ...places, ...kept })) {
    // The place is passed as the message, so a failure tells whether the service, the log or one
    // person's storage held the word.
    expect(wordsIn(memory, WORDS), place).toEqual([]);
  }
  // the search would find them
  expect(wordsIn(places.service, ["Обычные слова"])).toHaveLength(1);
  expect(wordsIn(kept.anna, ["Обычные слова"])).toHaveLength(1);
});

test("whatever one types, fails to send, changes or leaves behind in a secret chat lies nowhere", async ({
  service,
  open,
  expectedErrors,
}) => {
  expectedErrors.push(/status of 400/, /inline\/query/);
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  const { page } = anna;
  // a page may ask before it closes
  page.on("dialog", (dialog) => void dialog.accept());
  await openChat(anna, "Борис");
  await openSecretChat(anna, boris);
  // The id is counted from the end: "/secret-chats/42/accept/" splits into "", "secret-chats",
  // "42", "accept", "", and the third from the end is "42". Anything before "secret-chats" in the
  // path makes no difference.
  const chatId = service.requests("POST /secret-chats/*/accept/")[0]!.path.split("/").at(-3);
  const read = (text: string) => roomOf(boris, "Анна").getByText(text, { exact: true });

  const words = ["смородина", "крыжовник", "облепиха", "барбарис", "жимолость", "голубика"];

  // typed: a bot would be asked of it in any other chat
  await composerOf(anna).fill("@kto_bot смородина");
  // A page of the same context shares Anna's storages. Through it they can be read while her first
  // page is still open, and also after that page has gone.
  const other = await page.context().newPage();
  await other.goto(page.url());
  const elsewhere = { ...anna, page: other };
  await openChat(elsewhere, "Мама");
  await composerOf(elsewhere).fill("@kto_bot погода");
  // One request is the one for the ordinary chat. The words in the secret chat were typed earlier,
  // so a query for them would make it two.
  await expect.poll(() => service.requests("POST /bots/inline/query/")).toHaveLength(1);
  await composerOf(elsewhere).fill("");
  // This snapshot has to come while the first draft still stands in the composer, before the next
  // message replaces it.
  const typed = await storagesOf(elsewhere);

  // refused, and sent again
  service.fail("POST /messages/", 400, { error: "Нет" });
  await write(anna, "крыжовник");
  // The refused text is back in the composer, so a click on the button is enough to send it again.
  await expect(composerOf(anna)).toHaveValue("крыжовник");
  await page.getByRole("button", { name: "Отправить" }).click();
  await expect(read("крыжовник")).toBeVisible();

  // changed
  await roomOf(anna, "Борис").getByText("крыжовник").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Редактировать" }).click();
  await write(anna, "облепиха");
  await expect(read("облепиха")).toBeVisible();

  // on its way when the page closes; the next one takes the chat for an ordinary one
  service.hold("POST /messages/", "request");
  await write(anna, "барбарис");
  // The page may leave only once the request has reached the service; otherwise the case of a
  // message on its way wouldn't be tested.
  await service.whenHeld("POST /messages/");
  // Rewrites the state of the current history entry so that the secret chat's id comes with the
  // kind "direct". goBack returns to this entry, and the page starts from the wrong kind.
  await page.evaluate((id) => {
    const usr = { chatId: id, kind: "direct", title: "Борис" };
    history.replaceState({ usr, key: "left", idx: 0 }, "", "/chat");
  }, chatId);
  await page.goto("about:blank");
  // Read while the message is still held and its page is gone: a copy put aside for a later try
  // would lie in the storages now.
  const closed = await storagesOf(elsewhere);
  service.release();
  await page.goBack();
  await write(anna, "жимолость");
  await expect(read("жимолость")).toBeVisible();
  // Left unsent on purpose, so that the reload below happens with a draft in the composer.
  await composerOf(anna).fill("голубика");
  await other.close();

  const sent = Buffer.concat([memoryOf(service), Buffer.from(JSON.stringify(service.frames()))]);
  await page.reload();
  const left = await Promise.all([anna, boris].map(storagesOf));
  // Gives five lists, in the order typed, closed, sent, Anna, Boris. Comparing them all at once
  // makes a failure show which snapshot held which word.
  const found = [typed, closed, sent, ...left].map((memory) => wordsIn(memory, words));
  expect(found).toEqual(found.map(() => []));
});
