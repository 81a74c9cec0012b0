import { composerOf, expect, openChat, test, write } from "./fixtures";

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

  service.hold("POST /messages/", "request"); // stored, it would arrive by its own frame
  await anna.page.keyboard.type("Еду");
  await anna.page.keyboard.press("Enter");
  const sent = room.getByRole("listitem").filter({ hasText: "Еду" });
  await expect(sent.getByRole("img", { name: "Отправляется" })).toBeVisible();
  service.release();
  const answer = otherRoom.getByRole("listitem").filter({ hasText: "Еду" });
  await expect(answer).toContainText("Седло ещё у меня");
  await expect(sent.getByRole("img", { name: "Прочитано" })).toBeVisible();

  service.fail("POST /messages/", 400, { error: "Нельзя" });
  await write(anna, "Плохое слово");
  await expect(anna.page.getByText("Ошибка отправки: Нельзя")).toBeVisible();
  await expect(composerOf(anna)).toHaveValue("Плохое слово");
  await expect(room.getByRole("listitem").filter({ hasText: "Плохое слово" })).toHaveCount(0);

  // the menu over the chat closes first, then the reply, then the field is left, then the chat
  await room.getByText("Седло ещё у меня").first().click({ button: "right" });
  await anna.page.keyboard.press("Escape");
  await expect(anna.page.getByRole("menu")).toHaveCount(0);
  const asked = room.getByRole("listitem").filter({ hasText: "Седло ещё у меня" }).first();
  await expect(asked).toBeFocused();
  // by keys into a sheet and back to the message
  await anna.page.keyboard.press("Enter");
  await anna.page.getByRole("menuitem", { name: "Реакция" }).press("Enter");
  await expect(anna.page.getByRole("dialog", { name: "Реакции" })).toBeFocused();
  await anna.page.keyboard.press("Escape");
  await expect(asked).toBeFocused();
});

test("a long chat is read from the end to its first message and back", async ({ service, open }) => {
  const anna = await open("anna");
  const { store } = service.service;
  const chats = store.collection<{ id: string; name?: string }>("chats");
  const { id } = chats.find(({ name }) => name === "Дача 🌿")!;
  const [oldest] = store.collection<{ id: string; content: string }>(`messages/${id}`).all();
  const { access } = service.signIn("boris");
  for (let at = 1; at <= 130; at++) {
    await fetch(`${service.origins[0]}/api/messages/`, {
      method: "POST",
      headers: { Authorization: `Bearer ${access}`, "Content-Type": "application/json" },
      body: JSON.stringify({ chat: id, content: `Ступенька ${at}` }),
    });
  }
  await openChat(anna, "Дача 🌿");
  const room = anna.page.getByRole("region", { name: "Дача" });
  await expect(room.getByText("Ступенька 130", { exact: true })).toBeInViewport();
  const first = room.locator(`#msg-${oldest!.id}`);
  await room.getByText("Ступенька 130", { exact: true }).hover();
  await expect(async () => {
    await anna.page.mouse.wheel(0, -3000);
    await expect(first).toBeInViewport({ timeout: 100 });
  }).toPass();
  await anna.page.getByRole("button", { name: "Вниз" }).click();
  await expect(room.getByText("Ступенька 130", { exact: true })).toBeInViewport();
});
