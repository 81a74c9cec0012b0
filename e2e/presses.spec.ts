/*
 * Checks that quick or repeated presses act on what was under the pointer when they began. One
 * long test goes through stickers, sending, photos and a playlist card, and counts the requests
 * that reached the service. The counts run on from step to step, so a press too many anywhere
 * shows up later as well.
 */
import { composerOf, expect, openChat, scrollTo, settled, test, write } from "./fixtures";

test.use({ state: "sample" });

test("a press means what was there when it began, however often it comes", async ({ service, open }) => {
  const anna = await open("anna");
  const { page } = anna;
  const chat = page.getByRole("region", { name: "Борис" });
  const stickers = page.getByRole("button", { name: "Стикеры", exact: true });
  const reactions = () => service.requests("POST /messages/*/react/").length;
  // Gives bare coordinates for the mouse. A click on a locator would wait until the element is
  // free and at rest, which is just the moment this test must not wait for.
  const middleOf = async (target: ReturnType<typeof page.locator>) => {
    const { x, y, width, height } = (await target.boundingBox())!;
    return [x + width / 2, y + height / 2] as const;
  };

  // the chat moves down as the panel closes: the press has to leave its messages alone
  await openChat(anna, "Борис");
  const message = chat.locator("[data-bubble]").last();
  await stickers.click();
  await page.getByRole("tab", { name: "Стикеры" }).click();
  const sticker = page.locator("[data-sticker]").first();
  await sticker.waitFor();
  await page.mouse.click(...(await middleOf(message)), { button: "right" });
  await expect(sticker).toHaveCount(0);
  await expect(page.getByRole("menu")).toHaveCount(0);
  await stickers.click();
  await sticker.waitFor();
  // The first press closes the panel and the second falls on the chat that has moved meanwhile;
  // neither may count as a reaction.
  await page.mouse.dblclick(...(await middleOf(message)));
  await expect(sticker).toHaveCount(0);

  await stickers.click();
  await sticker.waitFor();
  await page.mouse.dblclick(...(await middleOf(sticker)));
  await expect.poll(() => service.requests("POST /messages/").length).toBe(1);

  await composerOf(anna).fill("Один раз");
  await page.getByRole("button", { name: "Отправить" }).dblclick();
  // One sticker and one text make 2, though each was pressed twice.
  await expect.poll(() => service.requests("POST /messages/").length).toBe(2);
  await expect(page.getByRole("toolbar", { name: "Запись" })).toHaveCount(0);

  // a photo opens with the first press: the second is no tap on it there, which would open its menu
  const photo = chat.getByRole("button", { name: "Готовый велосипед.webp" });
  await scrollTo(photo);
  const viewer = page.getByRole("dialog", { name: "Просмотр фото" });
  for (const open of [() => photo.click(), () => photo.dblclick()]) {
    await open();
    // The viewer is left to finish growing before Escape. Both a single and a double press must
    // end in a viewer that one Escape closes.
    await settled(async () => (await viewer.getByRole("img").first().boundingBox())!.width);
    await page.keyboard.press("Escape");
    await expect(viewer).toHaveCount(0);
  }

  // what a card opens stands below the pointer
  await openChat(anna, "Катя Лисицына");
  const link = page.locator('a[href*="/pl/"]').first();
  await scrollTo(link);
  const { pathname } = new URL((await link.getAttribute("href"))!);
  await openChat(anna, "Борис");
  await write(anna, new URL(page.url()).origin + pathname);
  const tracks = chat.getByRole("button", { name: "Треки" }).last();
  await expect(tracks).toBeInViewport();
  const top = async () => (await tracks.boundingBox())!.y;
  const before = await settled(top);
  // Three presses in all turn the list open, closed and open again, and the button may not shift
  // by 2 pixels or more.
  await tracks.dblclick();
  await tracks.click();
  await expect(tracks).toHaveAttribute("aria-expanded", "true");
  expect(Math.abs((await top()) - before)).toBeLessThan(2);
  // Read at the very end, this covers every double press above.
  expect(reactions()).toBe(0);
});
