/*
 * Follows a sticker pack's link as somebody who isn't signed in: the page asks for login and
 * password, comes back to the same address and shows the pack. Then it checks that a sticker is
 * animated and that the saved pack turns up in the profile.
 */
import { expect, test } from "./fixtures";

test.use({ state: "sample" });

test("a pack's link leads through the sign-in to stickers that move, and to saving them", async ({
  service,
  client,
  openPage,
}) => {
  const packs = service.service.store.collection<{ id: string; name: string }>("sticker-packs");
  const { id = "" } = packs.find(({ name }) => name === "Первые гости") ?? {};
  const page = await openPage(`${client.origin}/stp/${id}`, { "velk:lang": "ru", "velk:onboarded": "1" });
  await page.locator("#auth-login").fill("anna");
  await page.getByRole("button", { name: "Далее", exact: true }).click();
  await page.locator("#auth-password").fill("anna-demo");
  await page.getByRole("button", { name: "Войти в OVK", exact: true }).click();
  await expect(page).toHaveURL(new RegExp(`/stp/${id}$`));
  await expect(page.getByText("Без автора · 12 стикеров")).toBeVisible();

  const wave = page.locator("main [role=img] canvas").first();
  const frame = () => wave.evaluate((canvas) => (canvas as HTMLCanvasElement).toDataURL());
  // A blank canvas gives a short data URL, so 2000 characters mean that a picture is there.
  // Without this wait, the change from blank to the first frame would pass for motion.
  await expect.poll(frame).toMatch(/.{2000}/);
  const first = await frame();
  await expect.poll(frame).not.toBe(first);

  await page.getByRole("button", { name: "Добавить себе" }).click();
  await expect(page.getByRole("button", { name: "Убрать из моих" })).toBeVisible();
  await page.goto(`${client.origin}/profile/stickerpacks`);
  await expect(page.getByRole("button", { name: /^Первые гости/ })).toBeVisible();
});
