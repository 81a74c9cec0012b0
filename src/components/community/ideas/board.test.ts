/*
 * Tests the board without any interface, against a small server made of a stubbed `fetch` and the
 * list `ideas`. Reads are cut into pages of 20 and logged in `asked`, while every other request is
 * answered by `act`. Tests change the server's list behind the board's back, or hold an answer
 * until something else has happened, and then compare what the board shows.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { toasts } from "@/platform/toast";
import type { Idea } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { IdeaBoard } from "./board";

/** What the server has, in its order. */
let ideas: Idea[];
/**
 * One entry for each read, as sort and page: "top 2".
 */
let asked: string[];
/** Answers to reads arrive then. */
let delivery: Promise<void>;
/** Answers the next action. */
let act: () => Response | Promise<Response>;

const idea = (n: number, fields: Partial<Idea> = {}): Idea => ({
  ...{
    id: `i${n}`,
    text: `Idea ${n}`,
    created_at: "2026-01-01T00:00:00Z",
    likes: 2,
    dislikes: 0,
    my_vote: 0,
  },
  ...fields,
});
/**
 * Changes a record on the server only; the board learns of it with its next read.
 */
const change = (id: string, fields: Partial<Idea>) => {
  forgetSharedReads(); // as if a while had passed
  ideas = ideas.map((known) => (known.id === id ? { ...known, ...fields } : known));
};

beforeEach(() => {
  forgetSharedReads();
  toasts.set([]);
  asked = [];
  delivery = Promise.resolve();
  // 45 ideas make pages of 20, 20 and 5.
  ideas = Array.from({ length: 45 }, (_, n) => idea(n));
  vi.stubGlobal("fetch", async (address: string | URL | Request, { method = "GET" }: RequestInit = {}) => {
    const url = new URL(address instanceof Request ? address.url : address, "http://x");
    // Actions are neither inspected nor logged; each test decides through `act` what they do and
    // answer.
    if (method !== "GET") return act();
    const page = Number(url.searchParams.get("page"));
    asked.push(`${url.searchParams.get("sort")} ${page}`);
    // Cut before the wait, so an answer that is held back carries the list as it was when asked
    // for.
    const items = ideas.slice((page - 1) * 20, page * 20);
    await delivery;
    return Response.json({
      items,
      page,
      pages: Math.ceil(ideas.length / 20),
      count: ideas.length,
      my_vibe: 7,
    });
  });
});

async function openBoard(): Promise<IdeaBoard> {
  const board = new IdeaBoard();
  board.open("top");
  await vi.waitFor(() => expect(board.state.get().ideas).toHaveLength(20));
  return board;
}
/**
 * Goes through `board.shown` because a vote still under way is laid over the record there.
 */
const shown = (board: IdeaBoard, id: string) => {
  const found = board.state.get().ideas?.find((known) => known.id === id);
  return found && board.shown(found);
};
const said = () => toasts.get().map(({ text }) => text);

it("misses none when an idea has left the list before the next page is asked for", async () => {
  const board = await openBoard();
  await board.loadMore();
  // The server drops the idea before it answers, so i40 moves from the head of page 3 to the end
  // of page 2. Asking for page 3 next would skip it, and the final comparison would lack i40.
  act = () => {
    ideas = ideas.filter(({ id }) => id !== "i3");
    return Response.json({});
  };
  await board.markIdea(idea(3), "hide");
  expect(board.state.get().count).toBe(44);
  await board.loadMore();
  await board.loadMore();
  expect(board.state.get().ideas?.map(({ id }) => id)).toEqual(ideas.map(({ id }) => id));
});

it("counts a vote at once, keeps it over a fresh record, and takes it back when it is refused", async () => {
  const board = await openBoard();
  let answer = (_: Response) => {};
  act = () => new Promise<Response>((resolve) => (answer = resolve));
  // Not awaited: the checks that follow need the vote still under way.
  const voting = board.voteIdea(idea(5), 1);
  void board.voteIdea(idea(6), 1); // ignored: one vote at a time
  expect([shown(board, "i5"), shown(board, "i6")]).toMatchObject([{ likes: 3, my_vote: 1 }, { likes: 2 }]);
  // The fresh record has 8 likes without the vote, so the board has to show 8 + 1 = 9. After the
  // refusal it is 8, not the 2 from before the vote.
  change("i5", { likes: 8 });
  await board.load(1);
  expect(shown(board, "i5")).toMatchObject({ likes: 9, my_vote: 1 });
  answer(Response.json({ error: "Нельзя" }, { status: 400 }));
  await voting;
  expect([shown(board, "i5"), said()]).toMatchObject([{ likes: 8, my_vote: 0 }, ["Нельзя"]]);
});

it("fetches the words of a recording without throwing the reader back", async () => {
  const voice = { url: "/media/1.ogg" };
  // Index 25 lies on the second page, so nothing is pending until that page is loaded.
  ideas = ideas.with(25, idea(25, { text: "", voice, transcript: "pending" }));
  const board = await openBoard();
  expect(board.hasPending()).toBe(false);
  await board.loadMore();
  expect(board.hasPending()).toBe(true);
  change("i25", { text: "Слова", transcript: "done" });
  await board.lookForTranscripts();
  // Only the page with the recording is read again, and all 40 loaded ideas stay.
  expect([asked.at(-1), board.state.get().ideas?.length]).toEqual(["top 2", 40]);
  expect([shown(board, "i25")?.text, board.hasPending()]).toEqual(["Слова", false]);
});

it("keeps a vote that was counted while the words of a recording were on their way", async () => {
  ideas = ideas.with(0, idea(0, { text: "", voice: { url: "/media/1.ogg" }, transcript: "pending" }));
  const board = await openBoard();
  // Makes sure the look below sends a request of its own instead of sharing the first read.
  forgetSharedReads();
  let deliver = () => {};
  // From here on reads hang until `deliver` is called.
  delivery = new Promise((resolve) => (deliver = resolve));
  const looking = board.lookForTranscripts();
  // The second read has now taken its page, in which i5 still has 2 likes and no vote.
  await vi.waitFor(() => expect(asked).toHaveLength(2));
  act = () => Response.json({ idea: idea(5, { likes: 3, my_vote: 1 }) });
  await board.voteIdea(idea(5), 1);
  // The older page arrives after the vote was confirmed and must bring in the words without
  // undoing it.
  deliver();
  await looking;
  expect(shown(board, "i5")).toMatchObject({ likes: 3, my_vote: 1 });
});

it("shows only the answer for the tab that is open", async () => {
  const board = new IdeaBoard();
  board.open("new");
  // Swapped between the two calls, so a list of length 1 can only be what "done" was given. Both
  // reads went out, and `open` is called again without `close`, so it has to discard the earlier
  // answer itself.
  ideas = [idea(99)];
  board.open("done");
  await vi.waitFor(() => expect(board.state.get().isLoading).toBe(false));
  expect([asked, board.state.get().ideas?.length]).toEqual([["new 1", "done 1"], 1]);
});
