/*
 * Checks how posts are divided into cards: a picture, a second post that varies and another
 * picture go through groupPosts, and the cards' keys tell whether the second broke out. The last
 * test groups twice, handing the first result back in, to see that ids and unchanged cards
 * survive.
 */
import { expect, it } from "vitest";
import type { Row } from "@/stores/conversation";
import { groupPosts } from "./groups";

/**
 * Without `fields` this is an album picture by "anna", so the table names just what differs.
 */
const post = (_key: string, fields: Partial<Row> = {}): Row => ({
  _key,
  id: _key,
  created_at: "",
  sender: { id: "anna" },
  file_url: "a.jpg",
  album_id: "x",
  ...fields,
});
const keysOf = (posts: Row[]) => groupPosts(posts).map(({ keys }) => keys.join(" "));

it.each<[string, Partial<Row>, string[]]>([
  ["a picture of the same album", {}, ["a b c"]],
  ["another album", { album_id: "y" }, ["a c", "b"]],
  ["no album", { album_id: null }, ["a c", "b"]],
  ["somebody else's picture with the album's id", { sender: { id: "mallory" } }, ["a c", "b"]],
  ["a text", { file_url: null }, ["a c", "b"]],
  ["a video note", { video_url: "n.webm" }, ["a c", "b"]],
  ["a sticker", { sticker: { id: "s", file_url: "s.webp" } }, ["a c", "b"]],
])("knows whether %s belongs into the same card", (_, fields, cards) =>
  expect(keysOf([post("a"), post("b", fields), post("c")])).toEqual(cards),
);

it("keeps a card when an earlier picture of its album is loaded, and what didn't change", () => {
  const other = post("d", { album_id: null });
  const before = groupPosts([post("b"), other]);
  const after = groupPosts([post("a"), post("b"), other], before);
  expect(after.map(({ id }) => id)).toEqual(before.map(({ id }) => id));
  expect(after[0]?.keys).toEqual(["a", "b"]);
  // The same object, not merely an equal one.
  expect(after[1]).toBe(before[1]);
});
