/*
 * Types into the message field as a person would and checks what comes of it in the other person's
 * chat, in the service's store and after a reload. Keys go to whatever has the focus, so many
 * steps depend on the one before having left it in the field. Where a result can't be read from
 * the page, such as the place of bold text, the stored record is compared. Drafts and attached
 * files are checked by loading the page again and reopening the chat.
 */
import { composerOf, expect, openChat, readCache, test } from "./fixtures";

test.use({ state: "sample" });

test("what one composes arrives as it was meant: names, marks, own emoji, a bot's answer", async ({
  service,
  open,
  openPhone,
}) => {
  const [anna, boris] = await Promise.all([open("anna"), openPhone("boris")]);
  await openChat(anna, "Проект «Маяк»");
  await openChat(boris, "Проект «Маяк»");
  const otherRoom = boris.page.getByRole("region", { name: "Проект" });
  const field = composerOf(anna);
  const { keyboard } = anna.page;
  // Finds the chat by its name and returns its last stored message, or undefined if it has none.
  // Call it once the message is on the other's screen, when it is sure to be stored.
  const latest = () => {
    const { store } = service.service;
    const chat = store
      .collection<{ id: string; name?: string }>("chats")
      .find(({ name }) => /Маяк/.test(name!))!;
    return store.collection<{ id: string }>(`messages/${chat.id}`).all().at(-1);
  };

  await field.click();
  await keyboard.type("@бор");
  // Enter picks a name while the list is open and sends the message otherwise, so the list has to
  // be there first.
  await expect(anna.page.getByRole("option", { name: "@Борис" })).toBeVisible();
  await keyboard.press("Enter");
  await keyboard.type("срочно");
  // Selects the word just typed, which Control+b then makes bold. End drops the selection, or the
  // next characters would replace the word.
  await keyboard.press("Control+Shift+ArrowLeft");
  await keyboard.press("Control+b");
  await keyboard.press("End");
  await keyboard.type(" ❤️");
  // Turns the heart just typed into an own emoji and doesn't add a second one: the stored text has
  // a single heart.
  await anna.page.getByRole("region", { name: "Свои эмодзи" }).getByRole("button").first().click();
  await keyboard.press("Enter");
  await expect(otherRoom.getByText("@Борис срочно")).toBeVisible();
  // Passes no changes; it is called for the id that the mention has to carry.
  const { id } = service.setProfile("boris", {});
  expect(latest()).toMatchObject({
    content: "@Борис срочно ❤️",
    mentions: [{ id }],
    entities: [
      { type: "bold", offset: 7, length: 6 },
      { type: "custom_emoji", offset: 14, length: 2 },
    ],
  });

  await keyboard.type("@dice кто едет за краской");
  await anna.page.getByRole("button", { name: "Бросить кубик" }).click();
  await expect(otherRoom.getByText(/кто едет за краской: \d/)).toBeVisible();
  await expect(anna.page.getByRole("region", { name: "Проект" }).getByText(/за краской: \d/)).toBeVisible();
  // After the bot's answer one can go on typing at once, without a click.
  await expect(field).toBeFocused();
  await expect(field).toHaveValue("");
});

test("a phone's Enter begins a line, and what wasn't sent waits for the next time", async ({ openPhone }) => {
  const anna = await openPhone("anna");
  await openChat(anna, "Борис");
  await composerOf(anna).tap();
  await anna.page.keyboard.type("Купить:");
  await anna.page.keyboard.press("Enter");
  await anna.page.keyboard.type("насос");
  await anna.page.evaluate(() => {
    const field = document.querySelector("textarea")!;
    // "Купить:" takes 0 to 6 and the line break 7, so the selection from 8 to 13 is exactly
    // "насос".
    field.setSelectionRange(8, 13);
    // If the page hasn't set this function, nothing is called and the check for the tildes fails.
    (window as { __velkFormat?: (kind: string) => void }).__velkFormat?.("strike");
  });
  await expect(composerOf(anna)).toHaveValue("Купить:\n~~насос~~");
  await anna.page.reload();
  await openChat(anna, "Борис");
  await expect(composerOf(anna)).toHaveValue("Купить:\n~~насос~~");
});

test("files go out under their caption, and a text may wait for its time", async ({ service, open }) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await openChat(anna, "Борис");
  await openChat(boris, "Анна");
  const { page } = anna;
  await page.getByRole("button", { name: "Прикрепить" }).click();
  // The wait starts before the click, since the event could otherwise pass unheard.
  const [chooser] = await Promise.all([
    page.waitForEvent("filechooser"),
    page.getByRole("menuitem", { name: "Файл" }).click(),
  ]);
  await chooser.setFiles([{ name: "план.txt", mimeType: "text/plain", buffer: Buffer.from("в семь") }]);
  await expect(page.getByRole("button", { name: "Убрать план.txt" })).toBeVisible();
  // the field has the focus: a caption can be typed at once
  await page.keyboard.type("На субботу");
  // The draft with its file is saved some time after the change. A reload before that would lose
  // it, so the cache is watched first.
  await expect.poll(() => readCache(page, "letters")).toContain('"tray"');
  await page.reload();
  await openChat(anna, "Борис");
  await expect(page.getByRole("button", { name: "Убрать план.txt" })).toBeVisible();
  // The focus must come back with the chat, because the Enter that follows sends the file and its
  // caption without a click.
  await expect(composerOf(anna)).toBeFocused();
  await page.keyboard.press("Enter");
  const otherRoom = boris.page.getByRole("region", { name: "Анна" });
  await expect(otherRoom.getByText("план.txt")).toBeVisible();
  await expect(otherRoom.getByText("На субботу")).toBeVisible();

  await page.keyboard.type("С **праздником**!");
  // The right button opens the menu of ways to send; a plain click would send at once.
  await page.getByRole("button", { name: "Отправить" }).click({ button: "right" });
  await page.getByRole("menuitem", { name: "Отложить" }).click();
  await page.getByRole("button", { name: "завтра в 09:00" }).click();
  await expect(page.getByRole("button", { name: "Отложенные: 1 · завтра в 09:00" })).toBeVisible();
  await expect(composerOf(anna)).toHaveValue("");
  const [waiting] = service.service.store.collection<{ id: string; content: string }>("scheduled").all();
  // The asterisks have become an entity: "С " takes two units, and the ten letters of "праздником"
  // follow.
  expect(waiting).toMatchObject({
    content: "С праздником!",
    entities: [{ type: "bold", offset: 2, length: 10 }],
  });
});
