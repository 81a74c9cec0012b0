/*
 * Follows one theme from its editor to a second person and on to its deletion. A phone page makes
 * it from three colours, tries it on and saves it; the copied link then goes to a signed-out
 * visitor and to a friend, who installs it. The page's `--background` property tells whether the
 * theme is worn. The author's page stays open throughout, as the deletion at the end starts from
 * it.
 */
import type { Page } from "@playwright/test";
import { expect, rowsOf, test } from "./fixtures";

const background = (page: Page) =>
  page.evaluate(() => document.documentElement.style.getPropertyValue("--background"));
/**
 * The first colour, #fff1e6, as hue, saturation and lightness: 60 × (241 − 230) / (255 − 230) =
 * 26.4, and (255 + 230) / 510 = 95.1%.
 */
const SUNRISE = "26.4 100% 95.1%";

test("a theme of three colours is worn before it is saved, and by a friend with one tap", async ({
  open,
  openPhone,
  visit,
  service,
  expectedErrors,
}) => {
  const anna = await openPhone("anna", "/profile/appearance");
  const { page } = anna;
  const tap = (name: string) => page.getByRole("button", { name, exact: true }).tap();
  await tap("Создать тему");
  const colors = { Фон: "#fff1e6", Акцент: "#d9480f", "Свои сообщения": "#862e9c" };
  for (const [label, color] of Object.entries(colors)) {
    await page.getByLabel(label, { exact: true }).fill(color);
  }
  await tap("Примерить на приложение");
  await expect(rowsOf(anna).first()).toBeVisible();
  expect(await background(page)).toBe(SUNRISE);
  await tap("К редактору");
  await page.getByLabel("Название").fill("Рассвет");
  await tap("Готово");
  const row = page.getByRole("button", { name: /^Рассвет/ });
  await expect(row).toHaveAttribute("aria-pressed", "true");
  expect(await background(page)).toBe(SUNRISE);

  await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  await tap("Действия");
  await tap("Поделиться");
  await expect(page.getByText("Ссылка скопирована")).toBeVisible();
  const { pathname } = new URL(await page.evaluate(() => navigator.clipboard.readText()));

  const stranger = await visit(pathname);
  await stranger.getByRole("button", { name: "Установить" }).click();
  await expect(stranger).toHaveURL(
    (url) => url.pathname === "/auth" && url.searchParams.get("next") === pathname,
  );

  // a server in trouble says nothing about the theme
  expectedErrors.push(/status of 500 .*\/themes\//);
  // Set before the friend's page opens, so the failure is already waiting when the link is
  // followed.
  service.fail("GET /themes/*/", 500);
  const boris = await open("boris", pathname);
  expect(await background(boris.page)).not.toBe(SUNRISE);
  await boris.page.getByRole("button", { name: "Установить" }).click();
  await expect(boris.page.getByText("Тема включена", { exact: true })).toBeVisible();
  await expect.poll(() => background(boris.page)).toBe(SUNRISE);

  // what its author deletes is gone for both
  await tap("Действия");
  await tap("Удалить");
  // The menu's item and the dialog's button share a name; looking inside the dialog picks the one
  // that confirms.
  await page.getByRole("alertdialog").getByRole("button", { name: "Удалить" }).tap();
  await expect(row).toHaveCount(0);
  await expect(page.getByRole("button", { name: /^Мята тёмная/ })).toHaveAttribute("aria-pressed", "true");
  await boris.page.goto(new URL("/profile/appearance", boris.page.url()).href);
  await expect(boris.page.getByText(/^Пока пусто/)).toBeVisible();
});
