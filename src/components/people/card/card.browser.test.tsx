/*
 * Drives the profile card, the report sheet and the avatar zoom in a real browser, with the server
 * played by a stubbed fetch. A test puts its answers into `replies` under keys such as "POST
 * /chats/", clicks as a user would, then checks the toasts, the bodies gathered in `sent` and the
 * calls of `onClose`. These stores are shared by the whole module, so they are filled anew before
 * each test, and the toasts are emptied after it.
 */
import "@/styles/index.css";
import { cleanup, render, screen, waitFor } from "@testing-library/react";
import type { ComponentProps } from "react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { ReportSheet } from "@/components/people/report";
import { setLanguage } from "@/platform/i18n";
import { lendNavigator } from "@/platform/links";
import { toasts } from "@/platform/toast";
import type { ProfileRecord } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { AvatarZoom } from ".";
import UserProfileModal from "./UserProfileModal";

/**
 * He has no `is_bot`, so writing to him goes through `findDirectChat` and not through `startBot`.
 */
const boris: ProfileRecord = { id: "boris", username: "Борис", bio: "Чиню велосипеды" };
/**
 * The status may be left out and then counts as 200.
 */
type Reply = [reply: unknown, status?: number];

let replies: Record<string, Reply>;
/**
 * Holds the requests other than GET, in the order they were made.
 */
let sent: Array<[route: string, body: unknown]>;
/** Answers wait for this promise. */
let held: Promise<void> | undefined;

beforeEach(() => {
  localStorage.setItem("access_token", "token");
  setLanguage("ru");
  // Reads shared between callers outlive a test, so they are dropped here; otherwise an earlier
  // answer could stand in for the one set up below.
  forgetSharedReads();
  sent = [];
  held = undefined;
  replies = {
    "GET /profiles/boris/": [boris],
    "GET /blocks/": [{ blocked: [] }],
    "GET /saved-images/": [{ count: 0, items: [] }],
  };
  vi.stubGlobal("fetch", async (address: string, { method = "GET", body }: RequestInit = {}) => {
    // The key is the method and the path behind "/api": a GET of "/api/blocks/?x=1" becomes "GET
    // /blocks/". The query is not part of it.
    const route = `${method} ${new URL(address, location.href).pathname.replace(/^.*\/api/, "")}`;
    // Recorded before the wait on `held`, so a request counts as sent even while its answer is
    // kept back.
    if (method !== "GET") sent.push([route, JSON.parse(String(body ?? "{}"))]);
    await held;
    // Looked up after the wait, so the reply that counts is the one set when the answer goes out.
    // A route without an entry answers 404 with an empty object.
    const [reply, status = 200] = replies[route] ?? [{}, 404];
    return Response.json(reply, { status });
  });
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
  toasts.set([]);
});

const said = () => toasts.get().map(({ text }) => text);
const button = (name: string | RegExp) => screen.findByRole("button", { name });

/**
 * Gives back the `onClose` spy, so a test can tell whether the card was left. `props` come last
 * and can override the defaults.
 */
function openCard(props: Partial<ComponentProps<typeof UserProfileModal>> = {}) {
  const onClose = vi.fn();
  render(<UserProfileModal userId="boris" onClose={onClose} {...props} />);
  return onClose;
}

it("opens the chat that is there already; who came from it only goes back", async () => {
  const opened: unknown[] = [];
  // Takes the place of the app's navigator: a navigation is noted in `opened` and goes nowhere.
  // `takeBack` ends the loan.
  const takeBack = lendNavigator((path, { state }) => opened.push([path, state]));
  // The refusal carries the id of the existing chat, and that id must still lead to the chat.
  replies["POST /chats/"] = [{ detail: "Chat exists", chat_id: "old" }, 400];
  const onClose = openCard();
  await userEvent.click(await button("написать"));
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(opened).toEqual([["/chat", { chatId: "old", title: "Борис" }]]);
  // The first card has to go, or the search for the button below would find two.
  cleanup();

  const goBack = openCard({ chatId: "old", onSearch: () => {} });
  await userEvent.click(await button("написать"));
  // One call of `onClose`, and `opened` still holds only the entry from the first half: no second
  // navigation took place.
  expect([goBack.mock.calls.length, opened.length]).toEqual([1, 1]);
  takeBack();
});

it("says in the server's words why somebody can't be written to", async () => {
  replies["POST /chats/"] = [{ error: "Этот человек ограничил переписку с вами" }, 403];
  const onClose = openCard();
  await userEvent.click(await button("написать"));
  await waitFor(() => expect(said()).toEqual(["Этот человек ограничил переписку с вами"]));
  expect(onClose).not.toHaveBeenCalled();
});

it("blocks somebody once the server has agreed, and lets them in again", async () => {
  openCard();
  // The menu is opened anew for each choice, and its item is looked for by the label that fits the
  // present state.
  const choose = async (name: string) => {
    await userEvent.click(await button("ещё"));
    await userEvent.click(await screen.findByRole("menuitem", { name }));
  };
  // A refusal must leave the person unblocked, which is why the same "Заблокировать" item is
  // expected again afterwards.
  replies["POST /blocks/"] = [{}, 400];
  await choose("Заблокировать");
  await waitFor(() => expect(said()).toEqual(["Не удалось заблокировать"]));
  replies["POST /blocks/"] = [{}];
  await choose("Заблокировать");
  // The second toast is the success; it comes after the state has changed, so the menu can then
  // offer "Разблокировать".
  await waitFor(() => expect(said()).toHaveLength(2));
  replies["DELETE /blocks/"] = [{}];
  await choose("Разблокировать");
  await waitFor(() => expect(said().at(-1)).toBe("Разблокирован"));
  const blocking = ["POST /blocks/", { profile_id: "boris" }];
  expect(sent).toEqual([blocking, blocking, ["DELETE /blocks/", { profile_id: "boris" }]]);
});

it("sends one report, and keeps a refused one to be sent again", async () => {
  const onClose = vi.fn();
  render(<ReportSheet target={{ type: "user", id: "boris" }} onClose={onClose} />);
  const send = await button("Отправить жалобу");
  expect(send).toBeDisabled();
  await userEvent.click(await button("Другое"));
  const comment = screen.getByRole("textbox");
  // The first 2000 characters are spaces, so cutting at the limit drops the word, trimming leaves
  // nothing, and the body expected below has no `comment`.
  await userEvent.fill(comment, `${" ".repeat(2000)}далеко`);
  replies["POST /reports/"] = [{ error: "Не сейчас" }, 400];
  let release = () => {};
  // The executor runs at once, so `release` is already the real one when the clicks begin. Holding
  // the answer keeps the first report under way during the second click.
  held = new Promise((resolve) => {
    release = resolve;
  });
  await userEvent.dblClick(send);
  release();
  await waitFor(() => expect(said()).toEqual(["Не сейчас"]));
  expect([sent, onClose.mock.calls.length]).toEqual([
    [["POST /reports/", { target_type: "user", target_id: "boris", reason: "other" }]],
    0,
  ]);
  // The sheet is still open with its reason chosen; only the comment is replaced, and its outer
  // spaces must not be sent.
  await userEvent.fill(comment, " грубит ");
  replies["POST /reports/"] = [{}, 201];
  await userEvent.click(send);
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  expect(sent[1]?.[1]).toMatchObject({ reason: "other", comment: "грубит" });
});

it("shows a moving picture on the whole screen, and keeps its taps to itself", async () => {
  // React hands events up the component tree, even out of a portal, so a click in the zoom could
  // reach this handler. Neither the opening nor the closing click may.
  const press = vi.fn();
  render(
    // biome-ignore lint/a11y: stands for the screen below
    <div onClick={press}>
      <AvatarZoom url="/media/me.mp4.jpg?v=2" name="Борис">
        <span>Портрет</span>
      </AvatarZoom>
    </div>,
  );
  await userEvent.click(await button("Открыть аватар"));
  const zoom = await screen.findByRole("dialog", { name: "Аватар" });
  await userEvent.click(zoom);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  expect(press).not.toHaveBeenCalled();
});
