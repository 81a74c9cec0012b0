/*
 * Runs the link cards in a browser against a faked server and checks what the user sees, what was
 * requested and where the app goes. `replies` holds the server's answers for one test, and the
 * stubbed `fetch` looks them up on each request and notes the request in `sent`. A borrowed
 * navigator reports to `opened` instead of changing the page. A test fills `replies` before it
 * calls `show`, because the cards ask as soon as they are drawn.
 */
import { cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { lendNavigator } from "@/platform/links";
import { toasts } from "@/platform/toast";
import { forgetSharedReads } from "@/server/http";
import { openChat } from "@/stores/chats";
import { ownProfile } from "@/stores/profile";
import { getActiveTheme, getCustomThemes, setCustomThemes } from "@/stores/theme";
import { LinkCard } from ".";

const WEB = "https://ovk.invalid";
const STATION = "0123abcd-0123-0123-0123-0123456789ab";
const MINE = { id: "me", username: "Анна" };

const playlist = {
  playlist: { id: "p", name: "Дождь", plays: 4, likes: 1, liked: false },
  owner: "Соня",
  tracks: [{ id: "t1", title: "Капли", artist: "Соня", file_url: "https://x.invalid/a.mp3" }],
};
const channel = { id: "c1", name: "Прогулки", username: "walks", subscribers_count: 2, my_role: null };

/** What the server has, by method and path; everything else is a 404. */
let replies: Record<string, unknown>;
/**
 * Requests in order, as "GET /stickers/"; those for media are left out.
 */
let sent: string[];
const opened = vi.fn();
/**
 * Undoes `lendNavigator`; does nothing until the first setup has run.
 */
let giveBack = () => {};

beforeEach(() => {
  forgetSharedReads();
  localStorage.setItem("access_token", "token");
  ownProfile.set(MINE);
  sent = [];
  replies = {};
  vi.stubGlobal("fetch", async (url: string, { method = "GET" }: RequestInit = {}) => {
    // The path is decoded, so that keys can hold "Соня" as it is read; the query isn't part of the
    // key.
    const key = `${method} ${decodeURIComponent(new URL(url).pathname).replace("/api", "")}`;
    if (!url.includes("/media/")) sent.push(key);
    const reply = replies[key];
    // A ready `Response` lets a test choose the status. Its body can be read only once, so it
    // serves a single request.
    if (reply instanceof Response) return reply;
    return reply === undefined ? Response.json({ error: "Нет" }, { status: 404 }) : Response.json(reply);
  });
  // Passes `state` on only when there is one, so that a plain navigation can be expected with the
  // path alone.
  giveBack = lendNavigator((path, { state }) => opened(path, ...(state ? [state] : [])));
});
afterEach(() => {
  cleanup();
  giveBack();
  toasts.set([]);
  openChat.set(null);
  // The channel test leaves the post to open in here.
  sessionStorage.clear();
  vi.unstubAllGlobals();
  // `opened` and `tapped` live as long as the module, so their calls would otherwise count in the
  // next test.
  vi.clearAllMocks();
});

/**
 * Counts the clicks that get out of a card to the bubble around it.
 */
const tapped = vi.fn();
const show = (path: string, text = "") =>
  render(
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: stands for a bubble
    <div onClick={tapped}>
      <LinkCard url={WEB + path} text={text} />
    </div>,
  );
/**
 * Waits for the button, since most of them appear only with the server's answer.
 */
const tap = async (name: string) => fireEvent.click(await screen.findByRole("button", { name }));

it("opens the page that a link names, and keeps its taps", async () => {
  replies["GET /channels/by-handle/walks/"] = channel;
  show("/c/walks?post=7");
  await tap("Прогулки");
  expect(opened).toHaveBeenCalledWith("/c/walks?post=7");
  // The handler of `CardShell` stops the click before it reaches the wrapper.
  expect(tapped).not.toHaveBeenCalled();
});

it("subscribes on the way to a channel's post", async () => {
  Object.assign(replies, { "GET /channels/by-handle/walks/": channel, "POST /channels/c1/subscribe/": {} });
  show("/c/walks?post=7");
  // "подписчика" is the form for 2 and appears only after loading, so finding it also waits for
  // the reply.
  expect((await screen.findByText(/подписчика/)).textContent).toBe("Пост · 2 подписчика · @walks");
  await tap("К посту");
  const state = { chatId: "c1", kind: "channel", title: "Прогулки" };
  await waitFor(() => expect(opened).toHaveBeenCalledWith("/chat", state));
  expect(sent).toContain("POST /channels/c1/subscribe/");
  // `linkPost` has left the number of the post for the chat to find.
  expect(sessionStorage.getItem("velk:openPost")).toBe("7");
});

it("writes to a person in the chat that is there", async () => {
  replies["GET /profiles/by-username/Соня/"] = { id: "s", username: "Соня", bio: "Скрипка\nи чай" };
  // The server refuses a second chat with the same person, yet names the old one; the card has to
  // go there and show no error.
  replies["POST /chats/"] = Response.json({ detail: "chat exists", chat_id: "old" }, { status: 400 });
  show(`/u/${encodeURIComponent("Соня")}`);
  await screen.findByText("Скрипка");
  await tap("Написать");
  await waitFor(() => expect(opened).toHaveBeenCalledWith("/chat", { chatId: "old", title: "Соня" }));
});

// Two ways to move on while the request is still open: the chat changes, or the card itself is
// taken away.
it.each<[string, (unmount: () => void) => void]>([
  ["another chat", () => openChat.set({ id: "other" })],
  ["another screen", (unmount) => unmount()],
])("leaves in peace whoever has gone on to %s before the answer", async (_, goOn) => {
  let answer = () => {};
  const asked = new Promise<void>((resolve) => {
    answer = resolve;
  });
  replies["GET /profiles/by-username/Соня/"] = { id: "s", username: "Соня" };
  const { fetch } = globalThis;
  // Lets reads through to the first stub and holds back only the POST, which answers once `answer`
  // is called.
  vi.stubGlobal("fetch", async (url: string, request: RequestInit) => {
    if (request.method !== "POST") return fetch(url, request);
    await asked;
    return Response.json({ id: "new" });
  });
  openChat.set({ id: "here" });
  const { unmount } = show(`/u/${encodeURIComponent("Соня")}`);
  await tap("Написать");
  // The order matters: the user leaves first, and only then does the server answer.
  goOn(unmount);
  answer();
  // Something that must not happen can't be waited for, so the test gives the late answer 20 ms to
  // do its harm.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(opened).not.toHaveBeenCalled();
});

it("offers nobody to write to themselves", async () => {
  replies["GET /profiles/by-username/Анна/"] = MINE;
  show(`/u/${encodeURIComponent("Анна")}`);
  // The label proves that the profile has loaded; before that the button would be absent anyway.
  await screen.findByText("Это вы");
  expect(screen.queryByText("Написать")).toBeNull();
});

// No replies are set, so each request ends in a 404. The first four links turn back into plain
// text, while playlists and stations keep a card. `textContent` joins title and subtitle without a
// space.
it.each([
  ["/u/nobody", "", `${WEB}/u/nobody`],
  ["/c/nothing", "", `${WEB}/c/nothing`],
  ["/stp/5", "", `${WEB}/stp/5`],
  ["/t/5", "", `${WEB}/t/5`],
  ["/pl/5", "", "Плейлист недоступенВладелец закрыл ссылку."],
  [`/air/${STATION}`, "Слушай «Осень»!", "Эфир «Осень»Эфир закончен"],
  [`/air/${STATION}`, "", "ЭфирЭфир закончен"],
])("says what %s is when it is gone", async (path, text, said) => {
  const { container } = show(path, text);
  await waitFor(() => expect(container.textContent).toBe(said));
});

it("tells what a station plays", async () => {
  const station = { name: "Дождь", listeners: 3, owner: { username: "Соня" }, channel: { name: "Волна" } };
  replies[`GET /radio/${STATION}/`] = { station, now: { track: { title: "Капли", artist: "Соня" } } };
  show(`/air/${STATION}`);
  // The channel's name is shown rather than the owner's, "Соня", which serves only stations
  // without a channel.
  await screen.findByText("Волна · 3 слушают");
  screen.getByText("Соня — Капли");
  await tap("Слушать");
  expect(opened).toHaveBeenCalledWith("/music", { stationId: STATION });
});

it("adds packs, and knows which one has already", async () => {
  replies["GET /sticker-packs/1/"] = { name: "Коты", kind: "emoji", stickers_count: 2, author: { id: "x" } };
  replies["GET /stickers/"] = [];
  replies["POST /sticker-packs/1/save/"] = {};
  // A default pack counts as the user's own, which gives "Уже у вас" and not "Добавлено".
  replies["GET /sounds/pack/2/"] = { name: "Гудки", sounds: [{}], is_default: true };
  show("/stp/1");
  await screen.findByText("Набор эмодзи · 2 эмодзи");
  await tap("Добавить себе");
  await screen.findByText("Добавлено");
  expect(sent).toContain("POST /sticker-packs/1/save/");
  // Takes the first card away, so that the queries below see only the second.
  cleanup();
  show("/sp/2");
  await screen.findByText("Пак звуков · 1 звук");
  screen.getByText("Уже у вас");
  expect(screen.queryByText("Добавить себе")).toBeNull();
});

it("puts an added theme on, once in the list", async () => {
  const theme = { ...getActiveTheme(), id: "5", name: "Вечер", builtin: false, author: "Лена" };
  // The theme is already in the list, in second place; installing it has to move it to the front
  // and not double it.
  setCustomThemes([{ ...theme, id: "4" }, theme]);
  Object.assign(replies, {
    "GET /themes/5/": theme,
    "POST /themes/5/install/": { ...theme, installed: true },
  });
  show("/t/5");
  await screen.findByText("Тема · автор Лена");
  await tap("Добавить себе");
  await waitFor(() => expect(toasts.get().at(-1)?.text).toBe("Тема установлена и включена"));
  expect(getCustomThemes().map(({ id }) => id)).toEqual(["5", "4"]);
  expect(getActiveTheme().id).toBe("5");
});

it("likes, copies and takes over a playlist's tracks", async () => {
  Object.assign(replies, {
    "GET /playlists/shared/5/": playlist,
    "POST /playlists/p/like/": { plays: 4, likes: 9, liked: true },
    "POST /playlists/shared/5/": { playlist: { name: "Дождь" } },
    "POST /playlists/tracks/": { already: true },
  });
  show("/pl/5");
  await tap("Лайкнуть плейлист");
  // The playlist came with 1 like, so 9 shows that the number is taken from the server's reply and
  // not counted up.
  expect((await screen.findByRole("button", { name: "Убрать лайк" })).textContent).toBe("9");
  await tap("Себе");
  await screen.findByText("У вас");
  await tap("Треки");
  // This button exists only in the opened list, hence the tap on "Треки" before it.
  await tap("В «Мою музыку»");
  await screen.findByRole("button", { name: "Добавлено в «Мою музыку»" });
  const said = toasts.get().map(({ text }) => text);
  // The track was there already, as the reply's `already` says, so its toast differs from that of
  // a fresh one. The like gives no toast.
  expect(said).toEqual(["Плейлист «Дождь» у вас", "Уже есть в «Моей музыке»"]);
});

it("knows the user's own playlist, whatever the case of the name", async () => {
  // The user is "Анна", with a capital letter.
  replies["GET /playlists/shared/5/"] = { ...playlist, owner: "анна" };
  show("/pl/5");
  await screen.findByText("Ваш");
  expect(screen.queryByRole("button", { name: "Лайкнуть плейлист" })).toBeNull();
});

it("drops the answer for a link that isn't shown any more", async () => {
  // Replaced by the real `resolve` as soon as the first link is asked for.
  let answerFirst = (_: Response) => {};
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", (url: string, request: RequestInit) =>
    url.includes("/first/")
      ? new Promise<Response>((resolve) => {
          answerFirst = resolve;
        })
      : fetch(url, request),
  );
  replies["GET /channels/by-handle/second/"] = { ...channel, name: "Второй" };
  const { rerender } = render(<LinkCard url={`${WEB}/c/first`} text="" />);
  // The same component stays mounted and only its address changes, so the first request is still
  // open when the second begins.
  rerender(<LinkCard url={`${WEB}/c/second`} text="" />);
  await screen.findByText("Второй");
  answerFirst(Response.json({ ...channel, name: "Первый" }));
  await new Promise((resolve) => setTimeout(resolve, 20));
  // Throws if the late "Первый" has taken the place of the name shown.
  screen.getByText("Второй");
});
