/*
 * Tries out the cards on a real feed, with spies for the actions and the publisher and a stub for
 * fetch. A test fills the feed and draws through show, or through draw if the rows are already
 * there, then presses buttons by their Russian names. Feed, replies and both logs are shared
 * variables that are set anew before each test. Replies are used up in order, so they must be
 * queued before the press that sends the request.
 */
import "@/styles/index.css";
import { cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { Profiler } from "react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { setLanguage } from "@/platform/i18n";
import { toasts } from "@/platform/toast";
import type { ChannelRecord, Poll, Post } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { type Feed, feedOf } from "@/stores/feeds";
import { PostCard, PostContext, type PostSurroundings } from ".";

/**
 * The same spies serve all tests; their calls are cleared after each one.
 */
const actions = {
  openMenu: vi.fn(),
  openProfile: vi.fn(),
  openChannel: vi.fn(),
  toggleTranslation: vi.fn(),
  react: vi.fn(),
  openReactions: vi.fn(),
  openComments: vi.fn(),
  share: vi.fn(),
  edit: vi.fn(),
  remove: vi.fn(),
  openImageViewer: vi.fn(),
  playAudio: vi.fn(),
  addToPlaylist: vi.fn(),
};
const publisher = { retry: vi.fn(), stop: vi.fn(), remove: vi.fn() };
let feed: Feed;
/**
 * Ids of the cards drawn since the last call of draw, with repeats, and below it the requests sent
 * to posts.
 */
let drawn: string[];
let sent: string[];
/** What the server says to the next requests. */
let replies: Response[];
/**
 * Never set back, so each test gets a feed under a name of its own: card-0, card-1 and so on.
 */
let count = 0;

beforeEach(() => {
  setLanguage("ru");
  forgetSharedReads();
  localStorage.setItem("access_token", "token");
  feed = feedOf(`card-${count++}`, true);
  drawn = [];
  sent = [];
  replies = [];
  vi.stubGlobal("fetch", async (url: string, { method = "GET", body }: RequestInit = {}) => {
    const { pathname, searchParams } = new URL(url, location.href);
    // The voters' request carries the option in its query, a vote carries it in its body. Either
    // way it ends up last in the log entry.
    const option = searchParams.get("option") ?? body ?? "";
    // Other requests get a 404 before they are logged, so they can't use up a reply meant for a
    // post.
    if (!pathname.includes("/posts/")) return new Response("", { status: 404 });
    // Trimmed because a request without an option would leave a space at the end.
    sent.push(`${method} ${pathname.replace("/api", "")} ${option}`.trim());
    // Once the queue is empty, an empty object is the answer.
    return replies.shift() ?? Response.json({});
  });
});
afterEach(() => {
  // Unmounts the cards first, so none is left when the toasts are emptied and the real fetch
  // returns.
  cleanup();
  toasts.set([]);
  vi.unstubAllGlobals();
  vi.clearAllMocks();
});

/**
 * The id becomes the last digit of the seconds: "1" gives 10:00:01. It must therefore be a single
 * digit, and higher ids are later posts.
 */
const post = (id: string, fields: Partial<Post> = {}): Post => ({
  id,
  sender: { id: "anna", username: "Анна" },
  created_at: `2027-01-01T10:00:0${id}Z`,
  ...fields,
});

/** Each entry is a card. */
function show(cards: Post[][], surroundings: Partial<PostSurroundings> = {}): void {
  // The feed gets all posts in one flat list; which of them share a card is told only by the keys
  // below, for which the ids serve here.
  feed.posts.take({ from: "newest", messages: cards.flat(), hasOlder: false, hasNewer: false });
  draw(
    cards.map((posts) => posts.map(({ id }) => id)),
    surroundings,
  );
}
function draw(cards: string[][], surroundings: Partial<PostSurroundings> = {}): void {
  // By default the reader is a stranger on the Wall who may react but has no role. A test names
  // only what differs.
  const all: PostSurroundings = {
    actions,
    publisher,
    ownId: "me",
    channel: null,
    isWall: true,
    mayReact: true,
    isManager: false,
    isWallAdmin: false,
    useTranslation: () => null,
    ...surroundings,
  };
  // A Profiler around each card reports whenever something inside it is drawn, under the first key
  // of the card.
  render(
    <PostContext value={all}>
      {cards.map((keys) => (
        <Profiler key={keys[0]} id={keys[0]!} onRender={(id) => drawn.push(id)}>
          <PostCard feed={feed} keys={keys} />
        </Profiler>
      ))}
    </PostContext>,
  );
  // Forgets the first drawing, so that only later ones are counted.
  drawn = [];
}
/**
 * Waits for the button to appear, so it can follow a change directly. A string must match the
 * whole name, a pattern just a part.
 */
const tap = async (name: string | RegExp) => fireEvent.click(await screen.findByRole("button", { name }));
/**
 * Listed in the order of the document, with null for a button that has no aria-label.
 */
const buttons = () => screen.queryAllByRole("button").map((button) => button.getAttribute("aria-label"));
const told = () => toasts.get().map(({ text }) => text);

it("draws only the card whose post changes", async () => {
  show([[post("1", { content: "Раз" })], [post("2", { content: "Два" })]]);
  feed.posts.change("2", (row) => ({ ...row, reactions: [{ emoji: "🔥", count: 1 }] }));
  // Finding the new reaction also waits until the change has been drawn, before the log is read.
  await tap("🔥");
  // As a set, because it matters which cards were drawn and not how often.
  expect(new Set(drawn)).toEqual(new Set(["2"]));
  expect(actions.react).toHaveBeenCalledWith("2", expect.objectContaining({ key: "🔥" }));
});

const channel: ChannelRecord = { id: "c", name: "Двор" };
/**
 * The surroundings of someone who manages the channel and looks at it outside the Wall.
 */
const owned = { isWall: false, isManager: true, channel };
const text = { content: "Текст" };
// Each row has a name, the fields of the post, the surroundings and the labels expected, in order.
// The sender is "anna", so ownId "anna" makes a post one's own. In a channel that alone doesn't
// offer deletion, as the fourth row shows.
it.each<[string, Partial<Post>, Partial<PostSurroundings>, string[]]>([
  ["another's post on the Wall", text, {}, ["Действия", "Комментарии", "Поделиться постом"]],
  ["one's own", text, { ownId: "anna" }, ["Действия", "Комментарии", "Поделиться постом", "Удалить пост"]],
  [
    "any, for who looks after the Wall",
    text,
    { isWallAdmin: true },
    ["Действия", "Комментарии", "Поделиться постом", "Удалить пост"],
  ],
  ["a channel's post", text, { isWall: false, ownId: "anna" }, ["Комментарии", "Поделиться постом"]],
  [
    "a post of one's channel",
    text,
    owned,
    ["Комментарии", "Поделиться постом", "Изменить пост", "Удалить пост"],
  ],
  ["a post without a text", {}, owned, ["Комментарии", "Поделиться постом", "Удалить пост"]],
  [
    "a post without comments",
    text,
    { isWall: false, channel: { ...channel, comments_enabled: false } },
    ["Поделиться постом"],
  ],
])("offers what one may do with %s", (_, fields, surroundings, offered) => {
  show([[post("1", fields)]], surroundings);
  // Leaves out the buttons without a label, such as the author's, and the one for reactions, which
  // isn't the subject here.
  expect(buttons().filter((label) => label && label !== "Добавить реакцию")).toEqual(offered);
});

it("asks a visitor to subscribe before reacting", async () => {
  show([[post("1", { reactions: [{ emoji: "🔥", count: 1 }] })]], { isWall: false, mayReact: false });
  await tap("🔥");
  await tap("Добавить реакцию");
  // One toast for each press: the existing reaction and the button for a new one are both held
  // back.
  expect(told()).toEqual(["Подпишитесь, чтобы реагировать", "Подпишитесь, чтобы реагировать"]);
  expect(actions.react).not.toHaveBeenCalled();
  expect(actions.openReactions).not.toHaveBeenCalled();
});

/**
 * With a total of 8, these votes are 12.5% and 87.5%. Both are rounded up, so the test below
 * expects 13% and 88%.
 */
const options = [
  { id: "a", text: "Да", votes: 1 },
  { id: "b", text: "Нет", votes: 7 },
];
/**
 * A poll before the vote: nothing chosen and no results to show. Each reply below states what
 * differs.
 */
const poll = (fields: Partial<Poll>): Poll => ({
  options,
  voted: [],
  anonymous: false,
  results: false,
  total: 0,
  ...fields,
});

it("takes a vote, shows the results and who else chose so, and takes it back", async () => {
  show([[post("1", { content: "Идём?", poll: poll({}) })]]);
  expect(screen.queryByText(/%/)).toBeNull();
  replies = [Response.json({ poll: poll({ voted: ["a"], results: true, total: 8 }) })];
  await tap("Да");
  await screen.findByText("13%");
  expect(screen.getByText("88%")).toBeVisible();
  replies = [Response.json({ count: 1, voters: [{ id: "boris", username: "Борис" }] })];
  // After the vote the same option asks who chose it instead of voting again. The pattern still
  // matches if the name has grown beyond the bare word.
  await tap(/Да/);
  await tap("Борис");
  expect(actions.openProfile).toHaveBeenCalledWith("boris");
  // Two replies for two presses of the same button: the first refuses, the second takes the vote
  // back.
  replies = [Response.json({ error: "Опрос закрыт" }, { status: 400 }), Response.json({ poll: poll({}) })];
  await tap("Отменить голос");
  // Waiting for the toast makes sure the refusal has arrived before the second press.
  await waitFor(() => expect(told()).toEqual(["Опрос закрыт"]));
  await tap("Отменить голос");
  await screen.findByText("Пока никто не голосовал");
  // The refused attempt was sent as well, hence two DELETE entries.
  expect(sent).toEqual([
    'POST /posts/1/poll/ {"option":"a"}',
    "GET /posts/1/poll/voters/ a",
    "DELETE /posts/1/poll/",
    "DELETE /posts/1/poll/",
  ]);
});

it("shows nobody the votes of an anonymous poll", () => {
  // Even with a vote cast and results shown, the options can't be pressed to ask for voters.
  show([[post("1", { poll: poll({ anonymous: true, voted: ["b"], results: true, total: 8 }) })]]);
  for (const { text } of options)
    expect(screen.getByRole("button", { name: new RegExp(text) })).toBeDisabled();
});

it("tells how far a post is, and lets one that failed be published again", async () => {
  // A post on its way has a key that differs from its id, here "mine" and "1".
  const copy = {
    ...post("1", { content: "Фото" }),
    _key: "mine",
    delivery: { state: "uploading", percent: 37 },
  };
  feed.posts.add([copy as never]);
  // Uses draw, since show would look for the row under its id.
  draw([["mine"]], { ownId: "anna" });
  // With a single post the mean is its own percent, 37.
  expect(screen.getByText("37%")).toBeVisible();
  expect(screen.getByText("отправка")).toBeVisible();
  // The null is the author's button. Menu and sharing are missing as long as there is a delivery.
  expect(buttons()).toEqual([
    null,
    "Отменить загрузку",
    "Добавить реакцию",
    "Комментарии",
    "Изменить пост",
    "Удалить пост",
  ]);
  await tap("Отменить загрузку");
  expect(publisher.stop).toHaveBeenCalledWith(feed, ["mine"]);
  // This delivery has no percent, so the bar goes and the line with the retry button comes.
  feed.posts.change("mine", (row) => ({ ...row, delivery: { state: "failed", cancelled: false } }));
  await tap("Повторить");
  expect(publisher.retry).toHaveBeenCalledWith(feed, ["mine"]);
  // Taken before the post settles, to prove that the same element lives on under the new id and
  // isn't replaced.
  const card = screen.getByRole("article");
  feed.posts.settle("mine", post("9", { content: "Фото" }));
  await waitFor(() => expect(card).toHaveAttribute("data-post-id", "9"));
});

const files = { album_id: "x", content: "" };
// Each row lists the posts of one card and the names of buttons that must be visible on it. A post
// is recognised by its fields alone, such as coordinates of 0 and 0, which still are a place.
it.each<[string, Post[], RegExp[]]>([
  [
    "a picture that was sent as a file",
    [post("1", { file_url: "a", file_name: "a.jpg", download_only: true })],
    [/a\.jpg/],
  ],
  ["a drawing", [post("1", { file_url: "/media/stickers/graffiti/a.png" })], [/Граффити/]],
  ["a voice message", [post("1", { voice_url: "a.webm" })], [/Играть/]],
  [
    "what the first share link leads to",
    [post("1", { content: "https://a.b https://ovk.invalid/stp/5 https://ovk.invalid/c/yard" })],
    [/^Загрузка…$/],
  ],
  ["a place", [post("1", { geo_lat: 0, geo_lng: 0 })], [/Открыть геопозицию/]],
  [
    "an album with tracks",
    ["a.mp3", "b.mp3", "c.pdf"].map((file_name, at) =>
      post(`${at}`, { ...files, file_url: file_name, file_name }),
    ),
    [/Все в плейлист · 2/, /c\.pdf/],
  ],
])("draws %s", (_, posts, names) => {
  show([posts]);
  for (const name of names) expect(screen.getByRole("button", { name })).toBeVisible();
});

it("opens the menu under a resting finger, which presses nothing when it lifts", async () => {
  show([[post("1", { content: "Раз" })]]);
  const card = screen.getByRole("article");
  const touch = { pointerId: 1, pointerType: "touch", isPrimary: true, clientX: 50, clientY: 50 };
  // Neither of these two presses may open the menu: the first is a mouse's, the second is a finger
  // that moves 9 pixels, from 50 to 59.
  fireEvent.pointerDown(card, { ...touch, pointerType: "mouse" });
  fireEvent.pointerDown(card, touch);
  fireEvent.pointerMove(card, { ...touch, clientX: 59 });
  await new Promise((resolve) => setTimeout(resolve, 600));
  expect(actions.openMenu).not.toHaveBeenCalled();
  // A new touch that stays where it is opens the menu while still down.
  fireEvent.pointerDown(card, touch);
  await waitFor(() => expect(actions.openMenu).toHaveBeenCalledWith("1"));
  fireEvent.pointerUp(card, touch);
  // The click that follows the lifting finger must be swallowed, or a hold that ends on a button
  // would press it too.
  fireEvent.click(screen.getByRole("button", { name: "Комментарии" }));
  expect(actions.openComments).not.toHaveBeenCalled();
});

it("leaves out a post that can't be drawn, and no other", () => {
  // React reports the caught error to the console, so that is muted for this test.
  const onError = vi.spyOn(console, "error").mockImplementation(() => {});
  // The second poll is an empty object without options, which breaks its drawing. The guard around
  // each card must keep that from the first.
  show([[post("1", { content: "Первый" })], [post("2", { content: "Опрос", poll: {} as Poll })]]);
  expect(screen.getByText("Первый")).toBeVisible();
  expect(screen.queryByText("Опрос")).toBeNull();
  onError.mockRestore();
});
