/*
 * Tests what people do with posts in a channel and on the wall: voting, copying by a long press,
 * enlarging a round video and commenting. Posts are found by a piece of their text through postOf,
 * and each test then works inside the post it found. Positions and pictures change over time, so
 * they are polled or left to settle before they are judged.
 */
import { expect, openChat, type Person, scrollTo, settled, test } from "./fixtures";
import { hold } from "./touch";

test.use({ state: "sample" });

const postOf = ({ page }: Person, text: string) => page.getByRole("article").filter({ hasText: text });
const QUESTION = "Куда идём на следующей неделе?";

test("one votes, sees who chose the same, and changes one's mind", async ({ open }) => {
  const anna = await open("anna");
  await openChat(anna, "Городские прогулки");
  const poll = postOf(anna, QUESTION);
  await poll.getByRole("button", { name: "Трамвай" }).click();
  // Four of the six votes are for the tram once Anna's is in: 4 / 6 = 66.7 %, shown as 67. The
  // list of voters below names the same four.
  await expect(poll.getByText("67%")).toBeVisible();
  await expect(poll.getByText("Голосов: 6")).toBeVisible();
  // After the vote the same button has another meaning: it opens the list of those who chose it,
  // and doesn't vote again.
  await poll.getByRole("button", { name: "Трамвай" }).click();
  const voters = anna.page.getByRole("dialog", { name: "Трамвай" });
  await expect(voters.getByRole("listitem")).toHaveText(["Борис", "Emma Clarke", "Соня", "Анна"]);
  await anna.page.keyboard.press("Escape");
  await poll.getByRole("button", { name: "Отменить голос" }).click();
  // Without a vote of one's own no share is shown for any answer.
  await expect(poll.getByText("%")).toHaveCount(0);
});

test("a resting finger copies a channel's post, and opens nothing when it lifts", async ({ openPhone }) => {
  const anna = await openPhone("anna");
  const { page } = anna;
  await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  await openChat(anna, "Городские прогулки");
  const post = postOf(anna, "вчерашнее утро");
  const picture = post.locator("button:has(img)").first();
  await scrollTo(picture);
  // The press is held until the mark for it appears in the page, so the test doesn't depend on a
  // guessed duration.
  await hold(picture, page.locator("[data-held]"));
  await expect(page.getByText("Скопировано")).toBeVisible();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe("Так выглядело наше вчерашнее утро");
  // The copy has been confirmed by now, so a viewer opened by the lifting finger would be caught
  // here. The tap that follows shows that the picture does open when it is meant to.
  await expect(page.getByRole("dialog")).toHaveCount(0);
  await picture.tap();
  await expect(page.getByRole("dialog", { name: "Просмотр фото" })).toBeVisible();
});

test("a round video that is enlarged comes to the middle of the screen", async ({ openPhone }) => {
  const anna = await openPhone("anna", "/wall");
  const { page } = anna;
  const note = postOf(anna, "Ноги гудят").getByRole("button", { name: "Видео-сообщение" });
  await scrollTo(note);
  const placeOf = async () => (await note.boundingBox())!;
  // near the lower edge, where it would grow behind the navigation
  await page.mouse.wheel(0, (await placeOf()).y - 560);
  await settled(async () => (await placeOf()).y);
  await note.tap();
  const fromMiddle = async () => {
    const { y, height } = await placeOf();
    // NaN is less than nothing, so the poll can't pass on the small video, wherever it stands.
    // Once enlarged, a top of 200 and a height of 340 give a middle of 370, which is right for a
    // screen 740 high.
    return height > 300 ? Math.abs(y + height / 2 - page.viewportSize()!.height / 2) : Number.NaN;
  };
  await expect.poll(fromMiddle).toBeLessThan(30);
});

test("two people talk under a post, one of them with a picture", async ({ open, openPhone }) => {
  const anna = await open("anna", "/wall");
  const boris = await openPhone("boris", "/wall");
  const TEXT = "растёт виноград";
  const talk = async (person: Person) => {
    await postOf(person, TEXT).getByRole("button", { name: "Комментарии" }).click();
    return person.page.getByRole("dialog", { name: "Комментарии" });
  };
  const hers = await talk(anna);
  const his = await talk(boris);
  const chooser = anna.page.waitForEvent("filechooser");
  await hers.getByRole("button", { name: "Прикрепить" }).click();
  await anna.page.getByRole("menuitem", { name: "Фото" }).click();
  await (await chooser).setFiles("service/sample/files/photo-03.webp");
  await hers.getByRole("textbox").fill("Вот он");
  await hers.getByRole("button", { name: "Отправить" }).click();

  const news = his.getByRole("listitem").filter({ hasText: "Вот он" });
  const picture = news.getByRole("button", { name: "Открыть фото" }).locator("img");
  await expect(picture).toBeVisible();
  // The element can be visible before its file has arrived; a width above 0 means that the picture
  // was really loaded.
  await expect
    .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBeGreaterThan(0);
  await picture.tap();
  const viewer = boris.page.getByRole("dialog", { name: "Просмотр фото" });
  await viewer.tap();
  await expect(viewer).toHaveCount(0);
  await news.getByRole("button", { name: "Ответить" }).tap();
  await his.getByRole("textbox").fill("Это не виноград");
  await his.getByRole("button", { name: "Отправить" }).tap();

  await expect(hers.getByText("Это не виноград")).toBeVisible();
  // Playwright refuses a click that fits several elements, so this also shows that Anna is offered
  // the deletion of one comment only, her own.
  await hers.getByRole("button", { name: "Удалить" }).click();
  await expect(hers.getByText("Комментарий удалён")).toBeVisible();
  // The reply outlives the comment it answers, which leaves a note in its place.
  await expect(hers.getByText("Это не виноград")).toBeVisible();
  await anna.page.keyboard.press("Escape");
  // The number on the post has followed two new comments and one deletion.
  await expect(postOf(anna, TEXT).getByRole("button", { name: "Комментарии" })).toHaveText("4");
});
