/*
 * Follows one opening of a bot's page from the signed data to the message sent back with it, and
 * then looks the app up in the catalogue.
 */
import { expect, test } from "vitest";
import { meet } from "./chat-people";

test("a bot's page learns who opened it, and can prove it for a day", async () => {
  const [anna, boris] = await meet("anna", "boris");
  const bot = boris.id;
  // The empty title makes the catalogue fall back on the username, as checked at the end.
  boris.becomeBot({ webapp_url: "https://bot.example/", webapp_title: "" });
  const open = (fields = {}) => anna.call("POST", "/webapp/init/", { bot_id: bot, ...fields });
  const { url, init_data } = await open({ start_param: "x" });
  expect(url).toBe("https://bot.example/");
  expect(JSON.parse(new URLSearchParams(init_data).get("user")!)).toMatchObject({ username: "anna" });
  expect(await anna.refusal("POST", "/webapp/init/", { bot_id: bot, url: "https://other.example/" })).toBe(
    400,
  );
  expect(await anna.refusal("POST", "/webapp/init/", { bot_id: anna.id })).toBe(404);

  const send = (person: typeof anna, data: string) =>
    person.refusal("POST", "/webapp/data/", { bot_id: bot, init_data: data, data: "5" });
  // The data is genuine but was given to anna, so it proves nothing for boris.
  expect(await send(boris, init_data)).toBe(403);
  // One changed name breaks the signature.
  expect(await send(anna, init_data.replace("anna", "olga"))).toBe(403);
  await anna.call("POST", "/webapp/data/", { bot_id: bot, init_data, data: "5" });
  // The capitals check that case is ignored in the search.
  const { apps } = await anna.call("GET", "/webapps/?q=BORIS");
  expect(apps).toMatchObject([{ title: "boris", users: 1 }]);
});
