import { composerOf, expect, openChat, test } from "./fixtures";

test.use({ state: "sample" });

test("what one makes in the panel goes out from there at once, and comes up by its word", async ({
  open,
  openPhone,
}) => {
  const [anna, boris] = await Promise.all([open("anna"), openPhone("boris")]);
  await openChat(anna, "Борис");
  await openChat(boris, "Анна");
  const { page } = anna;
  const panel = page.getByRole("button", { name: "Стикеры", exact: true });
  const choose = async (button: string, file: string) => {
    const [chooser] = await Promise.all([
      page.waitForEvent("filechooser"),
      page.getByRole("button", { name: button }).last().click(),
    ]);
    await chooser.setFiles(`service/sample/stickers/files/${file}`);
  };

  await composerOf(anna).click();
  await panel.click();
  await page.getByRole("tab", { name: "Стикеры" }).click();
  await page.getByRole("button", { name: "Новый набор" }).click();
  await page.keyboard.type("С дачи");
  await page.keyboard.press("Enter");
  await choose("Добавить стикеры", "hello.png");
  await page.getByRole("dialog").getByRole("button", { name: "Готово" }).click();
  await page.getByRole("textbox", { name: "привет" }).fill("тыдыщ");
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "тыдыщ" }).click();
  const otherRoom = boris.page.getByRole("region", { name: "Анна" });
  const sticker = otherRoom.locator("img[src^=blob], img[src*='.png']").last();
  await expect(sticker).toBeInViewport();
  await expect.poll(() => sticker.evaluate((picture: HTMLImageElement) => picture.naturalWidth)).toBe(512);

  await panel.click();
  await page.getByRole("tab", { name: "Эмодзи" }).click();
  await page.getByRole("button", { name: "Набор своих эмодзи" }).click();
  await page.keyboard.type("Ромашки");
  await page.keyboard.press("Enter");
  await choose("Добавить эмодзи", "clover.png");
  await composerOf(anna).fill("Держи ");
  await page.getByRole("button", { name: "Свой эмодзи" }).last().click();
  await page.keyboard.press("Enter");
  await expect(otherRoom.getByText("Держи").getByRole("img")).toBeVisible();

  await panel.click();
  await page.keyboard.type("тыдыщ");
  await expect(page.getByRole("region", { name: "Стикеры по макросу" }).getByRole("button")).toHaveCount(1);
});
