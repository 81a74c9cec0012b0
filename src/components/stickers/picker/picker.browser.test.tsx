/*
 * Mounts the picker in a real browser and drives it as a user would, against a server that lives
 * in this file. The stubbed fetch answers from `packs` and `contents`, unless `answer` gives a
 * reply of its own; what the panel writes lands in `sent`, and what it tells its parent lands in
 * `heard`. The stub never changes its own data, so a test that adds or deletes something must
 * alter `packs` or `contents` before the panel reads them again. Stores and caches outlast a test,
 * so the setup puts them back before each one.
 */
import "@/styles/index.css";
import { act, cleanup, fireEvent, render, screen, waitFor, within } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { setLanguage } from "@/platform/i18n";
import { toasts } from "@/platform/toast";
import type { Sticker, StickerPack } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { ownProfile } from "@/stores/profile";
import { emojiPacks, stickerPickerCache, tellPacksChanged } from "@/stores/stickers";
import type { StickerPickerProps } from ".";
import { PanelGround } from "./PanelGround";
import StickerPicker from "./StickerPicker";

/**
 * An inline picture: its address holds no "/api", so the stub below hands it to the real fetch,
 * and no server is needed.
 */
const SVG = "data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'/>";
/**
 * The id doubles as the emoji, so one string names a sticker in the page, in the callbacks and in
 * the cache.
 */
const sticker = (id: string, fields: Partial<Sticker> = {}): Sticker => ({
  id,
  file_url: SVG,
  emoji: id,
  ...fields,
});

/**
 * The server's list of packs. Tests replace the array to play a change made on the server.
 */
let packs: StickerPack[];
/**
 * Stickers by pack id; a pack without an entry is answered with an empty list.
 */
let contents: Record<string, Sticker[]>;
/** Takes the place of the usual answer. */
let answer: (
  request: string,
  body: Record<string, unknown>,
) => Response | undefined | Promise<Response | undefined>;
/**
 * Requests other than GET, noted before they are answered: a refused one is here too.
 */
let sent: Array<[request: string, body: Record<string, unknown>]>;
/**
 * One entry per callback: its short name, then the arguments exactly as the panel passed them.
 */
let heard: unknown[][];

/**
 * The textarea stands in for the composer's field, outside the panel, so that a test can see
 * whether a tap takes the focus away. Given props come last and win over the listening callbacks.
 */
function show(props: Partial<StickerPickerProps> = {}) {
  const hear =
    (what: string) =>
    (...words: unknown[]) =>
      void heard.push([what, ...words]);
  return render(
    <>
      <textarea aria-label="field" />
      <StickerPicker
        onSelect={hear("sticker")}
        onSelectSound={hear("sound")}
        onInsertEmoji={hear("emoji")}
        {...props}
      />
    </>,
  );
}

// Sets up a signed-in user "me" with the stickers tab open. The four packs pair each kind, sticker
// and emoji, with an own and a foreign author, which is what decides the rights tested below.
beforeEach(async () => {
  localStorage.clear();
  localStorage.setItem("access_token", "token");
  localStorage.setItem("velk:picker-tab", "stickers");
  setLanguage("ru");
  ownProfile.set({ id: "me", username: "me" });
  packs = [
    { id: "mine", name: "Мой", kind: "sticker", author: "me" },
    { id: "open", name: "Общий", kind: "sticker", author: "other", open_add: true },
    { id: "signs", name: "Знаки", kind: "emoji", author: "me" },
    { id: "saved", name: "Чужие", kind: "emoji", author: "other" },
  ];
  contents = {
    mine: [sticker("кот"), sticker("пёс", { keyword: "гав" })],
    open: [sticker("ёж")],
    signs: [sticker("🔥")],
    saved: [sticker("👋", { repaint: true })],
  };
  answer = () => undefined;
  sent = [];
  heard = [];
  // Taken before the stub replaces it: a call to the global from within the stub would come back
  // to the stub without end.
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", async (url: string, { method = "GET", body }: RequestInit = {}) => {
    const path = /\/api(\/.*)/.exec(url)?.[1];
    if (!path) return fetch(url);
    const request = `${method} ${path}`;
    // JSON bodies are parsed; for a form just its file is kept. A GET has no body and yields an
    // undefined file.
    const fields =
      typeof body === "string" ? JSON.parse(body) : { file: (body as FormData | undefined)?.get("file") };
    if (method !== "GET") sent.push([request, fields]);
    // Awaited, so a test can hold a reply back with a promise of its own. Undefined lets the usual
    // answer through.
    const special = await answer(request, fields);
    if (special) return special;
    if (path.startsWith("/sticker-packs/my")) return Response.json(packs);
    const pack = /pack=(\w+)/.exec(path)?.[1];
    if (pack) return Response.json(contents[pack] ?? []);
    if (path === "/stickers/upload/") return Response.json({ file_url: SVG, file_name: fields.file.name });
    return Response.json(path.startsWith("/stickers/recent") ? { stickers: [] } : { id: "new" });
  });
  // Module state survives unmounting. Without these resets a test would start with the packs,
  // stickers and notes of the one before it.
  forgetSharedReads();
  tellPacksChanged();
  stickerPickerCache.stickers.clear();
  stickerPickerCache.lastPackId = null;
  for (const { id } of toasts.get()) toasts.set((list) => list.filter((entry) => entry.id !== id));
  // Some tests press at coordinates or compare scroll offsets, which depend on the size of the
  // window.
  await page.viewport(800, 600);
});
// Runs after failures too, so a test that breaks off while time is faked doesn't stop the clock
// for the next one.
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/**
 * Reads the page anew at each call: an index means the sticker that stands there now, not one seen
 * earlier.
 */
const cells = () => [...document.querySelectorAll<HTMLElement>("[data-sticker]")];
const names = () => cells().map((cell) => cell.getAttribute("aria-label"));
/**
 * Waits for the button, as packs appear after their list has loaded.
 */
const tab = (name: string) => screen.findByRole("button", { name });
const notes = () => toasts.get().map(({ text }) => text);

// The first opening fills the cache with both packs; the second has to live on it while the pack
// list fails and one pack's answer is held back.
it("opens the second time with all that it showed, never with another pack's stickers, and keeps it without a network", async () => {
  const first = show();
  await waitFor(() => expect(names()).toEqual(["кот", "пёс"]));
  await userEvent.click(await tab("Общий"));
  await waitFor(() => expect(names()).toEqual(["ёж"]));
  first.unmount();

  // A promise's executor runs at once, so `release` is the real resolver before anyone can call
  // it.
  let release = () => {};
  const late = new Promise<void>((resolve) => {
    release = resolve;
  });
  answer = async (request) => {
    if (/pack=open/.test(request)) await late;
    return /my_packs/.test(request) ? Response.json({}, { status: 400 }) : undefined;
  };
  show();
  // Checked without waiting: the stickers must be there with the first drawing, before any answer.
  expect(names()).toEqual(["ёж"]);
  await userEvent.click(await tab("Мой"));
  expect(names()).toEqual(["кот", "пёс"]);
  // The answer for "open" arrives while "mine" is shown, and must not replace what is on the
  // screen.
  await act(async () => release());
  // That something doesn't happen can't be waited for, so a wrong redraw gets 50 ms to show
  // itself.
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  expect(names()).toEqual(["кот", "пёс"]);
  expect([screen.queryByText("Наборов пока нет"), stickerPickerCache.stickers.get("open")?.[0]?.id]).toEqual([
    null,
    "ёж",
  ]);
});

// Either the list of packs or the contents of one pack is lost, in both tabs: each of the four
// cases needs its own second try.
it.each([
  ["stickers", /my_packs/, "кот"],
  ["stickers", /pack=mine/, "кот"],
  ["emoji", /my_packs/, "🔥"],
  ["emoji", /pack=signs/, "🔥"],
])("shows in %s what it couldn't load, %s, once the connection is back", async (tabId, lost, missing) => {
  localStorage.setItem("velk:picker-tab", tabId);
  // Emoji packs kept from an earlier test would show the very emoji that is meant to be missing.
  emojiPacks.set([]);
  // Counts the failed requests: the absence below proves something only after one was really
  // refused.
  let tries = 0;
  answer = (request) => {
    if (!lost.test(request)) return undefined;
    tries += 1;
    return Response.json({}, { status: 500 });
  };
  show({ standardEmoji: false });
  await waitFor(() => expect(tries).toBeGreaterThan(0));
  await act(() => new Promise((resolve) => setTimeout(resolve, 200)));
  expect(screen.queryByRole("button", { name: missing })).toBeNull();
  // The server recovers before the event is raised, so the reading that the event sets off
  // succeeds.
  answer = () => undefined;
  window.dispatchEvent(new Event("online"));
  await screen.findByRole("button", { name: missing });
});

it("shows a pack that is saved from a message while the panel is open", async () => {
  show();
  await tab("Мой");
  // The server's list changes first and the shared reads are dropped next; the panel is told last,
  // so that its new reading finds the new pack.
  packs = [...packs, { id: "new", name: "Новый", kind: "sticker", author: "other" }];
  forgetSharedReads(); // as after every change
  act(() => tellPacksChanged("new"));
  await tab("Новый");
});

// Covers three outcomes of a press on a sticker: a tap, a press that slides off, and one held long
// enough.
it("sends a sticker for a tap, offers effects for a long press, and does nothing for a slip", async () => {
  show();
  await waitFor(() => expect(cells()).toHaveLength(2));
  await userEvent.click(screen.getByRole("textbox", { name: "field" }));
  await userEvent.click(cells()[0]!);
  // Taking the entries out with `splice(0)` leaves `heard` empty, so the later checks see new
  // calls alone. The undefined third argument means no effect was chosen.
  expect(heard.splice(0)).toMatchObject([["sticker", { id: "кот" }, undefined]]);
  expect(document.activeElement).toBe(screen.getByRole("textbox", { name: "field" }));

  // Just the two timeout functions are faked; everything else in the browser keeps its own time.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const press = { pointerType: "mouse", button: 0 };
  fireEvent.pointerDown(cells()[1]!, press);
  // 300 ms, a slip off the sticker, then 300 ms more: 600 ms in all would be past the 450 ms that
  // open the menu below, so its absence shows that leaving cancels the press.
  vi.advanceTimersByTime(300);
  fireEvent.pointerOut(cells()[1]!, { relatedTarget: document.body });
  vi.advanceTimersByTime(300);
  expect(screen.queryByRole("menu")).toBeNull();

  fireEvent.pointerDown(cells()[1]!, press);
  act(() => void vi.advanceTimersByTime(450));
  // Real time has to be back before `findByRole`, which itself waits with timers.
  vi.useRealTimers();
  const effect = await screen.findByRole("menuitem", { name: /^Ярость/ });
  // The click that follows when a long press is let go: it must not send the sticker as well.
  fireEvent.click(cells()[1]!, { detail: 1 });
  expect(heard).toEqual([]);
  fireEvent.click(effect);
  expect(heard).toMatchObject([["sticker", { id: "пёс" }, "rage"]]);
  expect(screen.queryByRole("menu")).toBeNull();
  // The newest comes first: "кот" went out with the tap, "пёс" after it with the effect.
  expect(stickerPickerCache.stickers.get("__recent__")?.map(({ id }) => id)).toEqual(["пёс", "кот"]);
});

// Four files meet four fates: the first gets a keyword, the second is refused by the server, the
// third goes in without a keyword, and the fourth is left out. Meanwhile another pack and another
// tab are opened.
it("puts files into the pack that was open when they were chosen, whatever becomes of one of them", async () => {
  show();
  await waitFor(() => expect(cells()).toHaveLength(2));
  let release = () => {};
  const upload = new Promise<void>((resolve) => {
    release = resolve;
  });
  answer = async (request, { file }) => {
    if (request !== "POST /stickers/upload/") return undefined;
    // All uploads wait for the same promise, so none is finished while the user moves on.
    await upload;
    const isTooLarge = (file as File).name === "2.gif";
    return isTooLarge ? Response.json({ error: "Слишком большой" }, { status: 400 }) : undefined;
  };
  const gif = (name: string) => new File(["x"], name, { type: "image/gif" });
  const field = document.querySelector<HTMLInputElement>('input[accept="image/*,video/*"]')!;
  await userEvent.upload(field, ["1.gif", "2.gif", "3.gif", "4.gif"].map(gif));

  const keyword = await screen.findByRole("textbox", { name: "привет" });
  // Typed with spaces and 40 letters "я"; the request below carries "окей" and 36 of them. So
  // spaces are dropped and the keyword is cut to 40 characters.
  await userEvent.type(keyword, ` о кей ${"я".repeat(40)}`);
  await userEvent.keyboard("{Enter}");
  await userEvent.click(await tab("Общий"));
  await waitFor(() => expect(names()).toEqual(["ёж"]));
  await userEvent.click(screen.getByRole("tab", { name: "Звуки" }));
  release();
  // The sheet now asks about the second file, with the third and fourth behind it; each answer
  // lowers the number by one.
  await screen.findByText("Ещё в очереди: 2");
  await userEvent.click(screen.getByRole("button", { name: "Без макроса" }));
  await screen.findByText("Ещё в очереди: 1");
  // a press beside the sheet adds the file without a keyword, Escape leaves it out
  await userEvent.click(document.querySelector(".dialog-scrim")!, { position: { x: 5, y: 5 } });
  await waitFor(() => expect(screen.queryByText(/Ещё в очереди/)).toBeNull());
  await screen.findByRole("dialog", { name: "Макрос стикера" });
  // The server's pack grows before the last sheet closes, so a reading after the uploads finds
  // four stickers.
  contents.mine = [...contents.mine!, sticker("1"), sticker("3")];
  await userEvent.keyboard("{Escape}");

  // The cache of "mine" is brought up to date although "open" is the pack chosen in the panel.
  await waitFor(() => expect(stickerPickerCache.stickers.get("mine")).toHaveLength(4));
  await userEvent.click(screen.getByRole("tab", { name: "Стикеры" }));
  expect([names(), notes()]).toEqual([["ёж"], ["Слишком большой", "Добавлено: 2"]]);
  const created = sent.filter(([request]) => request === "POST /stickers/").map(([, body]) => body);
  // The pack had two stickers, so the new ones get the orders 2 and 3: the refused file between
  // them leaves no gap.
  expect(created).toMatchObject([
    { pack: "mine", file_name: "1.gif", order: 2, keyword: `окей${"я".repeat(36)}` },
    { pack: "mine", file_name: "3.gif", order: 3 },
  ]);
});

// The upload outlives the panel that began it. The sticker must reach the second panel, which
// knows nothing of the file.
it("shows a sticker that arrives after the panel was closed and opened again", async () => {
  const first = show();
  await waitFor(() => expect(cells()).toHaveLength(2));
  let release = () => {};
  const upload = new Promise<void>((resolve) => {
    release = resolve;
  });
  answer = async (request) => {
    if (request === "POST /stickers/upload/") await upload;
    return undefined;
  };
  const field = document.querySelector<HTMLInputElement>('input[accept="image/*,video/*"]')!;
  await userEvent.upload(field, new File(["x"], "1.gif", { type: "image/gif" }));
  await userEvent.click(await screen.findByRole("button", { name: "Без макроса" }));
  first.unmount();
  show();
  // Two stickers are awaited before the upload is released, so the third can't come from the
  // second panel's first reading.
  await waitFor(() => expect(cells()).toHaveLength(2));
  contents.mine = [...contents.mine!, sticker("1")];
  release();
  await waitFor(() => expect(cells()).toHaveLength(3));
});

// Goes from a foreign pack that is open to additions to an own one: adding is allowed in the
// former, while its switch and the editing of its stickers are missing.
it("keeps to the pack's owner what only they may do, and undoes what the server refuses", async () => {
  show();
  fireEvent.contextMenu(await tab("Общий"), { clientX: 200, clientY: 300 });
  const menu = await screen.findByRole("dialog", { name: "Общий" });
  expect(within(menu).queryByRole("switch")).toBeNull();
  within(menu).getByRole("button", { name: "Убрать из моих" });
  await userEvent.keyboard("{Escape}");

  await userEvent.click(await tab("Общий"));
  await waitFor(() => expect(names()).toEqual(["ёж"]));
  expect(screen.getByRole("button", { name: "Добавить стикеры" })).toBeTruthy();
  expect(screen.queryByRole("button", { name: "Изменить стикеры" })).toBeNull();

  await userEvent.click(await tab("Мой"));
  await userEvent.click(screen.getByRole("button", { name: "Действия с набором" }));
  answer = (request) =>
    request.startsWith("PATCH") ? Response.json({ detail: "Нельзя" }, { status: 403 }) : undefined;
  // The same element is looked at again after the refusal: the switch has to go back to off, and
  // the server's own words appear as a note.
  const open = screen.getByRole("switch");
  await userEvent.click(open);
  await waitFor(() => expect(notes()).toEqual(["Нельзя"]));
  expect(open.getAttribute("aria-checked")).toBe("false");

  answer = () => undefined;
  // The stub answers DELETE without removing anything, so the pack is taken out of the list here,
  // before the panel asks for it.
  packs = packs.filter(({ id }) => id !== "mine");
  await userEvent.click(screen.getByRole("button", { name: "Удалить набор у всех" }));
  await userEvent.click(
    within(await screen.findByRole("alertdialog")).getByRole("button", { name: "Удалить" }),
  );
  // With the open pack gone, the panel moves to one that is left.
  await waitFor(() => expect(names()).toEqual(["ёж"]));
  expect(sent.at(-1)?.[0]).toBe("DELETE /sticker-packs/mine/");
});

// While editing, a tap opens the sticker's settings instead of sending it; the empty `heard` at
// the end confirms this for both taps.
it("changes and deletes own stickers while one edits them", async () => {
  show();
  await userEvent.click(await screen.findByRole("button", { name: "Изменить стикеры" }));
  await userEvent.click(cells()[1]!);
  const field = await screen.findByRole("textbox", { name: /^Макрос/ });
  expect((field as HTMLInputElement).value).toBe("гав");
  await userEvent.clear(field);
  await userEvent.keyboard("{Enter}");
  await waitFor(() => expect(cells()[1]!.textContent).toBe(""));
  // An emptied keyword is sent as an empty string, not left out, and the id is percent-encoded in
  // the path.
  expect(sent.at(-1)).toEqual([
    "PATCH /stickers/пёс/".replace("пёс", encodeURIComponent("пёс")),
    { keyword: "" },
  ]);
  await userEvent.click(cells()[0]!);
  await userEvent.click(await screen.findByRole("button", { name: "Удалить" }));
  // `contents` still holds "кот", so the panel itself takes the deleted sticker off the screen.
  await waitFor(() => expect(names()).toEqual(["пёс"]));
  expect(heard).toEqual([]);
});

// Both emoji can be picked, but binding is offered for the one whose pack is the user's own.
it("picks own emoji with a tap and binds them after a long press", async () => {
  localStorage.setItem("velk:picker-tab", "emoji");
  show({ standardEmoji: false });
  const own = await screen.findByRole("button", { name: "🔥" });
  const saved = screen.getByRole("button", { name: "👋" });
  await userEvent.click(own);
  await userEvent.click(saved);
  // The picture goes along with the text, and `repaint` is passed on where the sticker has it.
  expect(heard.splice(0)).toEqual([
    ["emoji", "🔥", { id: "🔥", url: SVG }],
    ["emoji", "👋", { id: "👋", url: SVG, repaint: true }],
  ]);
  // for a long press, phones raise "contextmenu" before the panel's own time is up
  fireEvent.pointerDown(own, { pointerType: "touch" });
  // The early "contextmenu" already counts as the long press, so the click after it must pick
  // nothing.
  fireEvent.contextMenu(own);
  fireEvent.click(own, { detail: 1 });
  expect(heard).toEqual([]);
  await userEvent.click(await screen.findByRole("button", { name: "Привязать" }));
  const field = screen.getByRole("textbox", { name: "К какому эмодзи привязать" });
  await userEvent.fill(field, "🔥🔥");
  await userEvent.keyboard("{Enter}");
  // Two emoji are turned down by the panel itself: a note appears and no request leaves.
  expect([notes(), sent]).toEqual([["Нужен один обычный эмодзи"], []]);
  await userEvent.clear(field);
  // a second time before the answer
  for (let press = 0; press < 2; press++) fireEvent.submit(field.closest("form")!);
  // An empty field takes the binding off, sent as null. `toMatchObject` also compares the length
  // of the array, so the second submit must not have sent another request.
  await waitFor(() => expect(notes()).toContain("Привязка снята"));
  expect(sent).toMatchObject([[expect.stringMatching("PATCH"), { emoji: null }]]);
  fireEvent.contextMenu(saved);
  expect(screen.queryByRole("button", { name: "Привязать" })).toBeNull();
});

it("picks the same recent emoji with each of several quick presses, and only then puts it first", async () => {
  localStorage.setItem("velk:picker-tab", "emoji");
  localStorage.setItem("velk:emoji-recent", '["1f600","1f601","1f602"]');
  show();
  await screen.findByText("Недавние");
  const recent = () => [...document.querySelectorAll<HTMLElement>("[data-section=recent] [data-code]")];
  // Measured once, before the first press. Each press then hits whatever lies at that point, so a
  // list reordered too early would give another emoji.
  const { x, y, width, height } = recent()[2]!.getBoundingClientRect();
  for (let press = 0; press < 3; press++) {
    // draws at once what the press has changed, and lets no time pass
    fireEvent.click(document.elementFromPoint(x + width / 2, y + height / 2)!);
  }
  expect(heard).toEqual(Array(3).fill(["emoji", "😂"]));
  // The order changes a full second after the last press, which is as long as `waitFor` waits by
  // default; hence the longer limit.
  await waitFor(() => expect(recent().map(({ title }) => title)).toEqual(["😂", "😀", "😁"]), {
    timeout: 5000,
  });
});

it("finds, remembers and groups standard emoji, and comes back to where one was", async () => {
  localStorage.setItem("velk:picker-tab", "emoji");
  const first = show();
  const search = screen.getByRole("searchbox", { name: "Найти эмодзи" });
  await screen.findByText("Смайлики");
  await userEvent.fill(search, "red heart");
  await userEvent.click(screen.getByTitle("❤️"));
  expect(heard).toEqual([["emoji", "❤️"]]);
  // Stored by code, not as text: the code points in hex, joined by an underscore.
  expect(localStorage.getItem("velk:emoji-recent")).toBe('["2764_fe0f"]');
  await userEvent.clear(search);
  await userEvent.click(screen.getByRole("button", { name: "Занятия" }));
  const pumpkin = await screen.findByTitle("🎃");
  const area = pumpkin.closest<HTMLElement>(".overflow-y-auto")!;
  // until it has glided there: on a busy machine it rests on its way, too
  const place = pumpkin.closest("section")!.offsetTop - 4;
  // A place near the top would prove nothing, since a new area starts at 0 anyway.
  expect(place).toBeGreaterThan(500);
  // The precision -1 allows for a difference of less than 5 px.
  await waitFor(() => expect(area.scrollTop).toBeCloseTo(place, -1));
  first.unmount();
  // as at the next start, when the own packs load last
  emojiPacks.set([]);
  show();
  await screen.findByRole("heading", { name: "Знаки" });
  await waitFor(() =>
    expect(screen.getByTitle("🎃").closest(".overflow-y-auto")!.scrollTop).toBeCloseTo(place, -1),
  );
});

// The stored offset can't be applied while the list is empty. Sixty rows make the content long
// enough to reach 300 once they arrive.
it("opens the actions where one left them, though they come later", async () => {
  localStorage.setItem("velk:picker-tab", "actions");
  localStorage.setItem("velk:scroll:actions", "300");
  const actions = Array.from({ length: 60 }, (_, at) => ({
    id: `${at}`,
    name: `Дело ${at}`,
    verb: "делает",
  }));
  answer = (request) => (request.startsWith("GET /actions/") ? Response.json({ actions }) : undefined);
  show({ onSelectAction: () => {} });
  const action = await screen.findByRole("button", { name: /Дело 0$/ });
  expect(action.closest(".overflow-y-auto")!.scrollTop).toBe(300);
});

// Draws the placeholder directly, as failing to load the panel's code would be hard to bring about
// here.
it("says when its code can't be had, as without a network", () => {
  const ground = { onSelect: () => {}, onSelectSound: () => {} };
  const { rerender } = render(<PanelGround {...ground} hasFailed={false} />);
  expect(screen.queryByRole("status")).toBeNull();
  rerender(<PanelGround {...ground} hasFailed />);
  screen.getByText("Не удалось загрузить");
});
