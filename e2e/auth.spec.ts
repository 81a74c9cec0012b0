/*
 * Tests the way in: a new account with its first steps, and a forgotten password. Both tests go
 * through the sign-in form as a user would and take the mailed codes from the running service.
 * Each tries a refused step first, to see that the form explains it and lets the user go on from
 * there.
 */
import type { Page } from "@playwright/test";
import { expect, signOut, test } from "./fixtures";

// Browsers write every refusal of a server to the console.
test.beforeEach(({ expectedErrors }) => {
  expectedErrors.push(/40[01]/);
});

/**
 * Exact, since "Отправить код" is also the beginning of "Отправить код ещё раз".
 */
const press = (page: Page, name: string) => page.getByRole("button", { name, exact: true }).click();

/**
 * The password is asked for in a second step, so its field is there only after "Далее".
 */
async function fillIn(page: Page, login: string, password: string): Promise<void> {
  await page.locator("#auth-login").fill(login);
  await press(page, "Далее");
  await page.locator("#auth-password").fill(password);
}

test("somebody new creates an account, gets to the chats and leaves", async ({ visit, service }) => {
  const page = await visit();
  await press(page, "Зарегистрируйтесь");
  await fillIn(page, "anna", "secret");
  await expect(page.getByRole("button", { name: "Создать аккаунт" })).toBeDisabled();
  await page.getByRole("checkbox").check();
  await press(page, "Создать аккаунт");
  await expect(page.getByText("Это имя уже занято")).toBeVisible();

  // The button with the chosen name leads back to the first step, where another name can be typed.
  await press(page, "anna");
  await fillIn(page, "vera", "secret");
  await press(page, "Создать аккаунт");
  await expect(page.getByText("Выберите язык")).toBeVisible();
  for (let step = 0; step < 3; step++) await press(page, "Далее");
  await page.getByLabel("Адрес почты").fill("vera@ovk.invalid");
  await press(page, "Отправить код");
  await page.getByLabel("Код из письма").fill("000000");
  await press(page, "Подтвердить");
  await expect(page.getByText("Неверный код")).toBeVisible();
  await page.getByLabel("Код из письма").fill(service.lastCode("vera@ovk.invalid")!);
  await press(page, "Подтвердить");

  await expect(page).toHaveURL(/\/chat$/);
  await expect(page.getByText("Нет чатов. Создайте первый чат!")).toBeVisible();
  // An empty change leaves the profile as it is and serves to read it.
  expect(service.setProfile("vera", {})).toMatchObject({ email_verified: true });
  expect(service.setProfile("vera", {}).terms_accepted_at).not.toBeNull();
  await signOut(page);
});

test("a forgotten password is replaced with the code from the mail", async ({ visit, service }) => {
  const page = await visit("/music"); // leads to the sign-in, and back after it
  await fillIn(page, "anna", "what was it");
  await press(page, "Войти в OVK");
  await expect(page.getByText("Неверный логин или пароль")).toBeVisible();

  await press(page, "Забыли пароль?");
  await press(page, "Отправить код");
  await page.getByLabel("Код из письма").fill("000000");
  await page.getByLabel("Новый пароль").fill("a new one");
  await press(page, "Сменить пароль");
  await expect(page.getByText("Код неверный или устарел")).toBeVisible();
  await press(page, "Отправить код ещё раз");
  // The button before led back to the step that sends the mail, so the code is asked for once
  // more.
  await press(page, "Отправить код");
  await expect(page.getByLabel("Код из письма")).toBeFocused();
  // Typed without choosing a field, since the focus is already there. The new password from the
  // first attempt still stands, so the code is all that is missing.
  await page.keyboard.type(service.lastCode("anna@ovk.invalid")!);
  await press(page, "Сменить пароль");

  await expect(page.getByRole("dialog")).toBeHidden();
  await page.locator("#auth-password").fill("a new one");
  await press(page, "Войти в OVK");
  // The page asked for at the start is kept in next while the first steps come before it.
  await expect(page).toHaveURL(/\/onboarding\?next=%2Fmusic$/);
});
