import type { Page } from "@playwright/test";
import readQr from "jsqr";
import { composerOf, expect, openChat, type Person, test, write } from "./fixtures";

test.use({ state: "sample" });

/** What a phone's camera would read off the screen. */
async function scan(page: Page): Promise<string | undefined> {
  const picture = await page.getByRole("img", { name: "QR для переноса" }).locator("..").screenshot();
  const { pixels, width, height } = await page.evaluate(async (png) => {
    const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${png}`)).blob());
    const pen = new OffscreenCanvas(image.width, image.height).getContext("2d")!;
    pen.drawImage(image, 0, 0);
    const { data, width, height } = pen.getImageData(0, 0, image.width, image.height);
    return { pixels: [...data], width, height };
  }, picture.toString("base64"));
  return readQr(Uint8ClampedArray.from(pixels), width, height)?.data;
}

const secretChat = ({ page }: Person) => page.getByRole("button", { name: /^Секретный чат Борис/ });
const digitsOn = (page: Page) => page.locator("main .figures");

test("the keys of secret chats come to a new device by its picture, and only sealed", async ({
  service,
  open,
  expectedErrors,
}) => {
  expectedErrors.push(/status of (404|500)/);
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await openChat(anna, "Борис");
  await anna.page.getByRole("button", { name: "Меню чата" }).click();
  await anna.page.getByRole("menuitem", { name: "Секретный чат" }).click();
  await anna.page.getByRole("button", { name: "Понятно, создать секретный чат" }).click();
  await boris.page.getByText("Приглашение в секретный чат").click();
  await boris.page.getByRole("button", { name: "Принять на этом устройстве" }).click();
  await expect(composerOf(anna)).toBeVisible();
  await write(anna, "Ключ под ковриком");

  // nobody sends anything: the time runs out, and another try has other digits
  const phone = await open("anna", "/chat", "anna-phone");
  await secretChat(phone).click();
  await phone.page.getByRole("button", { name: "Получить ключ с того устройства" }).click();
  await expect(digitsOn(phone.page)).toHaveCount(2);
  const old = await digitsOn(phone.page).allInnerTexts();
  await phone.page.clock.setSystemTime(Date.now() + 10 * 60_000);
  await expect(phone.page.getByText("Сеанс истёк: ключи не пришли за 10 минут.")).toBeVisible();
  await phone.page.clock.setSystemTime(Date.now());
  // somebody has put a key of theirs in the session's place
  const look = "GET /secret-transfer/*/blob/";
  service.fail(look, 200, { ready: true, blob: "AAAA", old_pub: "AAAA", pub: "AAAA" });
  await phone.page.getByRole("button", { name: "Начать заново" }).click();
  await expect(
    phone.page.getByRole("main").getByText("Ключ сеанса не совпадает — перенос отменён"),
  ).toBeVisible();
  // a server in trouble ends nothing
  service.fail(look, 500);
  await phone.page.getByRole("button", { name: "Начать заново" }).click();
  await expect(digitsOn(phone.page)).toHaveCount(2);
  const [, digits] = await digitsOn(phone.page).allInnerTexts();
  expect(old).not.toContain(digits);

  const link = new URL((await scan(phone.page))!);
  expect(link.pathname).toMatch(/^\/kt\//);
  const { page } = anna;
  // a damaged link is no match, and ends nothing
  await page.goto(new URL(`${link.pathname}#%E0%A4%A`, page.url()).href);
  await expect(page.getByText("Ключ в QR не совпадает с сеансом — перенос отменён")).toBeVisible();
  await page.goto("about:blank"); // the same path with another key would load nothing
  await page.goto(new URL(link.pathname + link.hash, phone.page.url()).href);
  await expect(page.getByText("Ключ пришёл из QR — совпадение проверено автоматически.")).toBeVisible();
  await expect(digitsOn(page)).toHaveText(digits!);
  await page.getByRole("button", { name: "Совпадает — отправить ключи" }).click();
  await expect(page.getByText("Отправлено секретных чатов: 1.")).toBeVisible();

  await expect(phone.page.getByText("Перенесено секретных чатов: 1")).toBeVisible();
  await secretChat(phone).click();
  await expect(
    phone.page.getByRole("region", { name: "Борис" }).getByText("Ключ под ковриком"),
  ).toBeVisible();

  const [request] = service.requests("POST /secret-transfer/*/blob/");
  const { blob } = request!.body as { blob: string };
  expect(Buffer.from(blob, "base64").toString("latin1")).not.toMatch(/chatId|myPub/);
});
