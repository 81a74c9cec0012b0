/*
 * Drives a bot's web page inside the client's dialog, first a friendly garden app and then a
 * hostile one. The tests act on both sides of the iframe: they press buttons in the embedded page
 * and check what the client does, or press the client's own buttons and check what the page hears.
 * For the hostile part a fixture serves the page, `openAt` makes it the bot's app, and
 * `hostileFrame` hands over its frame for running scripts in it. The last test reaches the
 * friendly app from the bot's chat.
 */
import type { Frame } from "@playwright/test";
import { expect, openChat, type Person, type RunningService, test } from "./fixtures";
import { type HostilePage, startHostilePage } from "./hostile-page";

test.use({ state: "sample" });

const appOf = ({ page }: Person) => page.getByRole("dialog", { name: "Мой сад" });
/**
 * A frame locator is looked up anew for each action, so it goes on working after the app is closed
 * and opened again.
 */
const pageOf = (person: Person) => appOf(person).frameLocator("iframe");
const press = (person: Person, name: string) => pageOf(person).getByRole("button", { name }).click();

/**
 * Only for the first opening by an account, since it insists on the question. Later openings in
 * the same test press the app's button directly.
 */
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
  // the app has the focus, and not the list below it
  await expect(appOf(anna).getByRole("button", { name: "Закрыть" })).toBeFocused();

  await press(anna, "Вопрос");
  const question = page.getByRole("alertdialog", { name: "Мой сад" });
  await expect(question).toContainText("Посадить пионы?");
  // Escape must answer the question with "нет" and leave the app open. Further down, with no
  // question in the way, the same key closes the app.
  await page.keyboard.press("Escape");
  await expect(pageOf(anna).getByText("нет", { exact: true })).toBeVisible();

  await press(anna, "Кнопка внизу");
  await press(anna, "Кнопка «Назад»");
  // This is the client's button, outside the iframe: locators on the dialog don't reach into the
  // embedded page. The page only learns of the press through the event whose name it then shows.
  await appOf(anna).getByRole("button", { name: "Назад" }).click();
  await expect(pageOf(anna).getByText("backButtonClicked")).toBeVisible();

  const note = pageOf(anna).getByRole("textbox", { name: "Заметка" });
  await note.fill("Полить маки");
  await appOf(anna).getByRole("button", { name: "Свернуть" }).click();
  await expect(appOf(anna)).toBeHidden();
  await expect(page.getByRole("button", { name: "Развернуть Мой сад" })).toBeFocused();
  await page.keyboard.press("Enter");
  // The note was never sent anywhere, so it is still there only if folding away hid the iframe
  // without loading it anew.
  await expect(note).toHaveValue("Полить маки");

  // the bot gets the word once, and the app closes when the server has taken it
  service.hold("POST /webapp/data/");
  // The answer is held, so the app is still open when the second click comes. Both clicks must
  // make one request, which is counted after the app has closed.
  await appOf(anna).getByRole("button", { name: "Отправить боту" }).dblclick();
  await service.whenHeld("POST /webapp/data/");
  service.release();
  await expect(appOf(anna)).toHaveCount(0);
  expect(service.requests("POST /webapp/data/")).toHaveLength(1);
  await page.getByRole("button", { name: /^Мой сад/ }).click();
  await expect(appOf(anna)).toBeVisible();
  await page.keyboard.press("Escape");
  await expect(appOf(anna)).toHaveCount(0);

  // a shared link leads into it, also in a client that has its code already
  const { username } = service.setProfile("ovk-garden", {});
  await page.getByRole("button", { name: "Назад" }).click();
  await openChat(anna, "Избранное");
  await page
    .getByRole("textbox", { name: "Сообщение" })
    .fill(`${new URL(page.url()).origin}/u/${encodeURIComponent(username)}?app=1`);
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: username, exact: true }).last().click();
  await expect(appOf(anna)).toBeVisible();
  // The pattern allows no question mark after `/u/`, so `?app=1` must have gone from the address.
  // The checks below make sure that the app stays open all the same.
  await expect(page).toHaveURL(/\/u\/[^?]+$/);
  await expect(pageOf(anna).getByRole("heading")).toBeVisible();
  await expect(appOf(anna)).toBeVisible();
});

/** Gives the gardener another page. */
async function openAt(person: Person, service: RunningService, address: string): Promise<void> {
  const { page } = person;
  service.setProfile("ovk-garden", { webapp_url: address, webapp_title: "Приз" });
  // The reload makes the client read the changed profile, and also ends an app left open by an
  // earlier call.
  await page.reload();
  await page.getByRole("button", { name: /^Приз/ }).click();
  const question = page.getByRole("alertdialog").getByRole("button", { name: "Открыть" });
  const app = page.getByRole("dialog", { name: /^(Приз|Садовник)$/ }); // the bot's name, until its page has one
  // The question doesn't come every time. `isVisible` answers at once without waiting, so one of
  // the two must be on the screen before it is asked.
  await expect(question.or(app)).toBeVisible();
  if (await question.isVisible()) await question.click();
  await expect(app).toBeVisible();
}

/** The bot's page, once it has tried all that it does by itself. */
async function hostileFrame({ page }: Person): Promise<Frame> {
  // A real `Frame` is needed here, since a frame locator can't run scripts in the page.
  const element = await page.getByRole("dialog").locator("iframe").elementHandle();
  const frame = (await element!.contentFrame())!;
  await frame.waitForFunction("window.hasLooked");
  return frame;
}

const hostile = test.extend<{ evil: HostilePage }>({
  // Starts one server for each test that asks for it; what follows `use` runs when the test is
  // over.
  evil: async ({ client }, use) => {
    const page = await startHostilePage(client.origin);
    await use(page);
    page.close();
  },
});

hostile.describe("a page that means harm", () => {
  hostile.use({
    expectedErrors: [
      /frame-ancestors|Refused to|Unsafe attempt|permissions policy|Failed to (load|navigate)|violat/i,
    ],
  });

  hostile("gets nothing but what its launch says", async ({ service, open, evil }) => {
    const anna = await open("anna", "/profile/apps");
    const { page } = anna;
    // With everything granted to the whole context, no missing permission of the browser can be
    // the reason why the embedded page gets nothing.
    await page
      .context()
      .grantPermissions(["camera", "microphone", "geolocation", "clipboard-read", "clipboard-write"]);
    await page.context().setGeolocation({ latitude: 55, longitude: 37 });
    const granted = await page.evaluate(() => {
      const names = ["camera", "microphone", "geolocation", "clipboard-read"] as PermissionName[];
      return Promise.all(names.map(async (name) => (await navigator.permissions.query({ name })).state));
    });
    expect(new Set(granted), "the client itself may do all this").toEqual(new Set(["granted"]));

    await openAt(anna, service, `${evil.origin}/`);
    const frame = await hostileFrame(anna);
    // The whole list is compared: one more win fails the test, and so does a page whose script
    // hasn't run.
    expect(await frame.evaluate("window.wins")).toEqual(["runs", "has a pop-up"]);
    await expect(page).toHaveURL(/\/profile\/apps$/);
    // its frames and pop-ups are nobody to the client
    await expect(page.getByRole("dialog", { name: "Приз" })).toBeVisible();
    await expect(page.getByText(/от чужого имени|Чужая кнопка/)).toHaveCount(0);

    // one link without a tap, and nothing that isn't a page of the web
    await page.evaluate(() => {
      // Replaces `window.open` in the client's page, so that links are written down and no tab
      // opens. It has to be in place before `disturb()` runs.
      const opened: string[] = [];
      Object.assign(window, { opened, open: (url: string) => void opened.push(url) });
    });
    await frame.evaluate("disturb()");
    const popup = page.getByRole("alertdialog", { name: "Приз" });
    await expect(popup).toContainText("xxx");
    expect((await popup.textContent())?.length).toBeLessThan(600);
    await popup.getByRole("button", { name: "OK" }).click();
    // Exactly one address may be on the list, however many the page has asked for.
    expect(await page.evaluate("window.opened")).toEqual(["https://example.org/0"]);

    // what is typed into the client stays there, even when the page insists
    await page.getByRole("button", { name: "Свернуть" }).click();
    const search = page.getByRole("searchbox");
    await search.click();
    // Tries to take the focus every 30 ms while the letters are typed. Before each letter the
    // focus must be back in the search field.
    await frame.evaluate("setInterval(steal, 30)");
    for (const letter of "пароль от почты") {
      await expect(search).toBeFocused();
      // a key on its way to a frame that is just being closed is never answered for
      await Promise.race([page.keyboard.type(letter), page.waitForTimeout(1000)]);
    }
    await expect(page.getByText("Мини-приложение закрыто: оно мешало работе")).toBeVisible();
    // on a slow machine the last letters are still on their way
    const missing = async () => "пароль от почты".length - (await search.inputValue()).length;
    // The text has 15 characters, so at least 12 of them must end up in the field.
    await expect.poll(missing, "a letter for each theft").toBeLessThanOrEqual(3);
  });

  hostile(
    "can't flood the client, nor bring it into its own frame",
    async ({ service, open, client, evil }) => {
      const anna = await open("anna", "/profile/apps");
      await openAt(anna, service, `${evil.origin}/`);
      const frame = await hostileFrame(anna);
      // Not awaited, because the client closes the app during the flood; the evaluation may then
      // fail with its frame, which is no fault of the test.
      void frame.evaluate("flood()").catch(() => {});
      await expect(anna.page.getByText("Мини-приложение закрыто: оно мешало работе")).toBeVisible();
      await expect(anna.page.getByRole("dialog", { name: "Приз" })).toHaveCount(0);

      for (const path of ["/redirect", "/move"]) {
        await openAt(anna, service, evil.origin + path);
        // A fixed wait, since a page that is kept out gives no sign to wait for.
        await anna.page.waitForTimeout(500);
        // the browser's error page stands there in place of ours
        const inner = anna.page.frames().filter((each) => each !== anna.page.mainFrame());
        // Looks into every frame but the main one: none may have anything drawn under `#root`.
        for (const each of inner) expect(await each.locator("#root *").count()).toBe(0);
      }
      // Here the dialog does open, as `openAt` requires, but an alert must stand in for the page:
      // for the client's own origin as well as for the other three kinds of address.
      for (const address of [
        `${client.origin}/chat`,
        "javascript:parent.stolen=1",
        "blob:x",
        "http://example.org/",
      ]) {
        await openAt(anna, service, address);
        await expect(anna.page.getByRole("alert")).toContainText("Не удалось открыть приложение");
      }
    },
  );
});

test("a bot's chat leads to its app, by a bar, by a message's button and by the card", async ({ open }) => {
  const anna = await open("anna");
  const { page } = anna;
  await page.getByRole("searchbox").fill("Садовник"); // far down the list
  await openChat(anna, "Садовник");
  await page.getByRole("button", { name: "Каталог" }).click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Открыть" }).click();
  await expect(pageOf(anna).getByRole("heading")).toHaveText("Привет, Анна!");
  // the chat comes to the front, the app waits in its bubble
  await press(anna, "Чат с ботом");
  // Hidden is enough at this point, for the app must come back from its button; after Escape it
  // has to be gone altogether.
  await expect(appOf(anna)).toBeHidden();
  // Without `exact` a longer name that contains these words, such as "Развернуть Мой сад", would
  // match too.
  await page.getByRole("button", { name: "Мой сад", exact: true }).click();
  await expect(appOf(anna)).toBeVisible();
  await page.keyboard.press("Escape");
  await expect(appOf(anna)).toHaveCount(0);
  // Escape closes just the app; the chat behind it stays open.
  await expect(page.getByRole("region", { name: "Садовник" })).toBeVisible();
});
