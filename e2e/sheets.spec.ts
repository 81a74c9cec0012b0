import { composerOf, expect, openChat, test } from "./fixtures";

test.use({ state: "sample" });

test("a text waits for its time, can be moved and goes out at once when asked", async ({ open }) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await Promise.all([openChat(anna, "Борис"), openChat(boris, "Анна")]);
  const { page } = anna;
  const button = (name: string | RegExp) => page.getByRole("button", { name });
  await composerOf(anna).fill("Верни **насос**");
  await button("Отправить").click({ button: "right" });
  await button(/^Отложить/).click();
  await button("Через час").click();
  await expect(composerOf(anna)).toHaveValue("");

  await button(/^Отложенные: 1 · /).click();
  const list = page.getByRole("dialog", { name: "Отложенные сообщения" });
  await expect(list.getByText("Верни насос")).toBeVisible();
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
