/*
 * Opens two or more signed-in sessions against one service, acts in one of them and waits for the
 * effect in another: a message, an unread count, an alert, a pin, a group. Control goes from the
 * fixtures that open people, through helpers that write or click, to locators on the other page,
 * which Playwright looks up again until they match. Values that aren't locators, such as alerts,
 * sounds and sockets, are mostly polled. Order matters throughout: alerts are listened for before
 * the message is written, and a connection is cut before the message it should miss.
 */
import { hearAlerts } from "./alerts";
import {
  composerOf,
  expect,
  openChat,
  type Person,
  rowOf,
  rowsOf,
  setVisible,
  test,
  write,
} from "./fixtures";
import { hold } from "./touch";

test.use({ state: "sample" });

/**
 * The name has to match in full, so a short label such as "Да" can't hit a longer one that
 * contains it.
 */
const press = ({ page }: Person, name: string): Promise<void> =>
  page.getByRole("button", { name, exact: true }).click();

/** With the mouse: the row's menu, and one item of it after the other. */
async function choose(person: Person, row: string, ...items: string[]): Promise<void> {
  // A later item may exist just after the one before it was clicked, as with "Выключить
  // уведомления" and then "Навсегда", so the clicks are awaited in turn.
  await rowOf(person, row).click({ button: "right" });
  for (const name of items) await person.page.getByRole("menuitem", { name }).click();
}

test("what one writes the other reads at once, also after a cut", async ({
  service,
  open,
  expectedErrors,
}) => {
  // Covers both kinds of noise this test makes: the broken socket and the requests that fail while
  // the page is offline.
  expectedErrors.push(/WebSocket|ERR_INTERNET_DISCONNECTED/);
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await openChat(anna, "Борис");
  await openChat(boris, "Анна");
  const read = (text: string) => boris.page.getByRole("main").getByText(text);

  await write(anna, "Беру седло");
  // A count of one, unlike mere visibility, also fails when the message is shown twice.
  await expect(read("Беру седло")).toHaveCount(1);

  // Offline comes before the cut. The other way round, the page could connect again at once and
  // get the next message live.
  await boris.page.context().setOffline(true);
  service.cutSockets("boris");
  await write(anna, "И звонок к нему");
  await expect(anna.page.getByRole("main").getByText("И звонок к нему")).toHaveCount(1);
  await boris.page.context().setOffline(false);
  await expect(read("И звонок к нему")).toHaveCount(1);
  // Catching up after the cut must not add a second copy of what had already arrived.
  await expect(read("Беру седло")).toHaveCount(1);
});

test("five quick messages raise the chat, count and are told of once each, until they are read", async ({
  open,
  openPhone,
}) => {
  const [anna, boris] = await Promise.all([open("anna"), openPhone("boris")]);
  const ears = await hearAlerts(boris.page);
  // An array is matched in order, and other rows may stand between. Here Анна is below Дача; the
  // same check after the messages wants her above it.
  await expect(rowsOf(boris)).toContainText(["Дача", "Анна", "Проект"]);
  await openChat(anna, "Борис");
  const words = ["Раз", "Два", "Три", "Четыре", "Пять"];
  for (const word of words) await write(anna, word);
  // The row's text runs together without a gap: the last message "Пять", then the unread count 5.
  await expect(rowOf(boris, "Анна")).toContainText(/Пять5$/);
  await expect(rowsOf(boris)).toContainText(["Анна", "Дача", "Проект"]);
  // The whole list is compared, so a missing, doubled or reordered alert fails.
  await expect.poll(ears.alerts).toEqual(words.map((body) => ({ title: "Анна", body })));
  // those that come at once make one sound
  await expect.poll(ears.sounds).toBeGreaterThan(0);

  const readMark = rowOf(anna, "Борис").locator(".lucide-check-check");
  await expect(readMark).toHaveCount(0);
  // The chat is opened through the alert and not through its row, so this also checks where the
  // alert leads. Opening it is what turns on Anna's read mark, which was absent a moment before.
  await ears.clickLast();
  const pane = boris.page.getByRole("region", { name: "Анна" });
  for (const word of words) await expect(pane.getByText(word, { exact: true })).toHaveCount(1);
  await expect(readMark).toBeVisible();
  await press(boris, "Назад");
  // With nothing after "Пять" the count is gone from the row.
  await expect(rowOf(boris, "Анна")).toContainText(/Пять$/);
});

test("a device that wakes shows what came while it slept", async ({ service, open, expectedErrors }) => {
  expectedErrors.push(/WebSocket/);
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await openChat(anna, "Борис");
  // The connection has to exist before it can be cut; without this wait the cut could come too
  // early and change nothing.
  await expect.poll(() => service.sockets("boris")).toHaveLength(1);
  await setVisible(boris.page, false);
  service.cutSockets("boris");
  await write(anna, "Спишь?");
  await write(anna, "Спи");
  await expect(rowOf(anna, "Борис")).toContainText("Вы: Спи");
  // Puts the page's clock ten minutes ahead (600_000 ms) while it is still hidden, so on waking it
  // finds that time has passed.
  await boris.page.clock.setSystemTime(Date.now() + 600_000);
  await setVisible(boris.page, true);
  // Ends in the newer message and the count 2, so the first one was fetched as well.
  await expect(rowOf(boris, "Анна")).toContainText(/Спи2$/);
});

test("an open chat shows at once what came while the device slept, though its connection is dead", async ({
  service,
  open,
  expectedErrors,
}) => {
  expectedErrors.push(/WebSocket/);
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await openChat(anna, "Борис");
  await expect.poll(() => service.sockets("boris")).toHaveLength(1);
  // what would bring it later: the question that a chat asks each half a minute, and another connection
  await boris.page.evaluate(() => {
    // The original is kept first, because the replacement calls it. A delay of exactly 30_000 ms
    // becomes an hour, while others pass unchanged: 200 stays 200.
    const wait = window.setTimeout;
    const waitLonger = (act: () => void, ms?: number) => wait(act, ms === 30_000 ? 3_600_000 : ms);
    window.setTimeout = waitLonger as typeof window.setTimeout;
  });
  // Opened after the timer was replaced, so that the half-minute question this chat sets up is
  // already put off.
  await openChat(boris, "Анна");
  await setVisible(boris.page, false);
  // Both steps come before Anna writes. Later, the message could still arrive over a working
  // connection and waking would prove nothing.
  service.freezeSockets("boris");
  service.refuseSockets("boris");
  await write(anna, "Спишь?");
  // Waits for the message's request to reach the service, so that the page doesn't wake before
  // there is something to find.
  await expect.poll(() => service.requests("POST /messages/")).toHaveLength(1);
  await setVisible(boris.page, true);
  await expect(boris.page.getByRole("main").getByText("Спишь?")).toBeVisible();
});

test("whoever types or comes online is seen", async ({ open, openPhone }) => {
  const boris = await open("boris");
  await openChat(boris, "Анна");
  const header = boris.page.getByRole("region", { name: "Анна" }).locator("header");
  // Exact, because "не в сети" contains "в сети" too.
  const online = header.getByText("в сети", { exact: true });
  await expect(header).toContainText(/в сети .*назад|не в сети/);
  const anna = await openPhone("anna");
  await expect(online).toBeVisible();

  await openChat(anna, "Борис");
  // Filled but not sent: the draft alone makes the dots appear in Boris's list, and emptying the
  // field takes them away.
  await composerOf(anna).fill("Ну");
  await expect(rowOf(boris, "Анна")).toContainText("…");
  await composerOf(anna).fill("");
  await expect(rowOf(boris, "Анна")).not.toContainText("…");
  // Closing the context ends the phone's whole session, not just one view of it.
  await anna.page.context().close();
  await expect(online).toHaveCount(0);
});

test("a person's devices agree on what is pinned, muted and read", async ({ open, openPhone }) => {
  const [desk, phone] = await Promise.all([open("boris"), openPhone("boris")]);
  await choose(desk, "Тимур", "Закрепить");
  // Counted from zero, this is the second row. Pinning puts Тимур there, and unpinning gives the
  // place back to Дача.
  await expect(rowsOf(phone).nth(1)).toContainText("Тимур");
  await choose(desk, "Тимур", "Открепить");
  await expect(rowsOf(phone).nth(1)).toContainText("Дача");

  await choose(desk, "Дача 🌿", "Выключить уведомления", "Навсегда");
  const row = rowOf(phone, "Дача 🌿");
  await expect(row.getByRole("img", { name: "Без уведомлений" })).toBeVisible();
  // The last message ends in a question mark and 2 is the unread count, so a muted chat still
  // counts. Once the desk has opened it, the phone's row ends at the question mark.
  await expect(row).toContainText(/\?2$/);
  await openChat(desk, "Дача 🌿");
  await expect(row).toContainText(/\?$/);
});

test("nobody is disturbed by a muted chat or the one they look at", async ({ open }) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  const ears = await hearAlerts(boris.page);
  await choose(boris, "Анна", "Выключить уведомления", "На 1 час");
  await openChat(anna, "Борис");
  await write(anna, "Тихо");
  // Shows that the muted message has arrived before the sound is turned on again, so its missing
  // alert isn't just a late one.
  await expect(rowOf(boris, "Анна")).toContainText(/Тихо1$/);
  await choose(boris, "Анна", "Включить уведомления");
  await expect(boris.page.getByText("Уведомления включены")).toBeVisible();
  await write(anna, "Громко");
  // The list holds this one alert and nothing for "Тихо".
  await expect.poll(ears.alerts).toEqual([{ title: "Анна", body: "Громко" }]);
  await openChat(boris, "Анна");
  await write(anna, "Рядом");
  await expect(boris.page.getByRole("main").getByText("Рядом")).toBeVisible();
  // Read once and not polled, since the number should stay as it was. The message is already on
  // the screen by then.
  expect(await ears.alerts()).toHaveLength(1);
});

test("messages go on sounding after the computer's clock was set back", async ({ open }) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  const ears = await hearAlerts(boris.page);
  await openChat(anna, "Борис");
  // Writes another message at each attempt of the poll, because messages that come close together
  // share a sound and a single one may add none.
  const soundsAfterAnother = async () => {
    await write(anna, "Ау");
    return ears.sounds();
  };
  await expect.poll(soundsAfterAnother).toBeGreaterThan(0);
  // The real function is taken out before it is replaced, or the new one would call itself. The
  // page's time then runs three hours behind.
  await boris.page.evaluate(() => {
    const { now } = Date;
    Date.now = () => now() - 3 * 3_600_000;
  });
  const before = await ears.sounds();
  await expect.poll(soundsAfterAnother).toBeGreaterThan(before);
});

test("several tabs tell of a message once, and not at all while one of them shows it", async ({ open }) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  // A page in the same context shares cookies and storage with the first, as a second tab of one
  // browser does. The copy keeps Boris's other fields and swaps the page.
  const other = { ...boris, page: await boris.page.context().newPage() };
  await other.page.goto(boris.page.url());
  const ears = [await hearAlerts(boris.page), await hearAlerts(other.page)];
  // Joins the alerts of both tabs, so a message told of twice would give "Раз" twice.
  const heard = async () =>
    (await Promise.all(ears.map(({ alerts }) => alerts()))).flat().map(({ body }) => body);
  await openChat(anna, "Борис");
  await write(anna, "Раз");
  await expect.poll(heard).toEqual(["Раз"]);
  await openChat(other, "Анна");
  await write(anna, "Два");
  // "Два" must have arrived while the other tab still shows Анна. If that tab moved on sooner, an
  // alert for it would be right.
  await expect(rowOf(boris, "Анна")).toContainText("Два");
  await openChat(other, "Тимур");
  await write(anna, "Три");
  // The joined list is ordered by tab and not by time, hence the sort before comparing. "Два" is
  // missing because one tab was showing it.
  await expect.poll(async () => (await heard()).sort()).toEqual(["Раз", "Три"]);
});

test("a message is heard of on every screen, and what one tab does the other shows", async ({
  service,
  open,
}) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  const ears = await hearAlerts(boris.page);
  // Leaves the chats, so the alert has to come on another screen and its click has to lead back.
  await boris.page.getByRole("link", { name: "Музыка" }).click();
  await openChat(anna, "Борис");
  await write(anna, "Слышишь?");
  await expect.poll(ears.alerts).toEqual([{ title: "Анна", body: "Слышишь?" }]);
  await ears.clickLast();
  await expect(boris.page.getByRole("main").getByText("Слышишь?")).toBeVisible();

  const other = { ...boris, page: await boris.page.context().newPage() };
  await other.page.goto(new URL("/music", boris.page.url()).href);
  // Both tabs must be connected before the first one writes, otherwise the second might simply
  // load the message with the page.
  await expect.poll(() => service.sockets("boris")).toHaveLength(2);
  await other.page.getByRole("link", { name: "Чаты" }).click();
  await write(boris, "Ещё бы");
  await expect(rowOf(other, "Анна")).toContainText(/Ещё бы$/);
  await choose(boris, "Тимур", "Выключить уведомления", "Навсегда");
  await expect(rowOf(other, "Тимур").getByRole("img", { name: "Без уведомлений" })).toBeVisible();
});

test("a group comes to everybody, is left by one and deleted by its maker", async ({ open, openPhone }) => {
  const [anna, boris] = await Promise.all([open("anna"), openPhone("boris")]);
  const group = "Пикник";
  await press(anna, "Новый чат");
  const dialog = anna.page.getByRole("dialog");
  await dialog.getByRole("tab", { name: "Группа" }).click();
  for (const name of ["Борис", "Мама"]) await dialog.getByRole("button", { name }).click();
  await dialog.getByLabel("Название группы").fill(group);
  // The label counts the two people chosen, without the maker.
  await press(anna, "Создать группу (2)");
  await write(anna, "Кто с нами?");
  await expect(rowOf(boris, group)).toContainText(/Кто с нами\?1$/);

  // On the phone the row's menu comes by holding it, where choose uses the right mouse button.
  await hold(rowOf(boris, group), boris.page.getByRole("menu"));
  await boris.page.getByRole("menuitem", { name: "Выйти из группы" }).click();
  await press(boris, "Выйти из группы");
  await expect(rowOf(boris, group)).toHaveCount(0);
  const phone = await openPhone("anna");
  await openChat(phone, group);
  // Three were in the group, Anna and the two she picked; with Boris gone two remain. A second
  // session of Anna's reads it.
  await expect(phone.page.getByText("2 участника")).toBeVisible();

  await choose(anna, group, "Удалить чат");
  await press(anna, "Да");
  await press(anna, "Удалить навсегда");
  await expect(rowOf(anna, group)).toHaveCount(0);
  await expect(anna.page.getByText("Выберите чат")).toBeVisible();
});

test("a new channel is found by its name, and keeps what was typed when the name is taken", async ({
  open,
  expectedErrors,
}) => {
  expectedErrors.push(/400/);
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await press(anna, "Новый чат");
  const dialog = anna.page.getByRole("dialog");
  await dialog.getByRole("tab", { name: "Канал" }).click();
  await dialog.getByLabel("Название канала").fill("Велосипеды");
  // This name is already in use in the sample, so the first attempt is refused with the 400
  // expected above.
  await dialog.getByLabel("@username (необязательно)").fill("walks");
  await press(anna, "Создать канал");
  await expect(anna.page.getByText("Это имя канала уже занято")).toBeVisible();
  // Just the username is typed again. The title isn't, and Boris still finds the channel by it, so
  // the refusal left it in the form.
  await dialog.getByLabel("@username (необязательно)").fill("bikes");
  await press(anna, "Создать канал");
  await anna.page.getByPlaceholder("Написать в канал…").fill("Первый пост");
  await press(anna, "Опубликовать");

  await press(boris, "Новый чат");
  await boris.page.getByLabel("Ник человека или название канала").fill("@bikes");
  await boris.page.getByRole("button", { name: "Велосипеды" }).click();
  await expect(boris.page.getByRole("main").getByText("Первый пост")).toBeVisible();
});
