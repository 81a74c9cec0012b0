/*
 * Plays two people side by side, Anna on a desktop and Boris on a phone, and checks that what one
 * makes in the sticker panel reaches the other. Both tests open the panel through panelOf and hand
 * over files through choose, then look at the result in the other person's page. Within a test the
 * packs made early are used later on, so the steps depend on their order.
 */
import { composerOf, expect, openChat, type Person, test, write } from "./fixtures";

test.use({ state: "sample" });

/**
 * The name has to match exactly, since Playwright otherwise accepts any name that contains the
 * word, such as the region «Стикеры по макросу».
 */
const panelOf = ({ page }: Person) => page.getByRole("button", { name: "Стикеры", exact: true });

async function choose({ page }: Person, button: string, file: string): Promise<void> {
  // The wait for the chooser starts together with the click. Awaiting the click first could miss
  // the event, which would leave the wait to time out.
  const [chooser] = await Promise.all([
    page.waitForEvent("filechooser"),
    page.getByRole("button", { name: button }).last().click(),
  ]);
  await chooser.setFiles(`service/sample/stickers/files/${file}`);
}

test("what one makes in the panel goes out from there at once, and comes up by its word", async ({
  open,
  openPhone,
}) => {
  const [anna, boris] = await Promise.all([open("anna"), openPhone("boris")]);
  await openChat(anna, "Борис");
  await openChat(boris, "Анна");
  const { page } = anna;
  const panel = panelOf(anna);

  await composerOf(anna).click();
  await panel.click();
  await page.getByRole("tab", { name: "Стикеры" }).click();
  await page.getByRole("button", { name: "Новый набор" }).click();
  await page.keyboard.type("С дачи");
  await page.keyboard.press("Enter");
  await choose(anna, "Добавить стикеры", "hello.png");
  await page.getByRole("dialog").getByRole("button", { name: "Готово" }).click();
  await page.getByRole("textbox", { name: "привет" }).fill("тыдыщ");
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "тыдыщ" }).click();
  const otherRoom = boris.page.getByRole("region", { name: "Анна" });
  // The picture may be shown from a blob or straight from its .png address, so either kind of
  // source counts; the last one in the room is the newest.
  const sticker = otherRoom.locator("img[src^=blob], img[src*='.png']").last();
  await expect(sticker).toBeInViewport();
  // Being in view doesn't prove that a picture has loaded: naturalWidth stays 0 until it has,
  // hence the poll for the real 512 pixels.
  await expect.poll(() => sticker.evaluate((picture: HTMLImageElement) => picture.naturalWidth)).toBe(512);

  await panel.click();
  await page.getByRole("tab", { name: "Эмодзи" }).click();
  await page.getByRole("button", { name: "Набор своих эмодзи" }).click();
  await page.keyboard.type("Ромашки");
  await page.keyboard.press("Enter");
  await choose(anna, "Добавить эмодзи", "clover.png");
  // fill replaces the whole text and the trailing space parts the word from the emoji, which is
  // then added to the same message before Enter sends it.
  await composerOf(anna).fill("Держи ");
  await page.getByRole("button", { name: "Свой эмодзи" }).last().click();
  await page.keyboard.press("Enter");
  await expect(otherRoom.getByText("Держи").getByRole("img")).toBeVisible();

  await panel.click();
  // The word given to the sticker above is typed as an ordinary text, and exactly one sticker has
  // to be offered for it.
  await page.keyboard.type("тыдыщ");
  await expect(page.getByRole("region", { name: "Стикеры по макросу" }).getByRole("button")).toHaveCount(1);
});

test("a pack that is open to others goes from hand to hand, and is gone for all when its author deletes it", async ({
  open,
  openPhone,
  expectedErrors,
}) => {
  expectedErrors.push(/404/); // the panel and the link ask once more for what is gone
  const [anna, boris] = await Promise.all([open("anna"), openPhone("boris")]);
  await openChat(anna, "Борис");
  await openChat(boris, "Анна");
  const { page } = anna;
  const packIn = (person: Person) => person.page.locator("[data-pack][title=Общее]");
  const stickersIn = (person: Person) => person.page.locator("[data-sticker]");
  const openStickers = async (person: Person) => {
    await panelOf(person).click();
    await person.page.getByRole("tab", { name: "Стикеры" }).click();
  };
  const add = async (person: Person, file: string) => {
    await choose(person, "Добавить стикеры", file);
    // This file has no macro yet, and the button that says so is the sign that the upload has come
    // through to the panel.
    await person.page.getByRole("button", { name: "Без макроса" }).click();
  };

  await openStickers(anna);
  await page.getByRole("button", { name: "Новый набор" }).click();
  await page.keyboard.type("Общее");
  await page.keyboard.press("Enter");
  await add(anna, "dance.webm");
  await expect(stickersIn(anna)).toHaveCount(1);
  await page.getByRole("button", { name: "Действия с набором" }).click();
  await page.getByRole("switch").click();
  await page.getByRole("button", { name: "Отмена" }).click();
  // The pack's id is read from the page, because the link that Boris needs is built from it:
  // origin, then /stp/, then the id.
  const id = await packIn(anna).getAttribute("data-id");
  await write(anna, `${new URL(page.url()).origin}/stp/${id}`);

  await boris.page.getByRole("region", { name: "Анна" }).getByRole("button", { name: "Добавить себе" }).tap();
  await openStickers(boris);
  await packIn(boris).tap();
  await add(boris, "party.mp4");
  // Anna's one sticker and the one Boris has just added make two, so he sees the shared pack and
  // not a copy with his own file alone.
  await expect(stickersIn(boris)).toHaveCount(2);

  // what others did shows with the next opening
  await panelOf(anna).click();
  await openStickers(anna);
  await expect(stickersIn(anna)).toHaveCount(2);
  await packIn(anna).click({ button: "right" });
  await page.getByRole("button", { name: "Удалить набор у всех" }).click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Удалить" }).click();
  await expect(packIn(anna)).toHaveCount(0);
  await boris.page.reload();
  await openChat(boris, "Анна");
  await openStickers(boris);
  // Some stickers must be there first. A panel still loading holds no packs either, and the next
  // check would pass on it without proving anything.
  await expect(stickersIn(boris)).not.toHaveCount(0);
  await expect(packIn(boris)).toHaveCount(0);
});
