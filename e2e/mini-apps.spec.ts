import { expect, type Person, test } from "./fixtures";

test.use({ state: "sample" });

const appOf = ({ page }: Person) => page.getByRole("dialog", { name: "Мой сад" });
const pageOf = (person: Person) => appOf(person).frameLocator("iframe");
const press = (person: Person, name: string) => pageOf(person).getByRole("button", { name }).click();

async function openGarden(person: Person): Promise<void> {
  await person.page.getByRole("button", { name: /^Мой сад/ }).click();
  const question = person.page.getByRole("alertdialog");
  await expect(question).toContainText("узнает ваш ник и аватар");
  await question.getByRole("button", { name: "Открыть" }).click();
  await expect(pageOf(person).getByRole("heading")).toHaveText("Привет, Анна!");
}

test("a bot's app is found, opened after one question, folded away and found as it was", async ({
  service,
  open,
}) => {
  const anna = await open("anna", "/profile/apps");
  const { page } = anna;
  await page.getByRole("searchbox", { name: "Найти приложение" }).fill("сад");
  await expect(page.getByRole("button", { name: /^Синоптик/ })).toHaveCount(0);
  await openGarden(anna);

  await press(anna, "Вопрос");
  const question = page.getByRole("alertdialog", { name: "Мой сад" });
  await expect(question).toContainText("Посадить пионы?");
  await page.keyboard.press("Escape");
  await expect(pageOf(anna).getByText("нет", { exact: true })).toBeVisible();

  await press(anna, "Кнопка внизу");
  await press(anna, "Кнопка «Назад»");
  await appOf(anna).getByRole("button", { name: "Назад" }).click();
  await expect(pageOf(anna).getByText("backButtonClicked")).toBeVisible();

  const note = pageOf(anna).getByRole("textbox", { name: "Заметка" });
  await note.fill("Полить маки");
  await appOf(anna).getByRole("button", { name: "Свернуть" }).click();
  await expect(appOf(anna)).toBeHidden();
  await page.getByRole("button", { name: "Развернуть Мой сад" }).click();
  await expect(note).toHaveValue("Полить маки");

  // the bot gets the word, and the app closes when the server has taken it
  await appOf(anna).getByRole("button", { name: "Отправить боту" }).click();
  await expect(appOf(anna)).toHaveCount(0);
  expect(service.requests("POST /webapp/data/")).toHaveLength(1);
  await page.getByRole("button", { name: /^Мой сад/ }).click();
  await expect(appOf(anna)).toBeVisible();
});
