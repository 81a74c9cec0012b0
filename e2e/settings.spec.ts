/*
 * Walks through the profile's settings on a phone, against a service that the test can hold back
 * or make refuse. The first flow opens rows one after another, goes back, and compares where the
 * row stood at the tap with where it stands afterwards. The second makes two changes while the
 * first is still on its way, then has a third refused, and reads the result from the service, the
 * switch and the navigation. In both flows the order of holding and releasing an answer creates
 * the case under test.
 */
import { expect, test } from "./fixtures";

test.use({ state: "sample" });

/** Rows of the profile with the title of what they open. */
const SETTINGS = {
  "Быстрая реакция": "Быстрая реакция",
  Стикерпаки: "Стикерпаки",
  Конфиденциальность: "Конфиденциальность",
  "Внешний вид": "Внешний вид",
  Язык: "Язык",
};

test("from the profile every setting is one tap away, and one comes back to the same place", async ({
  openPhone,
  service,
}) => {
  const { page, id } = await openPhone("anna");
  // a card above all these rows comes in when the first of them was left already
  service.hold(`GET /pets/of/${id}/`);
  await page.getByRole("navigation", { name: "Разделы" }).getByRole("link", { name: "Профиль" }).tap();
  for (const [row, title] of Object.entries(SETTINGS)) {
    // The name is matched from its start only, so a row may show more text after its title.
    const button = page.getByRole("main").getByRole("button", { name: new RegExp(`^${row}`) });
    const place = () => button.evaluate((element) => element.getBoundingClientRect().top);
    await button.evaluate((element) => element.scrollIntoView({ block: "center" }));
    // at the tap itself: until then the page may still grow
    const leaving = button.evaluate(
      (element) =>
        new Promise<number>((resolve) => {
          // The listener has to be there before the tap, and the promise ends only with the click.
          // Awaiting it before the tap would wait forever.
          element.addEventListener("click", () => resolve(element.getBoundingClientRect().top), {
            once: true,
          });
        }),
    );
    await button.tap();
    const left = await leaving;
    // One pixel of difference is allowed, for rounding: 300.4 against 301 passes, 300 against 302
    // doesn't.
    const isBack = async () => Math.abs((await place()) - left) <= 1;
    await expect(page.getByRole("heading", { name: title, level: 1 })).toBeVisible();
    service.release();
    await page.getByRole("button", { name: "Назад", exact: true }).tap();
    await expect.poll(isBack).toBe(true);
    await expect(page.getByRole("button", { name: "Погладить Граф" })).toBeAttached();
    // Looked at again once the card is there, because a card that comes in above could push the
    // row down after the first look.
    expect(await isBack()).toBe(true);
  }
});

test("what one changes shows everywhere at once, and a refusal takes back only itself", async ({
  openPhone,
  service,
  expectedErrors,
}) => {
  expectedErrors.push(/status of 400/);
  const { page, id } = await openPhone("anna", "/profile");
  const tabs = page.getByRole("navigation", { name: "Разделы" }).getByRole("link");
  await expect(tabs).toHaveCount(5);
  await page.getByRole("button", { name: /^Внешний вид/ }).tap();

  service.hold(`PATCH /profiles/${id}/`, "request");
  const wall = page.getByRole("switch", { name: "Стена" });
  await wall.tap();
  await service.whenHeld(`PATCH /profiles/${id}/`);
  // The second change is made while the first still has no answer; both must be in the profile in
  // the end.
  await page.getByRole("button", { name: "Убрать из меню: Музыка" }).tap();
  await expect(page.getByRole("button", { name: /^Стена,/ })).toHaveCount(0);
  service.release();
  await expect
    .poll(() => service.setProfile("anna", {}))
    .toMatchObject({
      wall_enabled: false,
      nav_tabs: ["saved", "chat", "wall", "profile"],
    });

  service.fail(`PATCH /profiles/${id}/`, 400, { error: "Нельзя" });
  await wall.tap();
  await expect(page.getByText("Не удалось сохранить")).toBeVisible();
  await expect(wall).not.toBeChecked();
  await page.getByRole("button", { name: "Назад", exact: true }).tap();
  // The refused tap left the wall off and the menu without music. Of the four tabs stored, "wall"
  // isn't shown while the wall is disabled, so three links remain.
  await expect(tabs).toHaveCount(3);
});
