/*
 * Drives the search box above the chat list in a real page: its hits, the chat it can start with a
 * new person, and its use by keys. Anna's page is opened on the "sample" state; where the search
 * must find zoya, that account is added to the service before the page opens. The late-chat test
 * holds the request that creates the chat, moves Anna elsewhere, and only then lets the answer
 * through.
 */
import { composerOf, expect, openChat, rowOf, rowsOf, test } from "./fixtures";

test.use({ state: "sample" });

test("the search finds chats, messages to jump to, and people to write to", async ({ service, open }) => {
  await service.addAccount({ login: "zoya", password: "secret", acceptsTerms: true });
  const anna = await open("anna");
  const { page } = anna;
  const field = page.getByLabel("Поиск чатов, людей и сообщений");
  await field.fill("мам");
  await expect(rowsOf(anna)).toContainText(["Дача", "Мама"]);

  await field.fill("готов");
  // some people double-click everything
  await page.getByRole("button", { name: "Твой велосипед готов" }).dblclick();
  await expect(page.getByRole("main").getByText("Твой велосипед готов")).toBeInViewport();
  await expect(field).toHaveValue("");

  await field.fill("@zo");
  await page.getByRole("button", { name: "написать" }).click();
  await expect(page.getByRole("region", { name: "zoya" })).toBeVisible();
  await expect(rowOf(anna, "zoya")).toContainText("Сообщений пока нет");
});

test("a new chat that comes late leaves its user where they went meanwhile", async ({ service, open }) => {
  await service.addAccount({ login: "zoya", password: "secret", acceptsTerms: true });
  const anna = await open("anna");
  const { page } = anna;
  await page.getByLabel("Поиск чатов, людей и сообщений").fill("@zo");
  // The hold has to stand before the click, or the answer could come back before Anna has gone to
  // Boris.
  service.hold("POST /chats/");
  await page.getByRole("button", { name: "написать" }).click();
  await service.whenHeld("POST /chats/");
  const own = page.getByRole("region", { name: "Борис" });
  // right after the search the list takes no click
  await expect(async () => {
    // Each retry repeats the click as well as the check. The 500 ms limit makes a lost click show
    // quickly, so that the next attempt can follow.
    await openChat(anna, "Борис");
    await expect(own).toBeVisible({ timeout: 500 });
  }).toPass();
  await composerOf(anna).fill("Только тебе");
  service.release();
  await expect(rowOf(anna, "zoya")).toBeVisible();
  await expect(own).toBeVisible();
  await expect(composerOf(anna)).toHaveValue("Только тебе");
});

test("the list works by keys alone", async ({ open }) => {
  const anna = await open("anna");
  const { page } = anna;
  const keys = async (...names: string[]) => {
    for (const name of names) await page.keyboard.press(name);
  };
  const row = rowOf(anna, "Мама").getByRole("button");
  await expect(row).toBeVisible();
  await page.getByLabel("Поиск чатов, людей и сообщений").fill("мама");
  // The arrows walk the list as it stands, so the keys wait until the search has narrowed it to
  // two rows.
  await expect(rowsOf(anna)).toHaveCount(2);
  await keys("ArrowDown", "ArrowDown");
  await expect(row).toBeFocused();
  await keys("Enter");
  const composer = page.getByRole("textbox", { name: "Сообщение" });
  await expect(composer).toBeFocused();
  await page.keyboard.type("Позвоню");
  await keys("Enter");
  await expect(page.getByRole("main").getByText("Позвоню")).toBeVisible();
  await keys("Escape", "Escape");
  await expect(row).toBeFocused();
});
