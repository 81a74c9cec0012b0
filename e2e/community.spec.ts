/*
 * Checks the scores people give each other, the levels drawn from them, the box of ideas and the
 * figures for administrators. Boris takes the administrator's part and Anna mostly the ordinary
 * member's, so a test often acts as one and reads the result on the other's page. Some pages are
 * opened early to see a change arrive live, others afterwards to see that it was kept. A failure
 * or a long name is set up in the service before the page that should meet it is opened.
 */
import { expect, openChat, type Person, test } from "./fixtures";

test.use({ state: "sample" });

const card = ({ page }: Person) => page.getByRole("dialog", { name: "Борис" });
/**
 * The name may belong to several buttons in the chat, so the first one in it is taken.
 */
const headerOf = ({ page }: Person, name: string) =>
  page.getByRole("region", { name }).getByRole("button", { name }).first();

test("people raise each other's score once, the staff give and take points with a reason", async ({
  open,
  openPhone,
}) => {
  // Opened before the score is raised, so his notice and the new number have to reach a page that
  // is already showing.
  const boris = await open("boris", "/profile");
  const anna = await open("anna");
  await openChat(anna, "Борис");
  await headerOf(anna, "Борис").click();
  await expect(card(anna).getByText("75", { exact: true })).toBeVisible();
  await expect(card(anna).getByText("Душа компании")).toBeVisible();
  // Waiting for the notice begins together with the click; begun afterwards, it might miss it. The
  // double click tries to raise the score twice, yet 75 becomes 76 and not 77.
  await Promise.all([
    // it stays for three seconds, which a busy machine may need for the clicks
    expect(boris.page.getByText("Анна поднял(а) ваш вайб")).toBeVisible(),
    card(anna).getByRole("button", { name: "Поднять вайб +1" }).dblclick(),
  ]);
  await expect(card(anna).getByText("Вы подняли вайб")).toBeVisible();
  await expect(card(anna).getByText("76", { exact: true })).toBeVisible();
  await expect(boris.page.getByText("76", { exact: true })).toBeVisible();

  await boris.page.getByRole("button", { name: "Кто поднимал вайб и за что" }).click();
  await expect(boris.page.getByText("+74")).toBeVisible();

  // Resolving against the current address keeps the test's host and replaces the path.
  await boris.page.goto(new URL("/chat", boris.page.url()).href);
  await openChat(boris, "Анна");
  await headerOf(boris, "Анна").click();
  await boris.page.getByRole("button", { name: "Начислить или снять вайб" }).click();
  const dialog = boris.page.getByRole("dialog", { name: "Вайб: начислить или снять" });
  await dialog.getByRole("button", { name: /Спам в общих чатах/ }).click();
  await dialog.getByPlaceholder("Баллы, ±").fill("-3");
  // The sign chooses the wording: -3 in the field gives a button that takes 3 away.
  await dialog.getByRole("button", { name: "Снять 3" }).click();
  await expect(boris.page.getByText(/Анна: вайб -3 — уже/)).toBeVisible();

  const phone = await openPhone("anna", "/profile/vibe");
  // The history writes a true minus sign, unlike the hyphen typed into the field and shown in the
  // notice, so the two strings aren't interchangeable.
  await expect(phone.page.getByText("−3")).toBeVisible();
  await expect(phone.page.getByText("Снятие баллов командой OVK")).toBeVisible();
});

test("administrators change the levels, and every score shows them at once", async ({ open }) => {
  const { page } = await open("boris", "/profile/vibe-levels");
  await expect(page.getByText("Следующий — «Огонёк» с 30")).toBeVisible();
  await page.getByRole("button", { name: "Добавить уровень" }).click();
  // The added level is the last row at this moment, so last() finds its empty name.
  await page.getByPlaceholder("Название, например «Бронза»").last().fill("Вселенная");
  // the row moves up in the list and keeps the focus
  await page.getByRole("spinbutton").last().fill("70");
  // Looked up by focus, because after the move last() may name a different row.
  await expect(page.locator(":focus")).toHaveValue("70");
  await page.getByRole("button", { name: "Готово" }).click();
  await expect(page.getByText("Уровни сохранены")).toBeVisible();
  // A fresh load takes the levels from the service and not from the form. Boris has 75 in the
  // sample, as the test before shows, so a level that starts at 70 covers him.
  await page.goto(new URL("/profile", page.url()).href);
  await expect(page.getByText("Вселенная")).toBeVisible();
});

test("ideas are suggested, voted for, written down and carried out", async ({
  open,
  openPhone,
  service,
  expectedErrors,
}) => {
  const anna = await openPhone("anna", "/profile/ideas?tab=word");
  const { page } = anna;
  await expect(page.getByRole("tab", { name: "Топ" })).toHaveAttribute("aria-selected", "true");
  // The locator is evaluated anew at each use, so the checks below also need the idea to stay
  // first after the vote.
  const first = page.getByRole("button", { name: /^Нравится/ }).first();
  // Read before the click, as the number to compare with; a label with words in it would give NaN.
  const likes = Number(await first.textContent());
  await first.click();
  await expect(page.getByText("+5 к вайбометру").last()).toBeVisible();
  await expect(first).toHaveText(String(likes + 1));
  // A disabled button is what keeps the same person from voting again.
  await expect(first).toBeDisabled();

  await page.getByRole("tab", { name: "Бездна" }).click();
  await expect(page.getByText(/велосипедные маршруты/)).toBeVisible();
  await expect(page.getByText(/буквы покрупнее/)).toBeVisible({ timeout: 30_000 });

  await page.getByRole("button", { name: "Играть" }).first().click();
  // Position and length, both below ten seconds, for example "0:00 / 0:04". The anchors keep
  // longer texts out.
  await expect(page.getByText(/^0:0\d \/ 0:0\d$/).first()).toBeVisible();

  await page.getByPlaceholder(/Что добавить/).fill("Светофор для очереди в ванную");
  // The idea is not typed again after the reload, so what gets sent is the kept draft. Once it is
  // sent, the field has to be empty.
  await page.reload();
  await page.getByRole("button", { name: "Предложить" }).click();
  await expect(page.getByText("Идея в ящике — спасибо!")).toBeVisible();
  await expect(page.getByText("Светофор для очереди в ванную")).toBeVisible();
  await expect(page.getByPlaceholder(/Что добавить/)).toHaveValue("");

  expectedErrors.push(/status of 500 .*\/ideas\//);
  // Set before Boris opens the page, so his first load fails and offers "Повторить", which then
  // has to bring the list.
  service.fail("GET /ideas/", 500);
  const boris = await open("boris", "/profile/ideas");
  await boris.page.getByRole("button", { name: "Повторить" }).click();
  await boris.page.getByRole("button", { name: /^Показать ещё/ }).click();
  // The number in the label is what is still left after one more portion was shown.
  await expect(boris.page.getByText("Показать ещё (6)")).toBeVisible();
  await boris.page.getByRole("button", { name: "Реализовано", exact: true }).first().click();
  await expect(boris.page.getByText("Отмечено: реализовано")).toBeVisible();
  await expect(boris.page.getByRole("button", { name: "Пожаловаться" })).toHaveCount(0);
});

test("administrators see figures that are true, others only that they aren't", async ({
  open,
  openPhone,
  service,
  expectedErrors,
}) => {
  expectedErrors.push(/status of 403/);
  const { page } = await open("boris", "/monitoring");
  // Checked while Boris is the one person who has been opened; the sessions below come later so as
  // not to disturb the figure.
  await expect(page.getByText("Сейчас в сети · 1")).toBeVisible();
  await expect(page.locator("canvas")).toHaveCount(8);
  await page.getByRole("radio", { name: "7 дней" }).click();
  await expect(page.getByText(/шаг 1 ч/)).toBeVisible();
  await page.getByRole("img", { name: "Онлайн", exact: true }).hover();
  await expect(page.getByText(/^в среднем[\d.,]+$/)).toBeVisible();

  // The long name is given before the phone loads the page, to see whether it pushes the score out
  // of its row.
  service.setProfile("lena", { username: "Елена Константинопольская-Заозёрская" });
  const phone = await openPhone("boris", "/monitoring");
  const row = phone.page.getByRole("button", { name: /Заозёрская/ });
  const [name, score] = await Promise.all([
    row.getByText(/Заозёрская/).boundingBox(),
    row.getByText("312").boundingBox(),
  ]);
  // Compares edges: a name at 60 that is 200 wide ends at 260, and the score has to begin beyond
  // that. An element that isn't shown has no box, and reading it throws.
  expect(name!.x + name!.width).toBeLessThan(score!.x);
  expect(score!.x + score!.width).toBeLessThan(390);

  const anna = await open("anna", "/monitoring");
  await expect(anna.page.getByText("Раздел только для администраторов.")).toBeVisible();
  // Being hidden is also true of an element that doesn't exist yet, so this follows the notice,
  // which shows that the page has settled.
  await expect(anna.page.getByText("Пользователей")).toBeHidden();
});
