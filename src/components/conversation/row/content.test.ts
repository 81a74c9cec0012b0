/*
 * Checks what `contentOf` makes of a message or an album, and what `shownOf` reveals of an
 * encrypted one. `row` fills partial records up to whole ones, and `lookOf` reduces the result to
 * a short string, so a case in the table reads as input and expected look. Album sorting, link
 * cards and sealed messages have tests of their own, as their results don't fit into that string.
 */
import { expect, it } from "vitest";
import type { Row } from "@/stores/conversation";
import { contentOf, shownOf } from "./content";

/**
 * The given fields come last and override the defaults. The album test sets its own keys this way;
 * rows that don't all share the key 1.
 */
const row = (fields: Partial<Row>): Row => ({ id: "1", _key: "1", created_at: "", ...fields });
const photo = { file_url: "s3://a", file_name: "a.jpg" };
const sound = { file_url: "s3://b", file_name: "b.mp3" };
const answer = { reply_to: { id: "0", sender_username: "", preview: "" } };
const sticker = { id: "s", file_url: "/s.webp" };

/**
 * The frame and the place of the time come first, then the marks that apply, in a fixed order. The
 * string is compared whole, so a mark too many fails a case just as a missing one does.
 */
const lookOf = (items: Array<Partial<Row>>, isBroken?: boolean) => {
  const content = contentOf(items.map(row) as [Row, ...Row[]], isBroken);
  const words = [content.isFrameless ? "bare" : "bubble", content.timePlace];
  if (content.bigEmoji) words.push("big");
  if (content.isPicture) words.push("picture");
  if (content.isEmpty) words.push("empty");
  return words.join(" ");
};

// Neighbouring cases show what tips the choice: an answer puts a sticker into a bubble but leaves
// a photo bare, and bold turns two emoji into ordinary text. The coordinates of 0 fail if they are
// tested for truth instead of presence. The bold covers length 4 because each of the two emoji
// takes two UTF-16 units.
it.each<[string, Array<Partial<Row>>, string]>([
  ["a text", [{ content: "Привет" }], "bubble text"],
  ["a photo", [photo], "bare below picture"],
  ["a photo with a text", [{ ...photo, content: "Море" }], "bubble text picture"],
  ["a photo sent as a file", [{ ...photo, download_only: true }], "bubble below"],
  ["a photo that answers", [{ ...photo, ...answer }], "bare below picture"],
  ["a sticker", [{ sticker }], "bare below"],
  ["a sticker that answers", [{ sticker, ...answer }], "bubble below"],
  ["a video note", [{ video_url: "s3://v" }], "bare below"],
  ["a voice message", [{ voice_url: "s3://v" }], "bubble below"],
  ["a place on the equator", [{ geo_lat: 0, geo_lng: 0 }], "bubble map"],
  ["two emoji", [{ content: "🎉🔥" }], "bare below big"],
  [
    "two emoji in bold",
    [{ content: "🎉🔥", entities: [{ type: "bold", offset: 0, length: 4 }] }],
    "bubble text",
  ],
  ["an emoji that answers", [{ content: "🎉", ...answer }], "bubble text"],
  ["an album", [photo, photo], "bare below"],
  ["an album with a caption", [{ ...photo, content: "Море" }, photo], "bubble below"],
  ["photos and music", [photo, sound], "bubble below"],
  ["music", [sound, sound], "bubble below"],
  ["nothing", [{}], "bubble below empty"],
  ["nothing yet", [{ delivery: { state: "sending" } }], "bubble below"],
])("draws %s as it should be", (_, items, look) => expect(lookOf(items)).toBe(look));

// The same photo gives "bare below picture" in the table; the flag alone moves it into a bubble
// and takes the picture mark away.
it("draws a picture that can't be shown as a file", () => expect(lookOf([photo], true)).toBe("bubble below"));

it("asks the server about the links of open chats only", () => {
  const url = "https://ovk.invalid/u/anna";
  const items = [row({ content: `Это ${url}` })] as const;
  expect(contentOf(items).card?.url).toBe(url);
  // Only the third argument differs in effect from the call above. It is the one MessageRow sets
  // for a secret chat.
  expect(contentOf(items, false, true).card).toBeNull();
});

it("sorts an album, and sees that its messages come from different people", () => {
  const from = (username: string) => ({ forwarded_from: { id: username, username } });
  // Row d holds two exceptions: `download_only` sends a picture to the files, and a text of one
  // space is no caption. Row e shows that a video is sorted with the photos.
  const items = [
    { _key: "a", ...photo, ...from("Анна") },
    { _key: "b", ...sound, content: "Послушай", ...from("Анна") },
    { _key: "c", file_url: "s3://c", file_name: "c.pdf", ...from("Борис") },
    { _key: "d", ...photo, download_only: true, content: " ", ...from("Борис") },
    { _key: "e", file_url: "s3://e", file_name: "e.mp4", ...from("Борис") },
  ];
  const { album } = contentOf(items.map(row) as [Row, ...Row[]]);
  // Joins the keys in order, so the sequence within a group is checked along with its members.
  const keys = (rows: readonly Row[]) => rows.map(({ _key }) => _key).join("");
  const { media, audio, files, captions } = album!;
  expect([media, audio, files, captions].map(keys)).toEqual(["ae", "b", "cd", "b"]);
  // True because the rows were forwarded from two different senders.
  expect(album!.isMixed).toBe(true);
});

it("shows of a sealed message what was read out of it, and its file only once that is open", () => {
  // It has a file address from the start but nothing opened yet, so the address has to come out as
  // null.
  const sealed = row({ cipher: "x", file_url: "s3://secret" });
  expect(shownOf(sealed)).toMatchObject({ file_url: null });
  const opened = { cipher: "x", fields: { content: "Тайна", file_url: "blob:1" } };
  // Once the state is ready, the opened fields take the place of the stored ones, the file's
  // address included.
  expect(shownOf({ ...sealed, opened: { ...opened, state: "ready" } })).toMatchObject(opened.fields);
  // the same object while nothing changes: else the row would be drawn again and again
  expect(shownOf(sealed)).toBe(shownOf(sealed));
});
