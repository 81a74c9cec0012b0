/*
 * Checks when a message's effect is drawn over the chat and when it must not be. The tests send
 * through one person's page and count the `[data-effect]` layers on the pages, where a layer that
 * comes and goes again has flown and ended. A count of zero also holds before anything has
 * arrived, so each such check first waits for another sign, such as the message's text.
 */
import { composerOf, expect, openChat, type Person, setVisible, test } from "./fixtures";
import { hold } from "./touch";

test.use({ state: "sample" });

const layer = ({ page }: Person) => page.locator("[data-effect]");

test("what one sends flies over both screens, what one does over the other's, each once", async ({
  open,
  openPhone,
}) => {
  const [anna, boris] = await Promise.all([open("anna"), openPhone("boris")]);
  await openChat(anna, "Борис");
  await openChat(boris, "Анна");
  await composerOf(anna).fill("Лови 🍓");
  await anna.page.getByRole("button", { name: "Отправить" }).click({ button: "right" });
  await anna.page.getByRole("menuitem", { name: /^Ливень/ }).click();
  const copies = (person: Person) => layer(person).locator("[data-copy]");
  // Both pages are watched at once: the layer goes away by itself, so looking at one after the
  // other could miss the second.
  await Promise.all([anna, boris].map((person) => expect(copies(person)).toHaveCount(24)));
  await Promise.all([anna, boris].map((person) => expect(layer(person)).toHaveCount(0)));

  const act = boris.page.getByRole("menuitem", { name: "Действие…" });
  const room = boris.page.getByRole("region", { name: "Анна" });
  await hold(room.getByText("Лови"), act);
  await act.click();
  await boris.page.getByRole("button", { name: "Подмигнуть" }).click();
  await expect(layer(anna)).toContainText("Вам подмигивает Борис");
  await expect(layer(boris)).toHaveCount(0);
  await expect(layer(anna)).toHaveCount(0);

  // After loading anew the chat still tells of the wink, but the wink doesn't play again.
  await boris.page.reload();
  await openChat(boris, "Анна");
  await expect(room.getByText("Вы подмигиваете Анна")).toBeVisible();
  await expect(layer(boris)).toHaveCount(0);
});

test("what comes while the page lies behind others flies when one returns to it", async ({ open }) => {
  const [anna, boris] = await Promise.all([open("anna"), open("boris")]);
  await openChat(anna, "Борис");
  await openChat(boris, "Анна");
  await setVisible(boris.page, false);
  await composerOf(anna).fill("Эй!");
  await anna.page.getByRole("button", { name: "Отправить" }).click({ button: "right" });
  await anna.page.getByRole("menuitem", { name: /^Скример/ }).click();
  await expect(boris.page.getByRole("region", { name: "Анна" }).getByText("Эй!")).toBeVisible();
  await expect(layer(boris)).toHaveCount(0);
  await setVisible(boris.page, true);
  // One layer, then none: what was held back plays once the page is visible, and then ends.
  await expect(layer(boris)).toHaveCount(1);
  await expect(layer(boris)).toHaveCount(0);
});

test("nothing flies from somebody who is blocked, however late the page learns of it", async ({
  open,
  service,
  expectedErrors,
}) => {
  expectedErrors.push(/favicon/); // the page beside the client has none
  const boris = await open("boris");
  await openChat(boris, "Анна");
  await composerOf(boris).fill("Лови 🍓");
  await boris.page.getByRole("button", { name: "Отправить" }).click({ button: "right" });
  await boris.page.getByRole("menuitem", { name: /^Ливень/ }).click();
  const answers = () => service.requests("POST /messages/").map(({ status }) => status);
  // The message must be accepted before the block below is made, so that it is in the chat when
  // Anna opens it.
  await expect.poll(answers).toEqual([201]);
  await fetch(`${service.origins[0]}/api/blocks/`, {
    method: "POST",
    headers: { authorization: `Bearer ${service.signIn("anna").access}`, "content-type": "application/json" },
    body: JSON.stringify({ profile_id: boris.id }),
  });

  // Anna's page has to draw the chat while the list of blocks is still on its way; `release` lets
  // the answer through later.
  service.hold("GET /blocks/", "answer");
  const anna = await open("anna", "/delete-account"); // a page beside the client
  // An init script takes effect from the next load on, so it is added on this page and the `goto`
  // below starts the client with the longer wait.
  await anna.page.addInitScript(() => {
    const wait = window.setTimeout;
    // the client waits five seconds for the list: too short for a crowded machine to open a chat
    const waitLonger = (act: () => void, ms?: number) => wait(act, ms === 5000 ? 60_000 : ms);
    window.setTimeout = waitLonger as typeof window.setTimeout;
  });
  await anna.page.goto(new URL("/chat", anna.page.url()).href);
  await openChat(anna, "Борис");
  await service.whenHeld("GET /blocks/");
  const message = anna.page.getByRole("region", { name: "Борис" }).getByText("Лови");
  await expect(message).toBeVisible();
  service.release();
  await expect(message).toHaveCount(0);
  // As the effect never flew, the page must not have reported it as seen either.
  expect(service.requests("POST /messages/effects_seen/")).toEqual([]);
  await expect(layer(anna)).toHaveCount(0);
});
