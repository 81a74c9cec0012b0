/*
 * Tests the composers in a real browser page, with the app's styles, against a `fetch` that is
 * replaced. Desks outlive the components that show them, and several tests rely on that: they
 * unmount, render again and expect the same draft. Each test that opens a channel therefore uses a
 * new chat id, so that no draft leaks from one to the next. What was sent is read from `posted`,
 * what was refused from `toasts`.
 */
import "@/styles/index.css";
import { act, cleanup, fireEvent, render, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { setLanguage } from "@/platform/i18n";
import { setPendingShare } from "@/platform/share";
import { toasts } from "@/platform/toast";
import { feedOf } from "@/stores/feeds";
import { ChannelComposer, deskOf } from ".";
import EditPost from "./EditPost";
import WallSheet from "./WallSheet";

/**
 * Grows with each `open` and is not reset between tests, because `deskOf` keeps its desks for the
 * life of the module.
 */
let rooms = 0;
let posted: Array<Record<string, unknown>>;

beforeEach(() => {
  // Must come before a desk is made: `PostDesk` reads its remembered marks once, when constructed.
  // With nothing stored, polls are anonymous and the 4+ mark is off.
  localStorage.clear();
  localStorage.setItem("access_token", "token");
  // The tests find elements by their Russian labels.
  setLanguage("ru");
  toasts.set([]);
  posted = [];
  // Every request gets the same successful answer, and only the bodies of POST requests are
  // recorded.
  vi.stubGlobal("fetch", async (_: string, { method, body }: RequestInit = {}) => {
    // Expects JSON text; a body of another kind, such as form data, would make the request fail
    // here.
    if (method === "POST") posted.push(JSON.parse(String(body)));
    return Response.json({ id: "p", created_at: new Date().toISOString(), posts: [] });
  });
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

/** A channel's composer, as its owner sees it. */
function open() {
  const chatId = `channel-${(rooms += 1)}`;
  const desk = deskOf(feedOf(chatId));
  render(
    <section>
      <ChannelComposer desk={desk} showEnd={() => {}} isActive />
    </section>,
  );
  return { chatId, desk };
}

/**
 * A function and not a stored element, since the field's label changes, for example when the post
 * becomes a poll.
 */
const field = () => screen.getByRole<HTMLTextAreaElement>("textbox", { name: /канал|Вопрос|Подпись/ });
const write = (element: HTMLElement, value: string) => fireEvent.change(element, { target: { value } });
const press = (name: string) => fireEvent.click(screen.getByRole("button", { name }));
const note = new File(["note"], "note.txt", { type: "text/plain" });

it("takes what another app shared below what was written", async () => {
  const { chatId } = open();
  write(field(), "Моё");
  // The feed's own chat id is given, as the desk asks for a share under that id.
  act(() => setPendingShare({ text: "Чужое", files: [note] }, chatId));
  expect(await screen.findByRole("button", { name: "Убрать note.txt" })).toBeVisible();
  expect(field().value).toBe("Моё\nЧужое");
});

it("publishes a poll only with answers that differ, and eats no files for it", async () => {
  const { chatId, desk } = open();
  // Two blank answers turn the draft into a poll, as null would mean none.
  act(() => desk.write({ options: ["", ""] }));
  press("Опубликовать");
  write(field(), "Чай?");
  write(screen.getByLabelText("Вариант 1"), "Да");
  // Trimmed and in lower case this equals the first answer, so one distinct answer remains where
  // two are needed.
  write(screen.getByLabelText("Вариант 2"), " да ");
  press("Опубликовать");
  expect(toasts.get().map(({ text }) => text)).toEqual([
    "Напишите вопрос",
    "Нужно хотя бы два разных варианта ответа",
  ]);

  // Files can't be attached to a poll, so this paste must add nothing. The share after it goes
  // straight to the intake and is accepted.
  const transfer = new DataTransfer();
  transfer.items.add(note);
  fireEvent.paste(field(), { clipboardData: transfer });
  act(() => setPendingShare({ text: null, files: [note] }, chatId));
  await screen.findByRole("button", { name: "Убрать note.txt" });
  press("Добавить вариант");
  // Now the distinct answers are "да" and "нет", which is enough. Case only matters for the count:
  // "Да" and "да" are both sent.
  write(screen.getByLabelText("Вариант 3"), "Нет");
  press("Опубликовать");
  await vi.waitFor(() =>
    expect(posted).toMatchObject([
      { chat: chatId, content: "Чай?", poll: { options: ["Да", "да", "Нет"], anonymous: true } },
    ]),
  );
  // One tile proves both rules: the pasted file never came in, and the shared one was not used up
  // by the poll but waits for the next post.
  expect(screen.getAllByRole("button", { name: "Убрать note.txt" })).toHaveLength(1);
});

it("keeps what is half-written while one looks at another screen", async () => {
  const { desk } = open();
  write(field(), "Завтра в семь");
  desk.addPostFiles([note]);
  await screen.findByRole("button", { name: "Убрать note.txt" });
  // Unmounts the composer as leaving the screen would; `deskOf` then finds the same desk by its
  // chat id.
  cleanup();
  render(
    <section>
      <ChannelComposer desk={deskOf(desk.feed)} showEnd={() => {}} isActive />
    </section>,
  );
  expect(field().value).toBe("Завтра в семь");
  expect(screen.getByRole("button", { name: "Убрать note.txt" })).toBeVisible();
});

it("keeps its buttons on the screen however many files go to the Wall", async () => {
  const desk = deskOf(feedOf("wall", true));
  render(<WallSheet desk={desk} onClose={() => {}} />);
  // The same file twelve times: repeats are kept as separate tiles, and the number is above the
  // ten of one post, so the notice shows too.
  desk.addPostFiles(Array.from({ length: 12 }, () => note));
  await vi.waitFor(() => expect(screen.getAllByRole("button", { name: "Убрать note.txt" })).toHaveLength(12));
  // Compares measured positions, which needs real layout and the imported styles.
  const edgeOf = (role: string, name: string) =>
    screen.getByRole(role, { name }).getBoundingClientRect().right;
  expect(edgeOf("button", "Опубликовать")).toBeLessThan(edgeOf("dialog", "Новый пост"));
});

it("edits a post with its formatting, and keeps new words when somebody deletes it", async () => {
  const { desk } = open();
  const { feed } = desk;
  // "Чай в " takes six characters, so the bold part starts at 6 and covers the four letters of
  // "семь".
  const bold = { type: "bold", offset: 6, length: 4 };
  const post = { id: "p", created_at: "2027-01-01T10:00:00Z", content: "Чай в семь", entities: [bold] };
  feed.posts.describe({ id: feed.chatId, kind: "channel" });
  feed.posts.take({ from: "newest", messages: [post], hasOlder: false, hasNewer: false });
  const onClose = vi.fn();
  render(<EditPost desk={desk} postKey="p" onClose={onClose} />);
  const edited = screen.getByRole<HTMLTextAreaElement>("textbox", { name: "Изменить пост" });
  expect(edited.value).toBe("Чай в **семь**");
  write(edited, "Чай **в восемь**");
  press("Сохранить");
  // The asterisks are gone from the content and have become an entity: "в восемь" starts at 4 and
  // is 8 long.
  await vi.waitFor(() =>
    expect(posted).toEqual([{ content: "Чай в восемь", entities: [{ type: "bold", offset: 4, length: 8 }] }]),
  );
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());

  cleanup();
  render(<EditPost desk={desk} postKey="p" onClose={onClose} />);
  write(screen.getByRole("textbox"), "Новые слова");
  // a press beside it, or a reload
  cleanup();
  render(<EditPost desk={desk} postKey="p" onClose={onClose} />);
  expect(screen.getByRole("textbox")).toHaveValue("Новые слова");
  // The post vanishes while its edit is open, so the typed words move to the desk's draft for a
  // new post.
  act(() => feed.posts.remove(["p"]));
  expect(desk.written.get().text).toBe("Новые слова");
});
