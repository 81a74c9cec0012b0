/*
 * Checks that listeners of a station hear the same moment of the same track, and what happens when
 * they share, leave or stop one. For the timing, the page's audio element is made reachable and
 * its clock can be set wrong, while the measurement uses a clock that stays right. The difference
 * between two pages' start times then tells how far apart they are. The later flows follow a
 * shared link through a reload, and hold back the answer to a stop while another station starts.
 */
import { expect, type Person, test } from "./fixtures";

test.use({ state: "sample" });

declare global {
  var output: HTMLAudioElement;
}

/** Lets the test look at what sounds, in a page whose clock may be wrong. */
async function listenIn({ page }: Person, wrongByMs = 0): Promise<void> {
  // Init scripts run before the page's own on the next load, hence the reload below. The offset is
  // passed as an argument because the function can't see variables of the test.
  await page.addInitScript((wrongBy) => {
    globalThis.Audio = class extends Audio {
      constructor() {
        super();
        // Keeps the player built last, which is the one that the measurements read.
        globalThis.output = this;
      }
    };
    // The real function is taken out before Date is replaced, so the new one can add to it without
    // calling itself.
    const { now } = Date;
    globalThis.Date = class extends Date {
      constructor(...parts: []) {
        // Only a date made without arguments means "now" and gets the offset; one made from a
        // given time stays as it is.
        super(...(parts.length > 0 ? parts : ([now() + wrongBy] as unknown as [])));
      }
      static override now = () => now() + wrongBy;
    } as DateConstructor;
  }, wrongByMs);
  await page.reload();
}

/** When the sound that one hears now began, on this machine's own clock, in seconds. */
const startOf = ({ page }: Person) =>
  page.evaluate(() => (performance.timeOrigin + performance.now()) / 1000 - output.currentTime);

/** The bench measures it finely; here the machine may be crowded. */
const CLOSE_SECONDS = 1;
const apart = async (one: Person, other: Person) => {
  // Both are asked together, though the order doesn't matter: a start time stays the same while
  // the sound plays on. Starts at 975 and 975.4 are 0.4 seconds apart.
  const [first, second] = await Promise.all([startOf(one), startOf(other)]);
  return Math.abs(first - second);
};
const air = ({ page }: Person) => page.getByRole("main");
const titleOf = (person: Person) =>
  air(person).getByRole("region", { name: "Плеер" }).locator("[title]").first();

test("all listeners hear the same second, whatever their clocks say, and what the owner does", async ({
  open,
  openPhone,
  expectedErrors,
}) => {
  expectedErrors.push(/ERR_INTERNET_DISCONNECTED/, /status of 404 .*radio/);
  const boris = await open("boris", "/music");
  await listenIn(boris);
  await boris.page
    .getByRole("button", { name: /^Моя музыка/ })
    .first()
    .click();
  await boris.page.getByRole("button", { name: "Запустить эфир" }).click();
  await expect(boris.page.getByText("Эфир запущен")).toBeVisible();
  await expect(air(boris).getByRole("button", { name: "Вперемешку: выкл." })).toBeVisible();

  const anna = await openPhone("anna", "/music");
  // Her clock runs three minutes ahead. A player that trusted it would be far outside the one
  // second allowed.
  await listenIn(anna, 180_000);
  await anna.page.getByRole("button", { name: /Борис · ▶/ }).tap();
  await expect(air(anna).getByText("2 слушают")).toBeVisible();
  await expect(air(anna).getByRole("button", { name: "Пауза" }).first()).toBeVisible();
  await expect.poll(() => apart(boris, anna)).toBeLessThan(CLOSE_SECONDS);

  // silence is her own; the station goes on
  await air(anna).getByRole("button", { name: "Пауза" }).first().tap();
  await expect(air(anna).getByText("У вас без звука — эфир идёт")).toBeVisible();
  await air(anna).getByRole("button", { name: "Играть" }).first().tap();

  await anna.page.context().setOffline(true);
  // The title is remembered so that the skip is seen to have happened while she is offline.
  const before = await titleOf(boris).textContent();
  await boris.page.getByRole("button", { name: "Дальше" }).click();
  await expect(titleOf(boris)).not.toHaveText(before ?? "");
  await anna.page.waitForTimeout(1000);
  await anna.page.context().setOffline(false);
  // Both titles are read anew at each try, since his may move on to the next track meanwhile.
  await expect
    .poll(async () => (await titleOf(anna).textContent()) === (await titleOf(boris).textContent()))
    .toBe(true);
  await expect.poll(() => apart(boris, anna)).toBeLessThan(CLOSE_SECONDS);

  await boris.page.getByRole("button", { name: "Пауза", exact: true }).first().click();
  await boris.page.getByRole("button", { name: "Стоп" }).click();
  await boris.page.getByRole("button", { name: "Остановить" }).click();
  await expect(boris.page.getByText("Эфир остановлен")).toBeVisible();
  // listeners ask every 15 s
  await expect(anna.page.getByText("Эфир закончился")).toBeVisible({ timeout: 25_000 });
  await expect(anna.page.getByRole("region", { name: "Плеер" })).toHaveCount(0);
});

test("a station's link opens it once, and no more after one has left", async ({
  open,
  openPhone,
  service,
}) => {
  const anna = await open("anna", "/music");
  const { page } = anna;
  await page.getByRole("button", { name: /Городские прогулки · ▶/ }).click();
  await page.getByRole("button", { name: "Поделиться эфиром" }).click();
  await page.getByRole("dialog").getByRole("button", { name: "Борис", exact: true }).click();
  await expect(page.getByText("Отправлено: Борис")).toBeVisible();
  // The last message posted is the one with the link, read as the service received it.
  const { content } = service.requests("POST /messages/").at(-1)!.body as { content: string };
  expect(content).toMatch(/^Эфир «Дворами и переулками» https?:/);

  // The link is the last word of the message. Only its path is used, so he opens it at the address
  // his own phone uses.
  const boris = await openPhone("boris", new URL(content.split(" ").at(-1)!).pathname);
  const name = boris.page.getByRole("heading", { name: "Дворами и переулками" });
  await expect(name).toBeVisible();
  // a long name leaves the buttons beside it free
  const share = boris.page.getByRole("button", { name: "Поделиться эфиром" });
  const [left, right] = await Promise.all([name.boundingBox(), share.boundingBox()]);
  // The name's right edge may touch the button but not pass it: a name at 16 that is 200 wide
  // needs the button at 216 or further.
  expect(left!.x + left!.width).toBeLessThanOrEqual(right!.x);
  // The address loses the station once it is opened. That is why the reload after leaving shows
  // the music page and doesn't join again.
  await expect(boris.page).toHaveURL(/\/music$/);
  await boris.page.getByRole("button", { name: "Выйти из эфира" }).click();
  await expect(boris.page.getByRole("heading", { name: "Музыка" })).toBeVisible();
  await boris.page.reload();
  await expect(boris.page.getByText("Плейлисты собеседников")).toBeVisible();
  await expect(boris.page.getByRole("heading", { name: "Музыка" })).toBeVisible();
});

test("a station stopped by a slow answer leaves the one that is heard by then", async ({ open, service }) => {
  const { page } = await open("anna", "/music");
  await page
    .getByRole("button", { name: /^Моя музыка/ })
    .first()
    .click();
  await page.getByRole("button", { name: "Запустить эфир" }).click();
  await page.getByRole("button", { name: "От себя" }).click();
  // Keeps the stop from completing until the release below, which gives time to go and play
  // another station.
  service.hold("DELETE /radio/*/", "request");
  await page.getByRole("button", { name: "Стоп" }).click();
  await page.getByRole("button", { name: "Остановить" }).click();
  // The disabled button shows that the stop is under way before she leaves the page.
  await expect(page.getByRole("button", { name: "Стоп" })).toBeDisabled();
  await page.getByRole("button", { name: "Назад" }).click();
  await page.getByRole("button", { name: /Городские прогулки · ▶/ }).click();
  const playing = page.getByRole("region", { name: "Плеер" }).getByText("Дворами и переулками");
  await expect(playing).toBeVisible();
  service.release("DELETE /radio/*/");
  await expect(page.getByText("Эфир остановлен")).toBeVisible();
  // Looked at again after the late answer has been handled: it must end only the station it was
  // about, not the one playing now.
  await expect(playing).toBeVisible();
});
