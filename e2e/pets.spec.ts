/*
 * Follows a pet from the profile into a chat and home again, with a second person watching in the
 * first test. The pet is replaced, named and dressed before it is called, and the later checks
 * look for the name given there. The second test holds back the server's answer to look at the
 * button while its request is still on the way.
 */
import { expect, openChat, type Person, test } from "./fixtures";

/**
 * Looks only inside the pets' own layer of the page, and by the name, so that a count of 0 means
 * this pet has left.
 */
const petIn = ({ page }: Person, name: string) =>
  page.locator("[data-pets]").getByRole("button", { name: `Погладить ${name}` });

test.use({ state: "sample" });

test("a pet is taken home, named, dressed and called into a chat, where the other one strokes it", async ({
  open,
}) => {
  const [anna, boris] = await Promise.all([open("anna", "/profile"), open("boris")]);
  const { page } = anna;
  const button = (name: string | RegExp) => page.getByRole("button", { name });
  await button("Удалить питомца").click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Удалить" }).click();
  await button("Добавить питомца").click();
  // The pattern ties the word to the start of the name and leaves the rest open, as the button's
  // name may go on after it.
  await button(/^Щенок/).click();
  const sheet = page.getByRole("dialog", { name: "Щенок" });
  await sheet.getByRole("radio", { name: "Девочка" }).click();
  await sheet.getByRole("button", { name: "Мятный" }).click();
  await sheet.getByRole("button", { name: "Завести" }).click();

  // back on the profile, where it wants a name
  await page.getByPlaceholder("Как назовёте?").fill("Пуговка");
  await button("Готово").click();
  await expect(button("Погладить Пуговка")).toBeVisible();
  await button("Корона").click();
  // Putting on the crown must not leave the bow marked as worn.
  await expect(button("Бантик")).toHaveAttribute("aria-pressed", "false");

  await page.getByRole("link", { name: "Чаты" }).click();
  await Promise.all([openChat(anna, "Борис"), openChat(boris, "Анна")]);
  const callOrSend = async (name: string) => {
    await button("Меню чата").click();
    await page.getByRole("menuitem", { name }).click();
  };
  await callOrSend("Позвать питомца");
  await expect(page.getByText("Пуговка пришла в чат")).toBeVisible();
  await petIn(boris, "Пуговка").click();
  await expect(boris.page.getByText(/^Пуговка.*\+1 к вайбу/)).toBeVisible();
  await expect(page.getByText("Борис погладил(а) питомца — Пуговка")).toBeVisible();

  await callOrSend("Отправить питомца домой");
  await expect(petIn(boris, "Пуговка")).toHaveCount(0);
});

test("a pet goes home once, however often that is pressed", async ({ open, service }) => {
  const anna = await open("anna");
  const { page } = anna;
  await openChat(anna, "Борис");
  await page.getByRole("button", { name: "Меню чата" }).click();
  await page.getByRole("menuitem", { name: "Позвать питомца" }).click();
  await expect(petIn(anna, "Граф")).toHaveCount(1);
  await page.getByRole("link", { name: "Настройки" }).click();
  const home = page.getByRole("button", { name: "Домой" });
  // The hold is set before the click, for a quick answer could otherwise arrive before the button
  // is looked at.
  service.hold("PATCH /pets/mine/");
  await home.click();
  // Once the request is known to be held, the disabled button can only be the state in between;
  // release then lets the pet get home.
  await service.whenHeld("PATCH /pets/mine/");
  await expect(home).toBeDisabled();
  service.release();
  await expect(page.getByText("Сейчас дома")).toBeVisible();
});
