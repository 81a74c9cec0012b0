/*
 * Follows links to `/u/<name>` and checks where they lead: through the sign-in, to a bot's app, to
 * one's own profile, to nobody, and from a phone that was started by one. `visit` comes with
 * nobody signed in, `open` and `openApp` with a person. Where a link sets something off, the page
 * is loaded again afterwards to show that it doesn't happen twice.
 */
import { expect, test } from "./fixtures";

test.use({ state: "sample" });

test("a profile's link leads to the person, also past the sign-in, and to the chat with them", async ({
  service,
  visit,
  expectedErrors,
}) => {
  expectedErrors.push(/status of 400 .*\/chats\//); // so the server names the chat that is there already
  // a name may hold what ends a path elsewhere
  service.setProfile("boris", { username: "Борис?#" });
  // Encoded, the end of the name becomes `%3F%23`. Left bare, `?` would begin the query and `#`
  // the fragment, and the path would end at «Борис».
  const page = await visit(`/u/${encodeURIComponent("Борис?#")}`);
  await expect(page).toHaveURL(/\/auth\?next=/);
  await page.evaluate(() => localStorage.setItem("velk:onboarded", "1"));
  await page.locator("#auth-login").fill("anna");
  await page.getByRole("button", { name: "Далее" }).click();
  await page.locator("#auth-password").fill("anna-demo");
  await page.getByRole("button", { name: "Войти в OVK" }).click();
  await expect(page.getByRole("heading", { name: "Борис?#" })).toBeVisible();
  await expect(page.getByText("скачать OVK")).toBeVisible();
  await page.getByRole("button", { name: "Написать" }).click();
  await expect(page.getByRole("region", { name: "Борис?#" })).toBeVisible();
});

test("the link of a bot's app opens it once", async ({ service, open, expectedErrors }) => {
  expectedErrors.push(/status of 404/);
  // The name is read from the service, so the link stays right whatever the sample calls the bot.
  const bot = service.setProfile("ovk-garden", {});
  const { page } = await open("anna", `/u/${encodeURIComponent(bot.username)}?app=1`);
  const question = page.getByRole("alertdialog");
  await question.getByRole("button", { name: "Открыть" }).click();
  const app = page.getByRole("dialog", { name: "Мой сад" });
  await expect(app).toBeVisible();
  // The pattern allows no `?`, so `app=1` has to be gone from the address. If it stayed, the
  // reload below would ask about the app again.
  await expect(page).toHaveURL(/\/u\/[^?]+$/);
  await page.reload();
  // The profile has to be there before the app is counted; on a page still loading the count would
  // be zero anyway.
  await expect(page.getByRole("heading", { name: bot.username })).toBeVisible();
  await expect(app).toHaveCount(0);

  // one's own has nobody to write to
  await page.goto(new URL(`/u/${encodeURIComponent("Анна")}`, page.url()).href);
  await expect(page.getByText(/^Это ваш профиль/)).toBeVisible();
  await expect(page.getByRole("button", { name: "Написать" })).toHaveCount(0);

  await page.goto(new URL("/u/nobody-at-all", page.url()).href);
  await expect(page.getByText("Ссылка устарела или ник изменился.")).toBeVisible();
});

test("a link opens the phone's app once, however often its page is loaded anew", async ({ openApp }) => {
  const { page } = await openApp("anna", () => {
    const App = {
      addListener: async () => ({ remove: async () => {} }),
      // the phone says so for as long as the app runs
      getLaunchUrl: async () => ({ url: "velkox://u/Борис" }),
      getInfo: async () => ({ version: "1.1.43", build: "1" }),
    };
    // Capacitor reads this global when it starts and takes platform and plugins from it, so the
    // page behaves as the android app without a phone.
    Object.assign(globalThis, { CapacitorCustomPlatform: { name: "android", plugins: { App } } });
  });
  await expect(page).toHaveURL(/\/u\//);
  await page.goto(new URL("/profile", page.url()).href);
  // The button belongs to the profile, so reaching it shows that the launch link, still reported
  // by `getLaunchUrl`, has not led away again.
  await page.getByRole("button", { name: "Выйти" }).click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Выйти" }).click();
  await expect(page.getByRole("textbox", { name: "Логин" })).toBeVisible();
});
