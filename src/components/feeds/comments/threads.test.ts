/*
 * Checks how a flat list of comments becomes the rows of the sheet, and how the top of a thread is
 * found. `draw` writes each row as a short string, so a whole thread can be compared as a list.
 * The table covers order, closing and indentation; the last test covers very long chains and
 * answers in a circle.
 */
import { expect, it } from "vitest";
import type { PostComment } from "@/server/api/records";
import { rootOf, threadRows } from "./threads";

/**
 * The name is the id in capitals, so "→ D" means that the author of "d" is answered.
 */
const comment = (id: string, parent: string | null, fields: Partial<PostComment> = {}): PostComment => ({
  id,
  parent,
  author: { id: `author of ${id}`, username: id.toUpperCase() },
  content: id,
  deleted: false,
  created_at: "",
  ...fields,
});

/** "2 c" is a comment at the second indentation. */
const draw = (comments: PostComment[], choices: Array<[string, boolean]> = []) =>
  threadRows(comments, new Map(choices)).map((row) =>
    row.kind === "comment"
      ? `${row.indent} ${row.comment.id}${row.answered ? ` → ${row.answered}` : ""}`
      : `${row.kind} ${row.count}`,
  );

/**
 * Laid over a comment to make it deleted. It keeps its row but isn't counted: of the answers b, c
 * and d with c gone, two count, which is below three, so that thread stays open.
 */
const gone = { deleted: true, author: null, content: "" };

it.each<[string, PostComment[], string[], Array<[string, boolean]>?]>([
  [
    "answers below what they answer",
    [comment("a", null), comment("b", null), comment("c", "a")],
    ["0 a", "1 c", "0 b"],
  ],
  ["an answer to nothing known", [comment("a", "lost")], ["0 a"]],
  ["a deleted comment's answers", [comment("a", null, gone), comment("b", "a")], ["0 a", "1 b"]],
  [
    "a long thread closed",
    [comment("a", null), comment("b", "a"), comment("c", "b"), comment("d", "a")],
    ["0 a", "show 3"],
  ],
  [
    "a long thread opened",
    [comment("a", null), comment("b", "a"), comment("c", "b"), comment("d", "a")],
    ["0 a", "1 b", "2 c", "1 d", "hide 3"],
    [["a", true]],
  ],
  [
    "a thread open whose deleted answers would make it long",
    [comment("a", null), comment("b", "a"), comment("c", "b", gone), comment("d", "a")],
    ["0 a", "1 b", "2 c", "1 d"],
  ],
  [
    "deep answers at one indentation, with whom they answer",
    [
      comment("a", null),
      comment("b", "a"),
      comment("c", "b"),
      comment("d", "c"),
      comment("e", "d"),
      comment("f", "e"),
    ],
    ["0 a", "1 b", "2 c", "3 d", "3 e → D", "3 f → E", "hide 5"],
    [["a", true]],
  ],
])("draws %s", (_, comments, rows, choices) => expect(draw(comments, choices)).toEqual(rows));

it("lives with 20,000 answers in a row, and with two that answer each other", () => {
  const chain = Array.from({ length: 20_000 }, (_, at) => comment(`${at}`, at ? `${at - 1}` : null));
  const loop = [comment("x", "y"), comment("y", "x")];
  // The chain gives 20,000 rows and one to hide them. The two in a circle both have a known
  // parent, so neither starts a thread and they add no rows.
  expect(draw([...chain, ...loop], [["0", true]])).toHaveLength(20_001);
  expect(rootOf([...chain, ...loop], "19999")).toBe("0");
  // A circle has no top; what matters is that the search ends on one of its members.
  expect(["x", "y"]).toContain(rootOf(loop, "x"));
});
