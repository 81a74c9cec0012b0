/*
 * Checks which entries `entriesFor` offers in different situations. `offered` lays the changes of
 * a case over an ordinary situation and joins the resulting ids into one string, so a single
 * comparison covers both the choice and the order.
 */
import { expect, it } from "vitest";
import { entriesFor, type Situation } from "./entries";

/**
 * Times are counted from this fixed moment and not from the clock, so the age of the post is the
 * same on every run.
 */
const WRITTEN = Date.parse("2026-01-01T12:00:00.000Z");
const HOUR_MS = 3_600_000;

/**
 * Unless changed, anna looks at a post that boris wrote an hour ago, so `ownId: "boris"` turns it
 * into an own one. `rest` is spread last and replaces whole fields: a `wall` given by a case isn't
 * merged with the default.
 */
const offered = (
  post: Partial<Situation["post"]>,
  { hours = 1, ...rest }: Partial<Situation> & { hours?: number } = {},
) =>
  entriesFor({
    post: {
      id: "p",
      _key: "p",
      sender_id: "boris",
      content: "Привет",
      created_at: new Date(WRITTEN).toISOString(),
      ...post,
    },
    ownId: "anna",
    wall: { id: "wall" },
    isTranslated: null,
    now: WRITTEN + hours * HOUR_MS,
    ...rest,
  })
    .map(({ id }) => id)
    .join(" ");

const admin = { wall: { id: "wall", is_admin: true } };

// The case with 24 hours stands exactly on the limit for editing: the age equals the allowed span,
// and `edit` is already gone.
it.each<[string, string, string]>([
  ["another's post", offered({}), "copy translate report hideAuthor notify"],
  ["one without a text", offered({ content: " " }), "report hideAuthor notify"],
  [
    "without notifications",
    offered({}, { wall: { id: "w", notify: false } }),
    "copy translate report hideAuthor",
  ],
  ["a video", offered({ content: "", file_url: "s3://a.mp4" }), "saveVideo report hideAuthor notify"],
  ["an own one", offered({}, { ownId: "boris" }), "copy translate edit remove"],
  ["an own one of yesterday", offered({}, { ownId: "boris", hours: 24 }), "copy translate remove"],
  [
    "an own one while banned",
    offered({}, { ownId: "boris", wall: { id: "w", ban: { until: null, reason: "" } } }),
    "copy translate remove",
  ],
  [
    "an own poll",
    offered(
      { poll: { options: [], voted: [], anonymous: true, results: false, total: 0 } },
      { ownId: "boris" },
    ),
    "copy translate remove",
  ],
  ["as an administrator", offered({}, admin), "copy translate report hideAuthor notify hide safe ban remove"],
  [
    "an administrator's own",
    offered({}, { ...admin, ownId: "boris" }),
    "copy translate hide safe edit remove",
  ],
])("offers for %s what may be done", (_, entries, expected) => {
  expect(entries).toBe(expected);
});
