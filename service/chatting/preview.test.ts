/*
 * Checks what two people in a direct chat get back after one of them writes formatted text:
 * previews must not give away spoilers or scrambled words, and mentions must not come from web
 * addresses. Each test starts its own service and goes through requests, so storing, masking and
 * answering are covered together.
 */
import { expect, it } from "vitest";
import { plainTextPreview } from "@/platform/markup";
import { Guest } from "../resources/chat-people";
import { startTestService } from "../test-service";

it("shows no spoiler in the list, above the chat, in answers and in search", async () => {
  const at = await startTestService();
  const anna = new Guest(at, await at.join("anna"));
  const boris = new Guest(at, await at.join("boris"));
  const chat = await anna.openDirect(boris);
  const content = "\n Это был\nон 🐱!";
  const emoji = { type: "custom_emoji", offset: 13, length: 2, url: "/media/emoji/x", emoji_id: "1" };
  // Offsets count UTF-16 units: the spoiler covers 10 to 14, which is "он", a space and the two
  // halves of the cat. Masking keeps the space and turns each half into a box, hence "░░ ░░".
  const entities = [{ type: "spoiler", offset: 10, length: 5 }, emoji];
  const { id } = await anna.call("POST", "/messages/", { chat, content, entities });
  const hidden = "Это был ░░ ░░!";

  const [{ last_message }] = await boris.call("GET", "/chats/");
  expect(last_message).toMatchObject({ text: hidden });
  // The emoji starts at 13, inside the spoiler, so even its picture must stay out of the preview.
  expect(last_message).not.toHaveProperty("emoji");
  const { results, items = results } = await boris.call("GET", "/messages/search/?q=был");
  // Search keeps the line breaks and the leading space, which the one-line previews replace or
  // trim.
  expect(items[0].text).toBe("\n Это был\n░░ ░░!");
  const { pinned_message } = await boris.call("POST", `/messages/${id}/pin/`, { pin: true });
  expect(pinned_message.preview).toBe(hidden);
  const answer = await boris.call("POST", "/messages/", { chat, content: "Что?", reply_to_id: id });
  expect(answer.reply_to.preview).toBe(hidden);
});

it("shuffles scrambled words in all previews, with the letters that the clients show", async () => {
  const at = await startTestService();
  const anna = new Guest(at, await at.join("anna"));
  const boris = new Guest(at, await at.join("boris"));
  const chat = await anna.openDirect(boris);
  const content = "Это садовник и его 2 брата 🌿";
  // The spoiler hides "его" at 15 to 17, within the scramble that runs from 4 to the end at 29.
  const entities = [
    { type: "spoiler", offset: 15, length: 3 },
    { type: "scramble", offset: 4, length: 25 },
  ];
  const hidden = plainTextPreview(content, entities);
  // Without this check, the comparisons below could pass with text that was never hidden.
  expect(hidden).not.toMatch(/садовник|брата|его/);
  const { id } = await anna.call("POST", "/messages/", { chat, content, entities });

  const [{ last_message }] = await boris.call("GET", "/chats/");
  expect(last_message.text).toBe(hidden);
  const { pinned_message } = await boris.call("POST", `/messages/${id}/pin/`, { pin: true });
  expect(pinned_message.preview).toBe(hidden);
  const answer = await boris.call("POST", "/messages/", { chat, content: "Кто?", reply_to_id: id });
  expect(answer.reply_to.preview).toBe(hidden);
});

it("takes no part of a web address for somebody's name", async () => {
  const at = await startTestService();
  const anna = new Guest(at, await at.join("anna"));
  const boris = new Guest(at, await at.join("boris"));
  const chat = await anna.openDirect(boris);
  const { mentions } = await anna.write(chat, "https://a.b/@boris @boris");
  expect(mentions).toEqual([{ offset: 19, length: 6, id: boris.id }]);
});
