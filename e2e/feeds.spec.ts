/*
 * Drives the channels and the Wall through real pages: where a feed opens, how it pages back, and
 * what happens to posts that are linked, deleted, hidden, blocked or translated. Posts are found
 * by their exact text within the feed on screen, and many carry a running number that tells their
 * place. Where a flow needs data that no page has written, it goes straight into the service's
 * store. Places are measured in pixels from the feed's top, after scrolling has come to rest.
 */
import type { Page } from "@playwright/test";
import { theWall } from "../service/chatting/opening";
import { blocks } from "../service/chatting/people";
import { post } from "../service/chatting/posting";
import type { Post } from "../src/server/api/records";
import { expect, type Person, type RunningService, settled, test } from "./fixtures";

test.use({ state: "feeds" });

/**
 * Several feeds may be in the document at once; the last one in a visible section counts as the
 * open one.
 */
const feedOf = (page: Page) => page.locator("section:visible .chat-scroll").last();
/**
 * The text must match exactly, or "Доброе утро 1" would also find "Доброе утро 115".
 */
const card = (page: Page, text: string) =>
  feedOf(page).locator("article", { has: page.getByText(text, { exact: true }) });
/**
 * The button's name goes on after the channel's with a digit or "вчера", which the pattern asks
 * for so that a longer channel name with the same beginning doesn't match. The region's appearance
 * shows that the channel is open.
 */
const openChannel = async ({ page }: Person, name: string) => {
  await page.getByRole("button", { name: new RegExp(`^Канал ${name} (?:\\d|вчера)`) }).click();
  await expect(page.getByRole("region", { name, exact: true })).toBeVisible();
};

/** How far below the feed's top a post stands. */
const placeOf = async (page: Page, text: string) =>
  (await card(page, text).boundingBox())!.y - (await feedOf(page).boundingBox())!.y;

/** Like a wheel that is turned again and again. */
async function scrollUpTo(page: Page, text: string): Promise<void> {
  // The wheel acts on what lies under the pointer, so the pointer must be over the feed first.
  await feedOf(page).hover();
  // Each try turns the wheel by 1200 px and gives the post 30 ms to appear; older posts may have
  // to load in between. It only ever turns upwards, so a post below the current place isn't found
  // this way.
  await expect(async () => {
    await page.mouse.wheel(0, -1200);
    await expect(card(page, text)).toBeVisible({ timeout: 30 });
  }).toPass({ intervals: [20] });
  // Visible to Playwright may still mean outside the viewport, so the post is brought into it at
  // last.
  await card(page, text).scrollIntoViewIfNeeded();
}

/** The id of a channel's or the Wall's post that says so. */
function idOf({ service }: RunningService, kind: string, text: string): string {
  // There are two channels, and the quiet one is left out, so "channel" means "Двор" here. Each
  // chat keeps its posts in a collection of its own; a text that isn't there makes this throw.
  const room = service.store.collection<{ id: string; kind: string; name?: string }>("chats");
  const { id } = room.find((chat) => chat.kind === kind && chat.name !== "Тихий двор")!;
  return service.store.collection<Post>(`messages/${id}`).find(({ content }) => content === text)!.id;
}

const idOfPerson = (service: RunningService, login: string) => service.setProfile(login, {}).id;

/**
 * Posts through the service's own function, without a page or a request, and at the service's own
 * time.
 */
function writeOnWall(running: RunningService, login: string, content: string): void {
  const { service } = running;
  const draft = { content, wall_safe: true };
  post(service, theWall(service), idOfPerson(running, login), draft, { at: service.now() });
}

test("opens where one stopped reading, also after a reload", async ({ open }) => {
  const anna = await open("anna", "/chat");
  const { page } = anna;
  await openChannel(anna, "Двор");
  await expect(card(page, "Кто съел пирог?")).toBeInViewport();
  await scrollUpTo(page, "Good morning 110");
  // The wheel may still be running out, so the place is taken only once two measurements agree.
  // Later it may differ by 1 px, which leaves room for rounding.
  const before = await settled(() => placeOf(page, "Good morning 110"));
  const isThere = async () => Math.abs((await placeOf(page, "Good morning 110")) - before) <= 1;

  await openChannel(anna, "Тихий двор");
  await openChannel(anna, "Двор");
  await expect.poll(isThere).toBe(true);
  await page.reload();
  await openChannel(anna, "Двор");
  await expect.poll(isThere).toBe(true);
});

test("pages back to the very first post without a hole", async ({ openPhone }) => {
  const { page } = await openPhone("mina", "/wall");
  await expect(card(page, "Кто съел пирог?")).toBeInViewport();
  await scrollUpTo(page, "Доброе утро 1");
  const texts = await feedOf(page).locator("article").allInnerTexts();
  // Takes the number out of each greeting, whatever its language, and drops posts without one:
  // "Good morning 2" gives 2.
  const numbers = texts.flatMap((text) => /(?:утро|morning|아침) (\d+)/.exec(text)?.[1] ?? []).map(Number);
  // Each number must be its index plus one: 1, 2, 4 would be compared with 1, 2, 3 and show the
  // hole. An empty list would pass this, hence the least length below.
  expect(numbers).toEqual(numbers.map((_, at) => at + 1));
  expect(numbers.length).toBeGreaterThan(10);
});

test("leads to a linked post, also in the feed that is open already", async ({ open, service }) => {
  const anna = await open("anna", `/wall?post=${idOf(service, "wall", "Доброе утро 4")}`);
  const { page } = anna;
  await expect(card(page, "Доброе утро 4")).toBeInViewport();
  // The address loses its `post` once the link has been followed.
  expect(new URL(page.url()).search).toBe("");

  await openChannel(anna, "Двор");
  await expect(card(page, "Кто съел пирог?")).toBeInViewport();
  const id = idOf(service, "channel", "좋은 아침 30");
  await openChannel(anna, "Тихий двор");
  // The id is left in the session storage while another channel is open, and "Двор" picks it up
  // when it opens, in place of the spot where Anna stopped reading.
  await page.evaluate((postId) => sessionStorage.setItem("velk:openPost", postId), id);
  await openChannel(anna, "Двор");
  await expect(card(page, "좋은 아침 30")).toBeInViewport();
  await page.getByRole("button", { name: /Вниз$/ }).click();
  await expect(card(page, "Кто съел пирог?")).toBeInViewport();

  // The first round comes from a channel, the second finds the Wall open already and has to move
  // within it.
  for (const text of ["Доброе утро 7", "Доброе утро 4"]) {
    await page.evaluate(
      (post) => dispatchEvent(new CustomEvent("velk:navigate", { detail: `/wall?post=${post}` })),
      idOf(service, "wall", text),
    );
    await expect(card(page, text)).toBeInViewport();
  }
});

test("leads from a card on the Wall to a channel's post", async ({ open, service }) => {
  const anna = await open("anna", "/wall");
  const { origin } = new URL(anna.page.url());
  const link = `${origin}/c/yard?post=${idOf(service, "channel", "Good morning 32")}`;
  writeOnWall(service, "emma", link);
  await anna.page.getByRole("button", { name: "К посту" }).click();
  await expect(card(anna.page, "Good morning 32")).toBeInViewport();
});

test("looks past posts that somebody doesn't want to read, and closes the Wall with its section", async ({
  open,
  service,
}) => {
  // All of these are newer than the rest of the Wall, so the feed has to page past 110 unwanted
  // posts before it has something to show. The block is stored before Anna opens the client.
  for (let i = 0; i < 110; i++) writeOnWall(service, "emma", `Реклама ${i}`);
  const [by, whom] = [idOfPerson(service, "anna"), idOfPerson(service, "emma")];
  blocks(service.service).put({ id: `${by}/${whom}`, by, whom });
  const { page } = await open("anna", "/chat");
  await page
    .getByRole("button", { name: /^Стена/ })
    .last()
    .click();
  await expect(card(page, "Чай или кофе?")).toBeInViewport();

  await page
    .getByRole("button", { name: /^Стена Общая лента/ })
    .last()
    .click();
  await page.getByRole("button", { name: "Скрыть Стену" }).click();
  await expect(page.getByText("Выберите чат")).toBeVisible();
});

test("deletes an album whole, also when the page is closed within the time to undo", async ({ open }) => {
  const boris = await open("boris", "/chat");
  const { page } = boris;
  await openChannel(boris, "Двор");
  await scrollUpTo(page, "Снимки с музыкой");
  const remove = card(page, "Снимки с музыкой").getByRole("button", { name: "Удалить пост" });
  await remove.click();
  await expect(card(page, "Снимки с музыкой")).toHaveCount(0);
  await page.getByRole("button", { name: "Отменить" }).click();
  // The locator is looked up anew at each click, so it also finds the button of the post that came
  // back. This time the page closes before the time to undo is over.
  await remove.click();
  await page.close();

  const anna = await open("anna", "/chat");
  await openChannel(anna, "Двор");
  await scrollUpTo(anna.page, "Good morning 116");
  // The other album shows that this part of the feed is drawn; without it, the zero below could
  // just mean that nothing has loaded.
  await expect(card(anna.page, "Три снимка")).toHaveCount(1);
  await expect(feedOf(anna.page).getByText("Тёплый дождь")).toHaveCount(0);
});

test("gives back a half-written comment whose post is deleted", async ({ open }) => {
  const [anna, boris] = [await open("anna", "/chat"), await open("boris", "/chat")];
  await Promise.all([openChannel(anna, "Двор"), openChannel(boris, "Двор")]);
  await card(anna.page, "Кто съел пирог?").getByRole("button", { name: "Комментарии" }).click();
  const comments = anna.page.getByRole("dialog", { name: "Комментарии" });
  await comments.getByRole("textbox").fill("Это была не я");
  await card(boris.page, "Кто съел пирог?").getByRole("button", { name: "Удалить пост" }).click();
  await openChannel(boris, "Тихий двор"); // ends the time to undo
  await expect(comments).toHaveCount(0);
  await expect(anna.page.getByText("Это была не я")).toBeVisible();
});

test("shows a post again that a moderator had hidden", async ({ open }) => {
  const [boris, anna] = [await open("boris", "/wall"), await open("anna", "/wall")];
  const choose = async (entry: string) => {
    await card(boris.page, "Чай или кофе?").getByRole("button", { name: "Действия" }).click();
    await boris.page.getByRole("button", { name: entry }).click();
  };
  await expect(card(anna.page, "Чай или кофе?")).toBeVisible();
  await choose("Скрыть пост (админ)");
  // The moderator keeps the post, marked as hidden, while it vanishes for Anna without a reload.
  await expect(card(boris.page, "Чай или кофе?")).toContainText("скрыт");
  await expect(card(anna.page, "Чай или кофе?")).toHaveCount(0);
  await choose("Показать пост всем");
  await expect(card(anna.page, "Чай или кофе?")).toBeVisible();
});

test("hides an author from one's Wall, and brings their posts back", async ({ open }) => {
  const { page } = await open("anna", "/wall");
  const post = card(page, "Кто съел пирог?");
  await post.getByRole("button", { name: "Действия" }).click();
  await page.getByRole("button", { name: "Скрыть автора Emma Clarke" }).click();
  await expect(post).toHaveCount(0);
  await page
    .getByRole("button", { name: /^Стена Общая лента/ })
    .last()
    .click();
  await page.getByRole("button", { name: "Вернуть" }).click();
  await page.getByRole("button", { name: "Закрыть" }).click();
  await expect(post).toHaveCount(1);
});

test("shows the posts between those read before once one reads what is for adults", async ({ open }) => {
  const { page } = await open("anna", "/wall");
  await scrollUpTo(page, "Good morning 47");
  // Number 48 would stand next to 47, which is on screen now, so its absence isn't a matter of
  // loading.
  await expect(card(page, "좋은 아침 48")).toHaveCount(0);
  await page.getByRole("link", { name: "Настройки" }).click();
  await page.getByRole("button", { name: /^Конфиденциальность/ }).click();
  await page.getByRole("switch", { name: "Показывать 18+" }).click();
  await page.getByRole("button", { name: "Мне есть 18, включить" }).click();
  await page.getByRole("button", { name: "Назад" }).click();
  await page.getByRole("link", { name: "Стена" }).click();
  // Reaching the post is the check itself: `scrollUpTo` fails if it never appears.
  await scrollUpTo(page, "좋은 아침 48");
});

test("has room on a phone for people with long names, and for the buttons beside them", async ({
  openPhone,
  service,
}) => {
  const name = "Константин Константинопольский-Задунайский";
  service.setProfile("emma", { username: name });
  const boris = await openPhone("boris", "/wall");
  const { page } = boris;
  await card(page, "Кто съел пирог?").getByRole("button", { name: "Действия" }).tap();
  await page.getByRole("button", { name: `Скрыть автора ${name}` }).tap();
  await page.getByRole("button", { name: /^Стена Общая лента/ }).tap();
  // A ratio of 1 asks for the whole button; by default a sliver of it would do.
  await expect(page.getByRole("button", { name: "Вернуть" })).toBeInViewport({ ratio: 1 });
  await page.getByRole("button", { name: "Закрыть" }).tap();

  await page.getByRole("link", { name: "Чаты" }).tap();
  await openChannel(boris, "Двор");
  await page.getByRole("button", { name: "Настройки" }).tap();
  await page.getByPlaceholder(/Добавить админа/).fill(name);
  await page.getByRole("button", { name, exact: true }).tap();
  const remove = page.getByRole("button", { name: `Убрать ${name}` });
  await expect(remove).toBeVisible();
  // The button's right edge must lie within the screen: at `x` 340 and a width of 40 it ends at
  // 380, short of the phone's 390.
  const { x, width } = (await remove.boundingBox())!;
  expect(x + width).toBeLessThan(page.viewportSize()!.width);
});

test("keeps what one reads in its place while others write, and counts what came", async ({ open }) => {
  const [anna, boris] = [await open("anna", "/chat"), await open("boris", "/chat")];
  await Promise.all([openChannel(anna, "Двор"), openChannel(boris, "Двор")]);
  await scrollUpTo(anna.page, "Good morning 110");
  const before = await settled(() => placeOf(anna.page, "Good morning 110"));
  for (const text of ["Новость", "И ещё одна"]) {
    await boris.page.getByPlaceholder("Написать в канал…").fill(text);
    await boris.page.getByRole("button", { name: "Опубликовать" }).click();
    await expect(card(boris.page, text)).toBeInViewport();
  }
  // Adding a poll and removing it changes the composer's height, after which Boris must still be
  // at the feed's end.
  await boris.page.getByRole("button", { name: "Прикрепить" }).click();
  await boris.page.getByRole("menuitem", { name: "Опрос" }).click();
  await boris.page.getByRole("button", { name: "Убрать опрос" }).click();
  // Two frames let the page lay itself out and draw. The check below for no button would otherwise
  // pass at once, before the page could have shown one.
  await boris.page.evaluate(
    () => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn))),
  );
  await expect(boris.page.getByRole("button", { name: /Вниз$/ })).toHaveCount(0);
  const jump = anna.page.getByRole("button", { name: "Пропущено постов: 2. Вниз" });
  await expect(jump).toBeVisible();
  expect(Math.abs((await placeOf(anna.page, "Good morning 110")) - before)).toBeLessThanOrEqual(1);
  await jump.click();
  await expect(card(anna.page, "И ещё одна")).toBeInViewport();
  await expect(jump).toHaveCount(0);
});

test("translates the Wall's foreign posts, the newest first, and shows the original on request", async ({
  open,
  service,
}) => {
  const anna = await open("anna", "/chat");
  // Translation is switched on in the store before the Wall is first opened, so the feed starts
  // out with it.
  service.service.store
    .collection<{ id: string; translate: boolean }>("wall-readers")
    .put({ id: anna.id, translate: true });
  await anna.page.getByRole("button", { name: "Стена" }).first().click();
  await scrollUpTo(anna.page, "Доброе утро 115");
  // Found by id, since the translation replaces the text by which `card` would look for it.
  const foreign = feedOf(anna.page).locator(`[data-post-id="${idOf(service, "wall", "Good morning 116")}"]`);
  await expect(foreign).toContainText("утро");
  await foreign.getByRole("button", { name: "перевод", exact: true }).click();
  await expect(foreign).toContainText("Good morning 116");
  await expect(card(anna.page, "Доброе утро 115").getByRole("button", { name: "перевод" })).toHaveCount(0);

  // Splitting `/messages/<id>/translate/` at the slashes gives an empty string, "messages" and
  // then the id, at index 2.
  const asked = service.requests("POST /messages/*/translate/").map(({ path }) => path.split("/")[2]);
  const wanted = ["Good morning 119", "좋은 아침 117", "Good morning 116"];
  const ids = wanted.map((text) => idOf(service, "wall", text));
  // Requests for other posts are left out, and the rest must match in order and number: asking for
  // 116 before 117, or twice for one post, fails.
  expect(asked.filter((id) => ids.includes(id!))).toEqual(ids);
});
