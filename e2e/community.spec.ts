import type { Page } from "@playwright/test";
import { expect, openChat, type Person, test } from "./fixtures";

const shot = (page: Page, name: string) => page.screenshot({ path: `.local/shots/${name}.png` }); // SHOT

test.use({ state: "sample" });

const card = ({ page }: Person) => page.getByRole("dialog", { name: "Борис" });

test("people raise each other's score once, the staff give and take points with a reason", async ({
  service,
  open,
  openPhone,
}) => {
  service.setProfile("boris", { active_theme: "dark" }); // SHOT
  const boris = await open("boris", "/profile");
  const anna = await open("anna");
  await openChat(anna, "Борис");
  await anna.page.getByRole("button", { name: /Борис/ }).last().click();
  await expect(card(anna).getByText("75", { exact: true })).toBeVisible();
  await expect(card(anna).getByText("Душа компании")).toBeVisible();
  await shot(anna.page, "vibe-card-wide"); // SHOT
  await card(anna).getByRole("button", { name: "Поднять вайб +1" }).dblclick();
  await expect(card(anna).getByText("Вы подняли вайб")).toBeVisible();
  await expect(card(anna).getByText("76", { exact: true })).toBeVisible();
  await expect(boris.page.getByText("Анна поднял(а) ваш вайб")).toBeVisible();
  await expect(boris.page.getByText("76", { exact: true })).toBeVisible();
  await shot(boris.page, "vibe-hub-dark"); // SHOT

  await boris.page.getByRole("button", { name: "Кто поднимал вайб и за что" }).click();
  await expect(boris.page.getByText("+74")).toBeVisible();
  await shot(boris.page, "vibe-history-dark"); // SHOT

  await boris.page.goto(new URL("/chat", boris.page.url()).href);
  await openChat(boris, "Анна");
  await boris.page.getByRole("button", { name: /Анна/ }).last().click();
  await boris.page.getByRole("button", { name: "Начислить или снять вайб" }).click();
  const dialog = boris.page.getByRole("dialog", { name: "Вайб: начислить или снять" });
  await dialog.getByRole("button", { name: /Спам в общих чатах/ }).click();
  await dialog.getByPlaceholder("Баллы, ±").fill("-3");
  await shot(boris.page, "vibe-adjust-dark"); // SHOT
  await dialog.getByRole("button", { name: "Снять 3" }).click();
  await expect(boris.page.getByText(/Анна: вайб -3 — уже/)).toBeVisible();

  const phone = await openPhone("anna", "/profile/vibe");
  await expect(phone.page.getByText("−3")).toBeVisible();
  await expect(phone.page.getByText("Снятие баллов командой OVK")).toBeVisible();
  await shot(phone.page, "vibe-history-phone"); // SHOT
  await phone.page.mouse.wheel(0, 900); // SHOT
  await phone.page.waitForTimeout(500); // SHOT
  await shot(phone.page, "vibe-history-phone-2"); // SHOT
});

test("administrators change the levels, and every score shows them at once", async ({ open, openPhone }) => {
  const { page } = await open("boris", "/profile/vibe-levels");
  await expect(page.getByText("Следующий — «Огонёк» с 30")).toBeVisible();
  await page.getByRole("button", { name: "Добавить уровень" }).click();
  await page.getByPlaceholder("Название, например «Бронза»").last().fill("Вселенная");
  // its row moves up, and one goes on typing
  await page.getByRole("spinbutton").last().fill("70");
  await expect(page.locator(":focus")).toHaveValue("70");
  await shot(page, "levels-wide"); // SHOT
  await page.getByRole("button", { name: "Готово" }).click();
  await expect(page.getByText("Уровни сохранены")).toBeVisible();
  await page.goto(new URL("/profile", page.url()).href);
  await expect(page.getByText("Вселенная")).toBeVisible();
  const phone = await openPhone("boris", "/profile/vibe-levels"); // SHOT
  await expect(phone.page.getByText("Добавить уровень")).toBeVisible(); // SHOT
  await shot(phone.page, "levels-phone"); // SHOT
});

test("ideas are suggested, voted for, written down and carried out", async ({ service, open, openPhone }) => {
  service.setProfile("anna", { active_theme: "dark" }); // SHOT
  const anna = await openPhone("anna", "/profile/ideas?tab=word");
  const { page } = anna;
  await expect(page.getByRole("tab", { name: "Топ" })).toHaveAttribute("aria-selected", "true");
  const first = page.getByRole("button", { name: /^Нравится/ }).first();
  const likes = Number(await first.textContent());
  await first.click();
  await expect(page.getByText("+5 к вайбометру").last()).toBeVisible();
  await expect(first).toHaveText(String(likes + 1));
  await expect(first).toBeDisabled();
  await shot(page, "ideas-phone-dark"); // SHOT

  await page.getByRole("tab", { name: "Бездна" }).click();
  await expect(page.getByText(/велосипедные маршруты/)).toBeVisible();
  await expect(page.getByText(/буквы покрупнее/)).toBeVisible({ timeout: 30_000 });
  await page.mouse.wheel(0, 350); // SHOT
  await page.waitForTimeout(500); // SHOT
  await shot(page, "ideas-new-phone-dark"); // SHOT

  await page.getByRole("button", { name: "Играть" }).first().click();
  await expect(page.getByText(/^0:0\d \/ 0:0\d$/).first()).toBeVisible();

  await page.getByPlaceholder(/Что добавить/).fill("Светофор для очереди в ванную");
  await page.reload();
  await page.getByRole("button", { name: "Предложить" }).click();
  await expect(page.getByText("Идея в ящике — спасибо!")).toBeVisible();
  await expect(page.getByText("Светофор для очереди в ванную")).toBeVisible();
  await expect(page.getByPlaceholder(/Что добавить/)).toHaveValue("");

  const boris = await open("boris", "/profile/ideas");
  await boris.page.getByRole("button", { name: /^Показать ещё/ }).click();
  await expect(boris.page.getByText("Показать ещё (6)")).toBeVisible();
  await boris.page.getByRole("button", { name: "Реализовано", exact: true }).first().click();
  await expect(boris.page.getByText("Отмечено: реализовано")).toBeVisible();
  await expect(boris.page.getByRole("button", { name: "Пожаловаться" })).toHaveCount(0);
  await shot(boris.page, "ideas-wide"); // SHOT
});

test("administrators see figures that are true, others only that they aren't", async ({
  service,
  open,
  openPhone,
  expectedErrors,
}) => {
  expectedErrors.push(/status of 403/);
  const { page } = await open("boris", "/monitoring");
  await expect(page.getByText("Сейчас в сети · 1")).toBeVisible();
  await expect(page.locator("canvas")).toHaveCount(8);
  await page.waitForTimeout(800); // SHOT
  await shot(page, "metrics-wide"); // SHOT
  await page.getByRole("radio", { name: "7 дней" }).click();
  await expect(page.getByText(/шаг 1 ч/)).toBeVisible();
  await page.getByRole("img", { name: "Онлайн", exact: true }).hover();
  await page.waitForTimeout(800); // SHOT
  await shot(page, "metrics-wide-2"); // SHOT
  await page.getByText("Рейтинг вайбометра").scrollIntoViewIfNeeded(); // SHOT
  await page.mouse.wheel(0, 300); // SHOT
  await page.waitForTimeout(600); // SHOT
  await shot(page, "metrics-people"); // SHOT
  await page.getByText("Пик онлайна по дням").scrollIntoViewIfNeeded(); // SHOT
  await page.waitForTimeout(300); // SHOT
  await shot(page, "metrics-wide-3"); // SHOT

  const anna = await open("anna", "/monitoring");
  await expect(anna.page.getByText("Раздел только для администраторов.")).toBeVisible();
  await expect(anna.page.getByText("Пользователей")).toBeHidden();

  service.setProfile("boris", { active_theme: "dark" }); // SHOT
  service.setProfile("mina", { is_admin: true }); // SHOT
  const mina = await open("mina", "/profile/vibe-levels"); // SHOT
  await mina.page.waitForTimeout(2500); // SHOT
  await shot(mina.page, "levels-ko"); // SHOT
  await mina.page.goto(new URL("/monitoring", mina.page.url()).href); // SHOT
  await mina.page.waitForTimeout(2500); // SHOT
  await shot(mina.page, "metrics-ko"); // SHOT
  const phone = await openPhone("boris", "/monitoring"); // SHOT
  await expect(phone.page.locator("canvas")).toHaveCount(8); // SHOT
  await phone.page.waitForTimeout(1500); // SHOT
  await shot(phone.page, "metrics-phone-1"); // SHOT
  await phone.page.getByText("Сервер", { exact: true }).scrollIntoViewIfNeeded(); // SHOT
  await phone.page.getByText("Активность по часам", { exact: true }).scrollIntoViewIfNeeded(); // SHOT
  await phone.page.waitForTimeout(300); // SHOT
  await shot(phone.page, "metrics-phone-2"); // SHOT
});
