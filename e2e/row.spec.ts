/*
 * Checks that a message's row tells gestures apart: drawn aside it is answered, held it shows its
 * menu, and a finger moving mostly up or down scrolls the chat. `fingerOn` moves a finger step by
 * step where the path matters; `hold` and `swipe` do a whole gesture at once. The second test
 * sends a place through the API as lena and handles it in anna's open chat.
 */
import { expect, openChat, test } from "./fixtures";
import { fingerOn, hold, middleOf, swipe } from "./touch";

test.use({ state: "sample" });

test("a finger answers a message by drawing it aside, holds it for its menu, and scrolls past it", async ({
  openPhone,
}) => {
  const boris = await openPhone("boris");
  const { page } = boris;
  await openChat(boris, "Дача 🌿");
  const bubble = page.locator("[data-bubble]").filter({ hasText: "Уголь купил" });
  await expect(bubble).toBeInViewport();
  const finger = await fingerOn(page);
  await finger.down(await middleOf(bubble));
  // The first move goes purely sideways and settles what the gesture is. The drift of 30 downwards
  // that follows must not turn it into scrolling.
  await finger.move({ x: -30 });
  await finger.move({ x: -40, y: 30 });
  await finger.up();
  // Divs around the whole page contain the cancel button too; `last` below takes the innermost,
  // which is the bar above the composer.
  const answered = page.locator("div").filter({ has: page.getByRole("button", { name: "Отменить ответ" }) });
  await expect(answered.last().getByText("Уголь купил")).toBeVisible();

  // a swipe isn't the first of two taps, and the finger's last place is no press on what opens there
  await hold(bubble, page.getByRole("menu"));
  await expect(page.getByRole("menuitem", { name: "Ответить" })).toBeVisible();
  await page.keyboard.press("Escape");
  await expect(page.getByRole("menu")).toHaveCount(0);

  const { y } = (await bubble.boundingBox())!;
  // 15 sideways against 120 down: the slight slant must not be taken for an answer.
  await swipe(bubble, { x: 15, y: 120 });
  // Half the way is enough, as part of a finger's path may go into recognising the gesture: from
  // 300 the bubble has to get beyond 360.
  await expect.poll(async () => (await bubble.boundingBox())!.y).toBeGreaterThan(y + 60);
});

test("a shared place shows its map, says where it is, and can be passed on", async ({ service, open }) => {
  const anna = await open("anna");
  const { page } = anna;
  await openChat(anna, "Лена Орлова");
  const { access } = service.signIn("lena");
  // The two may also share a group, so the chat has to have exactly two members, anna and lena.
  const { id } = service.service.store
    .collection<{ id: string; members: object }>("chats")
    .find(({ members }) => {
      const ids = Object.keys(members);
      return ids.length === 2 && ids.includes(anna.id) && ids.includes(service.setProfile("lena", {}).id);
    })!;
  // Sent from the test and not from a page. The latitude is 0 on purpose: code that takes zero for
  // "not given" would lose the place.
  await fetch(`${service.origins[0]}/api/messages/`, {
    method: "POST",
    headers: { Authorization: `Bearer ${access}`, "Content-Type": "application/json" },
    body: JSON.stringify({ chat: id, geo_lat: 0, geo_lng: 37.5 }),
  });
  const place = page.getByRole("button", { name: "Открыть геопозицию в картах" });
  const tiles = place.locator("img");
  await expect(tiles).toHaveCount(6);
  // A tile has a width once its picture has loaded. `every` is true of an empty list, which is why
  // the six are counted first.
  await expect
    .poll(() => tiles.evaluateAll((all) => all.every((tile) => (tile as HTMLImageElement).naturalWidth > 0)))
    .toBe(true);
  await place.click({ button: "right" });
  await expect(page.getByRole("menuitem", { name: "Переслать" })).toBeVisible();
  await page.keyboard.press("Escape");
  // Needed before the clipboard is read at the end, as the browser would otherwise refuse or ask.
  await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  await place.click();
  await expect(page.getByRole("menuitem", { name: "Google Карты" })).toBeVisible();
  await page.getByRole("menuitem", { name: "Скопировать координаты" }).click();
  await expect(page.getByText("Координаты скопированы")).toBeVisible();
  // Both numbers are written with five decimals, so 37.5 becomes 37.50000, and the zero is kept.
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe("0.00000, 37.50000");
});
