/*
 * Drives the comment sheet in a real browser against a stubbed `fetch` that answers from a list in
 * memory. The stub and the tests share that list and two switches: `refused` makes a method fail,
 * and `answered` holds back the reply to a sent comment. The hooks rebuild all of it before a test
 * and take the sheet, toasts and stub away afterwards. Tests act as a reader would, then look at
 * the texts on screen, at what the stub took in `posted`, and at the last number given to
 * `onCount`.
 */
import "@/styles/index.css";
import { cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { setLanguage } from "@/platform/i18n";
import { toasts } from "@/platform/toast";
import type { PostComment } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { ownProfile } from "@/stores/profile";
import { PostComments, type PostCommentsProps } from ".";
// loaded beforehand: the tests needn't wait for it
import "./PostComments";

/**
 * The content begins with "Слова" because `words` finds comments by that start. The third argument
 * serves as both id and name, so "me" makes a comment one's own.
 */
const comment = (id: string, parent: string | null = null, author = "anna"): PostComment => ({
  id,
  parent,
  author: { id: author, username: author },
  content: `Слова ${id}`,
  deleted: false,
  created_at: "2027-01-01T10:00:00Z",
});

/** What the server has; a refused method says why. */
let comments: PostComment[];
/**
 * Keyed by HTTP method: an entry for "POST" refuses sending while the list can still be read.
 */
let refused: Record<string, string>;
/**
 * Bodies of the POSTs that were accepted, in order. A refused one returns earlier and leaves no
 * trace here.
 */
let posted: Record<string, unknown>[];
/** Answers to comments wait for this. */
let answered: Promise<void> | undefined;

beforeEach(() => {
  setLanguage("ru");
  localStorage.setItem("access_token", "token");
  ownProfile.set({ id: "me", username: "me" });
  forgetSharedReads();
  // Comment 1 has three answers, 2 and 3 directly and 4 through 2, which is just enough for its
  // thread to start closed. Comment 5 stands alone and is the reader's own.
  comments = [
    comment("1"),
    comment("2", "1"),
    comment("3", "1"),
    comment("4", "2"),
    comment("5", null, "me"),
  ];
  refused = {};
  posted = [];
  answered = undefined;
  vi.stubGlobal("fetch", async (url: string, { method = "GET", body }: RequestInit = {}) => {
    if (!url.includes("/posts/")) return new Response("", { status: 404 });
    if (refused[method] !== undefined) return Response.json({ error: refused[method] }, { status: 403 });
    if (method === "POST") {
      const fields = JSON.parse(String(body));
      posted.push(fields);
      const added = {
        ...comment(crypto.randomUUID(), fields.parent, "me"),
        content: fields.content,
        created_at: new Date().toISOString(),
      };
      // The list has the comment before the reply is released, so a GET in between brings a
      // comment whose POST is still pending.
      comments = [...comments, added];
      await answered;
      return Response.json(added, { status: 201 });
    }
    if (method === "DELETE") {
      // The id is the last but one segment of the path. `new URL` throws on a relative address, so
      // the request must carry an absolute one.
      const id = new URL(url).pathname.split("/").at(-2);
      // A deleted comment stays in the list without words or author, so the answers to it keep a
      // known parent.
      comments = comments.map((one) =>
        one.id === id ? { ...one, deleted: true, content: "", author: null } : one,
      );
      return new Response(null, { status: 204 });
    }
    return Response.json({ comments });
  });
});
afterEach(() => {
  // The sheet is unmounted while the stub still stands. Toasts live in a store outside the
  // rendered tree, so unmounting doesn't remove them.
  cleanup();
  toasts.set([]);
  vi.unstubAllGlobals();
});

/**
 * One mock serves all the tests and these hooks don't reset it, so assertions ask for its last
 * call and not for the number of calls.
 */
const onCount = vi.fn();
const show = (props: Partial<PostCommentsProps> = {}) =>
  render(
    <PostComments
      postId="p"
      ownId="me"
      mayComment
      mayModerate={false}
      onCount={onCount}
      onClose={() => {}}
      {...props}
    />,
  );
/**
 * `getByRole` throws when several buttons share the name; where that happens, tests pick from
 * `getAllByRole`.
 */
const tap = (name: string) => fireEvent.click(screen.getByRole("button", { name }));
const words = () => screen.queryAllByText(/^Слова/).map(({ textContent }) => textContent);

it("opens the thread that one answers, and counts", async () => {
  show();
  await screen.findByText("Показать ответы: 3");
  expect(screen.getByRole("dialog")).toHaveFocus();
  // The closed thread hides 2, 3 and 4, yet the count expected below is 5: it covers hidden
  // comments too.
  expect(words()).toEqual(["Слова 1", "Слова 5"]);
  expect(onCount).toHaveBeenLastCalledWith(5);
  // The first such button belongs to comment 1, hence the parent "1" expected in the POST.
  fireEvent.click(screen.getAllByRole("button", { name: "Ответить" })[0]!);
  await waitFor(() => expect(screen.getByRole("textbox")).toHaveFocus());
  // The first Enter makes a line break, Tab leaves the field for the send button and the second
  // Enter presses it. The space typed after "мои" is gone from the posted text.
  await userEvent.keyboard("Слова{Enter}мои {Tab}{Enter}");
  await screen.findByText("Скрыть ответы");
  await waitFor(() => expect(screen.getByRole("textbox")).toHaveFocus());
  expect(posted).toMatchObject([{ content: "Слова\nмои", parent: "1" }]);
  expect(words()).toContain("Слова\nмои");
  expect(screen.getByRole("textbox")).toHaveValue("");
  await waitFor(() => expect(onCount).toHaveBeenLastCalledWith(6));
});

it("brings what one has written into view", async () => {
  comments = Array.from({ length: 40 }, (_, at) => comment(`${at + 1}`));
  show();
  await screen.findByText("Слова 1");
  fireEvent.change(screen.getByRole("textbox"), { target: { value: "Слова под конец" } });
  tap("Отправить");
  // The paragraph selector keeps the same words in the text field from matching.
  const sent = await screen.findByText("Слова под конец", { selector: "p" });
  const list = sent.closest("ul")!;
  await waitFor(() =>
    expect(sent.getBoundingClientRect().bottom).toBeLessThan(list.getBoundingClientRect().bottom),
  );
});

it("empties the field at the press, and gives back what was refused where there is room", async () => {
  show();
  await screen.findByText("Слова 1");
  const write = (value: string) => fireEvent.change(screen.getByRole("textbox"), { target: { value } });
  refused = { POST: "Вам нельзя" };
  write("Важное");
  tap("Отправить");
  // Checked without waiting: the field must be empty before the refusal can arrive.
  expect(screen.getByRole("textbox")).toHaveValue("");
  await waitFor(() => expect(screen.getByRole("textbox")).toHaveValue("Важное"));
  expect(toasts.get()).toMatchObject([{ text: "Вам нельзя" }]);

  // This time the field is filled again before the refusal comes, so the refused text must wait
  // among the comments and not overwrite the new words.
  tap("Отправить");
  write("Следующее");
  await screen.findByText("Не отправлено");
  refused = {};
  tap("Повторить");
  await waitFor(() => expect(posted).toMatchObject([{ content: "Важное" }]));
  expect(screen.getByRole("textbox")).toHaveValue("Следующее");
  write("");
});

it("shows a comment once, though the list brings it before its answer", async () => {
  let answer = () => {};
  answered = new Promise((resolve) => {
    answer = resolve;
  });
  // Compares whole texts, so a pending copy beside the one from the server would make two.
  const isOnce = () => expect(words().filter((text) => text === "Слова раз")).toHaveLength(1);
  show();
  await screen.findByText("Слова 1");
  fireEvent.change(screen.getByRole("textbox"), { target: { value: "Слова раз" } });
  tap("Отправить");
  await waitFor(() => expect(posted).toHaveLength(1));
  isOnce();
  fireEvent.click(screen.getAllByRole("button", { name: "Удалить" })[0]!); // reads the list anew
  await waitFor(() => expect(screen.queryByText("отправка")).toBeNull());
  isOnce();
  answer();
  // Five comments, one sent and one deleted: 5 + 1 - 1 = 5.
  await waitFor(() => expect(onCount).toHaveBeenLastCalledWith(5));
  isOnce();
});

it("removes what one has written oneself", async () => {
  // what was written before may still be on its way to the other post
  show({ postId: "another" });
  await screen.findByText("Слова 5");
  expect(screen.getAllByRole("button", { name: "Удалить" })).toHaveLength(1);
  tap("Удалить");
  await screen.findByText("Комментарий удалён");
  // Comment 5 keeps its row but has lost its words, and the answers to 1 are in a closed thread.
  expect(words()).toEqual(["Слова 1"]);
  expect(onCount).toHaveBeenLastCalledWith(4);
});

it("says that it loads until a reply came, and to visitors why they can't write", async () => {
  // The refused read never brings a list, so the loading line has to stay.
  refused = { GET: "Сбой" };
  show({ mayComment: false, refusal: "Вам запретили писать на Стену" });
  await screen.findByText("Вам запретили писать на Стену");
  expect(screen.getByText("Загрузка…")).toBeVisible();
  expect(screen.queryByRole("textbox")).toBeNull();
});
