import { atMost } from "../scripts/patience.mjs";
import { composerOf, expect, openChat, type Person, type RunningService, test, write } from "./fixtures";

test.use({ state: "sample" });

/**
 * The client's next try may be this far away; other tabs wait 10 s before they send the messages of a closed page,
 * which the page that follows it may do.
 */
const SOON = { timeout: atMost(25_000) };

/** Takes the way to the service away, or gives it back; pages still load. */
function connect(service: RunningService, isConnected: boolean): void {
  for (let host = 0; host < 5; host++) service.host(host, { dead: !isConnected });
  if (!isConnected) service.cutSockets();
}

/** Those of the words that the chat shows, in its order and as often as they stand there. */
const shown = ({ page }: Person, words: readonly string[]): Promise<string[]> =>
  page
    .locator(".msg-row")
    .evaluateAll(
      (rows, wanted) => rows.flatMap((row) => wanted.filter((word) => row.textContent?.includes(word))),
      words,
    );

test("what one writes without a connection goes out by itself, in its order and once", async ({
  service,
  open,
  expectedErrors,
}) => {
  expectedErrors.push(/ERR_|WebSocket|502/);
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await Promise.all([openChat(anna, "Борис"), openChat(boris, "Анна")]);
  const words = ["метро один", "метро два", "метро три", "МЕТРО ТРИ", "метро четыре"];
  connect(service, false);
  for (const text of words.filter((word) => word !== "МЕТРО ТРИ")) await write(anna, text);
  await expect(composerOf(anna)).toHaveValue("");
  await expect.poll(() => shown(anna, words)).toEqual(words.filter((word) => word !== "МЕТРО ТРИ"));

  // one changes their mind about two of them
  const message = (text: string) => anna.page.getByText(text, { exact: true });
  await message("метро два").click({ button: "right" });
  await anna.page.getByRole("menuitem", { name: "Удалить", exact: true }).click();
  await message("метро три").click({ button: "right" });
  await anna.page.getByRole("menuitem", { name: "Редактировать" }).click();
  await write(anna, "МЕТРО ТРИ");
  await openChat(anna, "Мама");
  await anna.page.reload();
  connect(service, true);
  const left = ["метро один", "МЕТРО ТРИ", "метро четыре"];
  await expect.poll(() => shown(boris, words), SOON).toEqual(left);
  await openChat(anna, "Борис");
  await expect.poll(() => shown(anna, words)).toEqual(left);
});

test("a second tab sends nothing beside the first, and what the first leaves", async ({
  service,
  open,
  expectedErrors,
}) => {
  expectedErrors.push(/ERR_|WebSocket|502/);
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await Promise.all([openChat(anna, "Борис"), openChat(boris, "Анна")]);
  const second = await anna.page.context().newPage();
  await second.goto(anna.page.url());
  connect(service, false);
  await write(anna, "Кто-нибудь дома?");
  connect(service, true);
  const words = ["Кто-нибудь дома?", "Ау, мы тут"];
  await expect.poll(() => shown(boris, words)).toEqual(words.slice(0, 1));
  connect(service, false);
  await write(anna, "Ау, мы тут");
  await expect.poll(() => shown(anna, words)).toEqual(words);
  await anna.page.close();
  connect(service, true);
  await second.bringToFront();
  await expect.poll(() => shown(boris, words), SOON).toEqual(words);
});
