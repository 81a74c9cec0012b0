import { findChromium } from "../scripts/chromium.mjs";
import { expect, openChat, type Person, test } from "./fixtures";

test.use({
  state: "sample",
  launchOptions: {
    executablePath: findChromium(),
    args: [
      "--use-fake-device-for-media-stream",
      "--use-fake-ui-for-media-stream",
      "--autoplay-policy=no-user-gesture-required",
    ],
  },
});

const callOf = ({ page }: Person) => page.getByRole("dialog", { name: "Звонок" });
const press = (person: Person, name: string | RegExp) =>
  callOf(person).getByRole("button", { name, exact: true }).click();

test("one calls, the other answers, and both hear each other", async ({ open }) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await openChat(anna, "Борис");
  await anna.page.getByRole("button", { name: "Позвонить" }).click();
  await expect(callOf(anna)).toContainText("Вызов…");
  await expect(callOf(boris)).toContainText("Входящий звонок");
  await press(boris, "Принять");
  for (const person of [anna, boris]) await expect(callOf(person)).toContainText(/\d\d:\d\d/);

  await press(anna, "Свернуть звонок");
  const folded = anna.page.getByRole("region", { name: "Звонок" });
  await folded.getByRole("button", { name: "Завершить" }).click();
  await expect(folded).toHaveCount(0);
  await expect(callOf(boris)).toHaveCount(0);
});
