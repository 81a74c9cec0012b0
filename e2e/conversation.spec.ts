/*
 * Follows a conversation from both sides: answering, a refused message, moving by keys, and
 * keeping one's place in a long chat. The first test steers the service, holding or failing a
 * request before the message is sent, so that short states can be seen. The second fills a chat
 * through the service's HTTP interface as Boris and watches Anna's page alone. Its steps build on
 * each other, since the scroll position left by one is the starting point of the next.
 */
import { composerOf, expect, openChat, rowOf, test, write } from "./fixtures";

test.use({ state: "sample" });

test("two people answer each other, and what the service refuses goes back into the field", async ({
  service,
  open,
  openPhone,
  expectedErrors,
}) => {
  expectedErrors.push(/400/);
  const [anna, boris] = await Promise.all([open("anna"), openPhone("boris")]);
  await openChat(anna, "Борис");
  await openChat(boris, "Анна");
  const room = anna.page.getByRole("region", { name: "Борис" });
  const otherRoom = boris.page.getByRole("region", { name: "Анна" });
  await write(boris, "Седло ещё у меня");
  await room.getByText("Седло ещё у меня").click({ button: "right" });
  await anna.page.getByRole("menuitem", { name: "Ответить" }).click();
  await expect(composerOf(anna)).toBeFocused();

  // Set before Enter, so the message stays in its sending state until release and the mark can be
  // checked without a race.
  service.hold("POST /messages/", "request"); // stored, it would arrive by its own frame
  await anna.page.keyboard.type("Еду");
  await anna.page.keyboard.press("Enter");
  const sent = room.getByRole("listitem").filter({ hasText: "Еду" });
  await expect(sent.getByRole("img", { name: "Отправляется" })).toBeVisible();
  service.release();
  const answer = otherRoom.getByRole("listitem").filter({ hasText: "Еду" });
  // The answer carries the quoted message inside its own item, so from here on the text about the
  // saddle occurs twice in the room.
  await expect(answer).toContainText("Седло ещё у меня");
  await expect(sent.getByRole("img", { name: "Прочитано" })).toBeVisible();

  // The text given here is the one the notice has to show after "Ошибка отправки".
  service.fail("POST /messages/", 400, { error: "Нельзя" });
  await write(anna, "Плохое слово");
  await expect(anna.page.getByText("Ошибка отправки: Нельзя")).toBeVisible();
  await expect(composerOf(anna)).toHaveValue("Плохое слово");
  // The refused message must leave the list as well, or it would stand both there and in the
  // field.
  await expect(room.getByRole("listitem").filter({ hasText: "Плохое слово" })).toHaveCount(0);

  // the menu over the chat closes first, then the reply, then the field is left, then the chat
  await room.getByText("Седло ещё у меня").first().click({ button: "right" });
  await anna.page.keyboard.press("Escape");
  await expect(anna.page.getByRole("menu")).toHaveCount(0);
  // The answer quotes the same words, so the first of the matching items is the message itself.
  const asked = room.getByRole("listitem").filter({ hasText: "Седло ещё у меня" }).first();
  await expect(asked).toBeFocused();
  // by keys into a sheet and back to the message
  await anna.page.keyboard.press("Enter");
  // Pressed and not clicked, so that the focus is moved by keys alone; after the sheet closes it
  // has to return to the message.
  await anna.page.getByRole("menuitem", { name: "Реакция" }).press("Enter");
  await expect(anna.page.getByRole("dialog", { name: "Реакции" })).toBeFocused();
  await anna.page.keyboard.press("Escape");
  await expect(asked).toBeFocused();
});

test("a long chat opens at its first unread message, keeps its place, and is read to its first one", async ({
  service,
  open,
}) => {
  const anna = await open("anna");
  const { store } = service.service;
  const chats = store.collection<{ id: string; name?: string }>("chats");
  const { id } = chats.find(({ name }) => name === "Дача 🌿")!;
  const [oldest] = store.collection<{ id: string; content: string }>(`messages/${id}`).all();
  // Boris needs no browser here: the token lets the test post in his name.
  const { access } = service.signIn("boris");
  const post = (path: string, body: object) =>
    fetch(`${service.origins[0]}/api${path}`, {
      method: "POST",
      headers: { Authorization: `Bearer ${access}`, "Content-Type": "application/json" },
      body: JSON.stringify(body),
    });
  // Within this test the name covers the imported helper: it takes just a text and posts it to
  // this chat.
  const write = (content: string) => post("/messages/", { chat: id, content });
  // Awaited one after the other, so the messages are stored in the order of their numbers.
  for (let at = 1; at <= 80; at++) await write(`Ступенька ${at}`);
  await expect(rowOf(anna, "Дача 🌿")).toContainText("84"); // four were there before

  await openChat(anna, "Дача 🌿");
  const room = anna.page.getByRole("region", { name: "Дача" }).first();
  // Exact, because "Ступенька 1" is also the beginning of "Ступенька 10".
  const step = (at: number) => room.getByText(`Ступенька ${at}`, { exact: true });
  await expect(step(1)).toBeInViewport();
  await expect(step(80)).not.toBeInViewport();

  // what one reads stays where it is while others write, and after a new start
  await step(2).hover();
  // The wheel works where the pointer is, and the hover before it has put that over the messages.
  await anna.page.mouse.wheel(0, 2000);
  await expect(step(1)).not.toBeInViewport();
  const down = room.getByRole("button", { name: /Новых сообщений: \d+. Вниз/ });
  await write("Ты где?");
  await expect(down).toBeVisible();
  /** The first row that can be seen, once its place has been kept. */
  const findKept = () =>
    anna.page.evaluate((chatId) => {
      const { top } = document.querySelector(".chat-scroll")!.getBoundingClientRect();
      const rows = [...document.querySelectorAll(".chat-scroll [id^=msg-]")];
      // The first row whose lower edge is below the top of the list. With the top at 100 and lower
      // edges at 80 and 140, it is the second row, even if partly cut off.
      const first = rows.find((row) => row.getBoundingClientRect().bottom > top)!.id;
      // Before a place is stored this gives an empty object. Its id matches no row, so the
      // function returns "" and the poll goes on.
      const kept = JSON.parse(localStorage.getItem(`velk:feedpos:chat:${chatId}`) ?? "{}");
      return first === `msg-${kept.id}` ? first : "";
    }, id);
  await expect.poll(findKept).not.toBe("");
  const read = anna.page.locator(`#${await findKept()}`);
  // The height on the screen before the reload. Afterwards the same row may differ by less than
  // three pixels.
  const place = (await read.boundingBox())!.y;
  await anna.page.reload();
  await openChat(anna, "Дача 🌿");
  await expect.poll(async () => Math.abs((await read.boundingBox())!.y - place)).toBeLessThan(3);

  // by now the last one may count as read
  await room.getByRole("button", { name: /Вниз$/ }).click();
  await expect(room.getByText("Ты где?")).toBeInViewport();
  const first = room.locator(`#msg-${oldest!.id}`);
  await room.getByText("Ты где?").hover();
  // One turn of the wheel may not reach the beginning, so it is repeated until the oldest message
  // shows. The short timeout keeps the turns close together.
  await expect(async () => {
    await anna.page.mouse.wheel(0, -3000);
    await expect(first).toBeInViewport({ timeout: 100 });
  }).toPass();

  await post(`/messages/${oldest!.id}/pin/`, { pin: true });
  const pinned = room.getByRole("region", { name: "Закреплённое сообщение" });
  await expect(pinned).toContainText(oldest!.content);
  // Going down first takes the oldest message out of view; otherwise the click on the pinned one
  // would prove nothing.
  await room.getByRole("button", { name: "Вниз" }).click();
  await expect(first).not.toBeInViewport();
  await pinned.getByText(oldest!.content).click();
  await expect(first).toBeInViewport();
  await pinned.getByRole("button", { name: "Открепить" }).click();
  await expect(pinned).toHaveCount(0);
});
