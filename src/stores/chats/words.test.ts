/*
 * Checks how a message becomes its preview in the chat list: its text with spoilers and emoji
 * offsets, the word that stands in for missing text, and actions worded for each reader.
 */
import { expect, it } from "vitest";
import type { Message } from "@/server/api/records";
import { previewOf } from "./words";

/**
 * The fields come last so that a case can replace a default, even the sender with undefined.
 */
const message = (fields: Partial<Message>): Message => ({
  id: "m",
  created_at: "2026-01-01T12:00:00.000Z",
  sender: { id: "boris" },
  ...fields,
});

it("shows a message as the server's list will: one line, spoilers covered, emoji in their places", () => {
  const entities = [
    { type: "spoiler", offset: 6, length: 4 },
    { type: "custom_emoji", offset: 6, length: 2, url: "/hidden.png" },
    { type: "custom_emoji", offset: 11, length: 2, url: "/e.png" },
  ];
  // Trimming two leading spaces moves the fox from 11 to 9; the other emoji lands at 4, on a
  // covered letter, and is dropped.
  expect(previewOf(message({ content: "  Это убил 🦊\nон", entities }))).toEqual({
    text: "Это ░░░░ 🦊 он",
    sender_id: "boris",
    read: false,
    emoji: [{ offset: 9, length: 2, url: "/e.png" }],
    created_at: "2026-01-01T12:00:00.000Z",
  });
});

// Latitude 0 still counts as a location, and its content stays out of the text.
it.each<[Partial<Message>, object]>([
  [{ sticker: { id: "s", file_url: "/s" } }, { text: "Стикер" }],
  [{ geo_lat: 0, content: "55.7" }, { text: "📍 Геопозиция" }],
  [{ cipher: "x7" }, { text: "Зашифрованное сообщение", cipher: "x7" }],
  [{ sender: undefined }, { text: "Сообщение", sender_id: "" }],
])("names what %j is", (fields, expected) => expect(previewOf(message(fields))).toMatchObject(expected));

it("says who did it, to each as it reads in the chat", () => {
  const wink = message({
    content: "😉 подмигивает Анна",
    action: { emoji: "😉", name: "Подмигнуть", verb: "подмигивает" },
    sender: { id: "boris", username: "Борис" },
    action_target: { id: "anna", username: "Анна" },
  });
  // "You: " stands before one's own
  const seen = ["anna", "boris", "mina"].map((reader) => previewOf(wink, reader).text);
  expect(seen).toEqual(["😉 Вам подмигивает Борис", "😉 подмигиваете Анна", "😉 Борис подмигивает Анна"]);
});
