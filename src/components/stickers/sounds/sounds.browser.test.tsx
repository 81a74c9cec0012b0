/*
 * Runs the sound picker and the pack pages in a browser against a replaced fetch. A test fills
 * `answers`, renders, and works the screen by its visible names; what counts is what is drawn,
 * which toasts appear and which changing requests land in `sent`. The setup stores a token and
 * fixes Russian, since the texts are matched in that language. Toasts live outside the components,
 * so they are emptied after each test along with mocks and timers.
 */
import "@/styles/index.css";
import { act, cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { MemoryRouter, Route, Routes, useLocation } from "react-router";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { setLanguage } from "@/platform/i18n";
import { toasts } from "@/platform/toast";
import type { NotificationSound, SoundPack } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import ProfileSoundPacks from "./ProfileSoundPacks";
import SoundPackNew from "./SoundPackNew";
import SoundPackPage from "./SoundPackPage";
import SoundPicker from "./SoundPicker";

/** What the service answers by method and path; a number is a status. */
let answers: Record<string, unknown>;
/**
 * Method and path of requests other than GET, in order; reads aren't recorded, so a repeated one
 * can't upset a test.
 */
let sent: string[];

beforeEach(() => {
  localStorage.setItem("access_token", "token");
  setLanguage("ru");
  forgetSharedReads();
  [answers, sent] = [{}, []];
  vi.stubGlobal("fetch", async (url: string, { method = "GET" }: RequestInit = {}) => {
    // Takes what follows "/api" and drops a closing `_` parameter with its "?" or "&":
    // "/api/sounds/?_=k3" gives "/sounds/". Without "/api" the path is undefined and the reply is
    // a 404.
    const [, path] = /\/api(\/.*?)[?&]?(?:_=\w+)?$/.exec(url) ?? [];
    const request = `${method} ${path}`;
    if (path && method !== "GET") sent.push(request);
    const answer = answers[request] ?? 404;
    return typeof answer === "number" ? Response.json({}, { status: answer }) : Response.json(answer);
  });
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  toasts.set([]);
});
const said = () => toasts.get().map(({ text }) => text);

const bells: NotificationSound[] = [
  { id: "1", name: "Динь", url: "/media/1", pack: "p", pack_name: "Звоны" },
  { id: "2", name: "Дон", url: "/media/2", pack: "q", pack_name: "Колокола" },
];

// Sound "2" belongs to the second pack, so only that one may start unfolded and the first pack's
// sound must not be drawn.
it("opens at the chosen sound, and tells a held header from a tapped one", async () => {
  answers["GET /sounds/"] = bells;
  const pick = vi.fn();
  render(<SoundPicker title="Мой звук" current="2" onPick={pick} onClose={() => {}} />);
  await screen.findByRole("button", { name: "Дон" });
  expect(screen.queryByRole("button", { name: "Динь" })).toBeNull();

  // Faked only now, because findByRole above waits on real timers.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const header = screen.getByRole("button", { name: /^Звоны/ });
  const touch = { pointerType: "touch", pointerId: 1 };
  const shares = () => screen.queryAllByRole("button", { name: "Поделиться паком" }).length;
  fireEvent.pointerDown(header, touch);
  // One millisecond past HOLD_MS in holding.ts, with the finger still down.
  act(() => vi.advanceTimersByTime(451));
  // the browser reports the same long press as a right click
  fireEvent.contextMenu(header);
  fireEvent.pointerUp(header, touch);
  // Lifting the finger ends in a click as well. It must not unfold the held pack: one share
  // button, and the header still closed.
  fireEvent.click(header, { detail: 1 });
  expect([shares(), header.ariaExpanded]).toEqual([1, "false"]);
  // No time passes between down and up, so this is a tap: it unfolds the pack and makes its sound
  // reachable below.
  fireEvent.pointerDown(header, touch);
  fireEvent.pointerUp(header, touch);
  fireEvent.click(header, { detail: 1 });
  fireEvent.click(screen.getByRole("button", { name: "Динь" }));
  fireEvent.click(screen.getByRole("button", { name: "Без звука" }));
  expect(pick.mock.calls).toEqual([[bells[0]], [null]]);
});

it("doesn't call a list empty that couldn't be had, and shows it when it can", async () => {
  answers["GET /sounds/added/"] = 500;
  render(
    <MemoryRouter>
      <ProfileSoundPacks />
    </MemoryRouter>,
  );
  // Real time for the refused request to settle; the loading text must still be there afterwards.
  await act(() => new Promise((resolve) => setTimeout(resolve, 200)));
  screen.getByText("Загрузка…");
  answers["GET /sounds/added/"] = { packs: [{ id: "p", name: "Звоны" }] };
  window.dispatchEvent(new Event("online"));
  await screen.findByText("Звоны");
});

it("removes a pack once, however often that is pressed", async () => {
  answers["GET /sounds/added/"] = { packs: [{ id: "p", name: "Звоны" }] };
  answers["DELETE /sounds/pack/p/subscribe/"] = {};
  render(
    <MemoryRouter>
      <ProfileSoundPacks />
    </MemoryRouter>,
  );
  const remove = await screen.findByRole("button", { name: "Убрать" });
  // Both clicks come before the DELETE is answered; one request and one toast must result.
  fireEvent.click(remove);
  fireEvent.click(remove);
  await waitFor(() => expect(screen.queryByText("Звоны")).toBeNull());
  expect([sent, said()]).toEqual([["DELETE /sounds/pack/p/subscribe/"], ["«Звоны» убран"]]);
});

it("shows no pack without its sounds, however many a search finds", async () => {
  // Three sounds for each of 100 packs: sounds 1, 101 and 201 share "Пак 1", hence the header "Пак
  // 1 3" below.
  const many = Array.from({ length: 300 }, (_, at) => ({
    id: `${at}`,
    name: `Звук ${at}`,
    url: `/media/${at}`,
    pack: `p${at % 100}`,
    pack_name: `Пак ${at % 100}`,
  }));
  answers["GET /sounds/"] = many;
  render(<SoundPicker title="Мой звук" onPick={() => {}} onClose={() => {}} />);
  await screen.findByRole("button", { name: "Пак 1 3" });
  await userEvent.fill(screen.getByRole("searchbox"), "звук");
  const packs = () => [...document.querySelectorAll("section")];
  const drawn = packs().length;
  // Only part of the packs is drawn at first, yet each drawn one must hold a sound button;
  // scrolling to the last brings more.
  expect(drawn).toBeLessThan(100);
  expect(packs().filter((pack) => !pack.querySelector("[aria-pressed]"))).toEqual([]);
  packs().at(-1)!.scrollIntoView();
  await waitFor(() => expect(packs().length).toBeGreaterThan(drawn));
});

/**
 * Rendered outside the routes, so it still tells path and query when navigation ends at the empty
 * catch-all route.
 */
const Place = () => <p data-testid="place">{useLocation().pathname + useLocation().search}</p>;
const open = (path: string) =>
  render(
    <MemoryRouter initialEntries={[path]}>
      <Place />
      <Routes>
        <Route path="/new" element={<SoundPackNew />} />
        <Route path="/sp/:id" element={<SoundPackPage />} />
        <Route path="*" element={null} />
      </Routes>
    </MemoryRouter>,
  );
const place = () => screen.getByTestId("place").textContent;

it("makes one pack even when a file is no sound, and goes to it", async () => {
  const pack: SoundPack = { id: "new", name: "Звоны", mine: true, sounds: [], sounds_count: 1 };
  // One of the two files is refused, yet the pack exists: both facts must be told, and the page
  // must still move on.
  answers["POST /sounds/pack/"] = { pack, failed: ["b.mp3"] };
  answers["GET /sounds/pack/new/"] = pack;
  open("/new");
  const create = screen.getByRole("button", { name: "Создать" });
  // The first press lacks a name, the next one has a name but no sound. Neither may send anything,
  // so the later upload leaves a single POST in `sent`.
  await userEvent.click(create);
  await userEvent.fill(screen.getByRole("textbox", { name: "Название пака" }), "Звоны");
  await userEvent.click(create);
  expect(said()).toEqual(["Придумайте название пака", "Добавьте хотя бы один звук"]);
  const files = [new File(["a"], "a.mp3"), new File(["b"], "b.mp3")];
  await userEvent.upload(screen.getByLabelText("Добавить звуки"), files);
  await userEvent.click(create);
  await waitFor(() => expect(place()).toBe("/sp/new"));
  expect(said()).toEqual(expect.arrayContaining(["Не обработано звуков: 1", "Пак создан"]));
  expect(sent).toEqual(["POST /sounds/pack/"]);
});

it("marks the sound that was tapped last, whatever becomes of the one before", async () => {
  answers["GET /sounds/pack/p/"] = { id: "p", name: "Звоны", sounds: bells } satisfies SoundPack;
  const plays: Array<{ resolve: () => void; reject: (error: Error) => void }> = [];
  // Playback is settled by hand: `plays[n]` belongs to the nth call, counted from 0, so outcomes
  // can arrive in any order.
  vi.spyOn(HTMLMediaElement.prototype, "play").mockImplementation(
    () => new Promise((resolve, reject) => plays.push({ resolve, reject })),
  );
  const { unmount } = open("/sp/p");
  const [first, second] = [
    await screen.findByRole("button", { name: "Динь" }),
    screen.getByRole("button", { name: "Дон" }),
  ];
  const marked = () => [first, second].map((row) => row!.ariaPressed);
  fireEvent.click(first!);
  fireEvent.click(second!);
  await act(async () => {
    plays[1]!.resolve();
    // The earlier sound fails only after the later one has started. That must neither clear the
    // mark nor show a toast.
    plays[0]!.reject(new DOMException("", "AbortError"));
  });
  expect([marked(), said()]).toEqual([["false", "true"], []]);
  // Now the newest sound itself fails with an ordinary error: the mark of the other is gone and
  // the failure is told.
  fireEvent.click(first!);
  await act(async () => plays[2]!.reject(new Error()));
  expect([marked(), said()]).toEqual([["false", "false"], ["Не удалось воспроизвести"]]);
  unmount();

  // Without a token the same address leads to sign-in, with the way back encoded in `next`:
  // "/sp/p" becomes "%2Fsp%2Fp".
  localStorage.removeItem("access_token");
  open("/sp/p");
  await waitFor(() => expect(place()).toBe("/auth?next=%2Fsp%2Fp"));
});
