import { composerOf, expect, openChat, test } from "./fixtures";

test.use({ state: "sample" });

test("what waits can be moved and goes out at once when asked", async ({ open }) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await Promise.all([openChat(anna, "Борис"), openChat(boris, "Анна")]);
  const { page } = anna;
  const button = (name: string | RegExp) => page.getByRole("button", { name });
  await composerOf(anna).fill("Верни **насос**");
  await button("Отправить").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Отложить" }).click();
  await button("Через час").click();

  await button(/^Отложенные: 1 · /).click();
  const list = page.getByRole("dialog", { name: "Отложенные сообщения" });
  await list.getByRole("button", { name: "Перенести" }).click();
  await button("завтра в 09:00").click();
  await expect(list.getByText("завтра в 09:00")).toBeVisible();
  await list.getByRole("button", { name: "Отправить сейчас" }).click();
  await expect(list.getByText("Отложенных сообщений нет")).toBeVisible();
  await expect(boris.page.getByRole("region", { name: "Анна" }).getByText("Верни насос")).toBeVisible();
  await page.keyboard.press("Escape");
  await expect(list).toHaveCount(0);
  await expect(button(/^Отложенные/)).toHaveCount(0);
});

test("a place is looked at before it goes", async ({ open }) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await Promise.all([openChat(anna, "Борис"), openChat(boris, "Анна")]);
  const { page } = anna;
  const openSheet = async () => {
    await page.getByRole("button", { name: "Прикрепить" }).click();
    await page.getByRole("menuitem", { name: "Геопозиция" }).click();
  };
  const sheet = page.getByRole("dialog", { name: "Геопозиция" });
  await openSheet();
  await expect(sheet.getByText("Разрешите доступ к местоположению для этого сайта")).toBeVisible();
  await expect(sheet.getByRole("button", { name: "Отправить" })).toBeDisabled();

  await page.context().setGeolocation({ latitude: 55.7558, longitude: 37.6173, accuracy: 20.4 });
  await page.context().grantPermissions(["geolocation"]);
  await sheet.getByRole("button", { name: "Ещё раз" }).click();
  await expect(sheet.getByText("55.75580, 37.61730 · точность ±20 м")).toBeVisible();
  await sheet.getByRole("button", { name: "Отправить" }).click();
  await expect(sheet).toHaveCount(0);
  const place = boris.page.getByRole("button", { name: "Открыть геопозицию в картах" }).last();
  await expect(place).toBeInViewport();
});
