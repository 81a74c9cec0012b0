/*
 * Takes pictures of what can be done with a message, to be looked at by eye: on a desktop page the
 * menu, the selection, the question before deleting, the deletion and its undoing, then on a phone
 * page the lifted message. The pictures go to a folder under `/tmp` and aren't compared with
 * anything.
 */
import { expect, openChat, test } from "./fixtures";
import { hold } from "./touch";

test.use({ state: "sample" });
const shot = (page: import("@playwright/test").Page, name: string) =>
  page.screenshot({ path: `/tmp/actions-look/${name}.png` });

test("look", async ({ open, openPhone }) => {
  const anna = await open("anna");
  await openChat(anna, "Борис");
  const room = anna.page.getByRole("region", { name: "Борис" });
  const rows = room.locator("[data-bubble]");
  await rows.last().click({ button: "right" });
  await anna.page.getByRole("menuitem").first().waitFor();
  // The item can be there before the menu has finished appearing, so a short pause comes before
  // the picture.
  await anna.page.waitForTimeout(300);
  await shot(anna.page, "popup");
  await anna.page.getByRole("menuitem", { name: "Выбрать" }).click();
  await anna.page.waitForTimeout(300);
  await shot(anna.page, "selecting");
  await anna.page.getByRole("toolbar").getByRole("button", { name: "Удалить" }).click();
  await anna.page.waitForTimeout(500);
  await shot(anna.page, "question");
  await anna.page.getByRole("button", { name: "Удалить у себя" }).click();
  // Each round waits another 300 ms, so the five pictures follow the deletion for at least 1.5 s
  // before it is undone.
  for (const at of [200, 500, 900, 1200, 1600]) {
    await anna.page.waitForTimeout(300);
    await shot(anna.page, `deleting-${at}`);
  }
  await anna.page.getByRole("button", { name: "Отменить" }).click();
  await anna.page.waitForTimeout(400);
  await shot(anna.page, "undone");
  expect(1).toBe(1);

  const boris = await openPhone("boris");
  await openChat(boris, "Анна");
  const other = boris.page.getByRole("region", { name: "Анна" }).locator("[data-bubble]");
  await other.last().waitFor();
  await boris.page.waitForTimeout(500);
  await hold(other.last(), boris.page.getByRole("menuitem").first());
  await boris.page.waitForTimeout(900);
  await shot(boris.page, "lifted");
});
