/*
 * Checks the way from a text to a link inside the app: finding addresses, accepting only the app's
 * own as routes, reading names and ids from them, and cutting a card's link out of its text. The
 * tables pair an input with its result, null meaning that the link is refused.
 */
import { expect, it } from "vitest";
import {
  findAddresses,
  findCardLink,
  parseAppLink,
  parseChannelLink,
  parseContentLink,
  parsePlaylistLink,
  parseProfileLink,
  parseStationLink,
} from ".";

const web = "https://ovk.invalid";

it.each([
  ["Смотри https://a.b/c.", ["https://a.b/c"]],
  ["«Https://a.b/c», и (www.a.b/d_(e))!", ["Https://a.b/c", "www.a.b/d_(e)"]],
  ["https://a.b/[1]] https://a.b/?", ["https://a.b/[1]", "https://a.b/"]],
  ["яhttps://a.b<i>", ["https://a.b"]],
  ["http://, httpbin.org", ["http://"]],
])("finds the addresses of %j", (text, addresses) =>
  expect(findAddresses(text).map(({ address }) => address)).toEqual(addresses),
);

// An accepted route keeps its query but loses the end slash and the fragment. Among the refused
// are another port and the own host standing as a user name before "@".
it.each([
  [`${web}/u/anna/?app=1#end`, "/u/anna/?app=1"],
  ["www.ovk.invalid/t/5", "/t/5"],
  [`HTTPS://OVK.invalid/pl/x`, "/pl/x"],
  [`${web}/u/anna/photos`, null],
  [`${web}/u/..`, null],
  [`${web}/kt/5`, null],
  [`${web}:8080/u/anna`, null],
  ["https://ovk.invalid@evil.example/u/anna", null],
  ["https://", null],
])("leads from %j to %j", (link, route) => expect(parseAppLink(link)).toBe(route));

/**
 * Written in capitals to show that the id comes back in small letters; one character less and it
 * is refused.
 */
const station = "0123ABCD-0123-0123-0123-0123456789AB";

// "50%" is a broken escape, on which decodeURIComponent throws; the name is then returned as
// written.
it.each([
  [parseProfileLink, `/u/${encodeURIComponent("Аня")}`, "Аня"],
  [parseProfileLink, "/u/50%", "50%"],
  [parseChannelLink, "/c/news?x=1&post=7%zz#end", { handle: "news", post: "7%zz" }],
  [parseChannelLink, "/c/news", { handle: "news" }],
  [parseContentLink, "/stp/5?x", { kind: "sticker", id: "5" }],
  [parseContentLink, "/u/5", null],
  [parsePlaylistLink, "/pl/token/", "token"],
  [parseStationLink, `/air/${station}`, station.toLowerCase()],
  [parseStationLink, `/air/${station.slice(1)}`, null],
])("%o reads %s", (parse, path, result) => expect(parse(web + path)).toEqual(result));

it("cuts the link of a card out of the text, but never what hides a word", () => {
  const text = `Вот https://a.b и  ${web}/sp/5, слушай`;
  const link = { url: `${web}/sp/5`, text: "Вот https://a.b и, слушай" };
  expect(findCardLink(text)).toEqual(link);
  // With a hidden word the text comes back uncut, even though the word stands before the link.
  expect(findCardLink(text, [{ type: "spoiler", offset: 0, length: 3 }])).toEqual({ ...link, text });
  expect(findCardLink(text, [{ type: "scramble", offset: 0, length: 3 }])).toEqual({ ...link, text });
  // Brackets and quotes that held only the link go with it, while the marks of the sentence before
  // it stay.
  const around = ["Смотри LINK.", "Смотри «LINK».", "(LINK) и всё", "LINK.", "Что?! LINK"];
  const left = around.map((line) => findCardLink(line.replace("LINK", `${web}/sp/5`))?.text);
  expect(left).toEqual(["Смотри.", "Смотри.", "и всё", "", "Что?!"]);
  // The app's address has no scheme here and makes no card, though parseAppLink accepts that
  // spelling.
  expect(findCardLink("https://a.b www.ovk.invalid/sp/5")).toBeNull();
});
