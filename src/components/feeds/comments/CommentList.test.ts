/*
 * Holds back the replies to list requests, to let a deletion overtake one of them: the stale list
 * still has the comment, and mustn't bring it back.
 */
import { afterEach, expect, it, vi } from "vitest";
import { forgetSharedReads } from "@/server/http";
import { CommentList } from "./CommentList";

afterEach(() => vi.unstubAllGlobals());

it("isn't led back by a list that was asked for before a deletion", async () => {
  const lists: Array<() => void> = [];
  const comments = [{ id: "1", parent: null, content: "Раз", deleted: false, created_at: "" }];
  vi.stubGlobal("fetch", async (_: string, { method }: RequestInit) => {
    if (method === "DELETE") return new Response(null, { status: 204 });
    const reply = Response.json({ comments });
    // Parks the request until the test calls the stored resolver.
    await new Promise<void>((resolve) => lists.push(resolve));
    return reply;
  });
  const list = new CommentList("p");
  const first = list.load();
  await vi.waitFor(() => lists.shift()!());
  await first;
  forgetSharedReads();
  const late = list.load();
  await vi.waitFor(() => expect(lists).toHaveLength(1));
  await list.remove("1");
  // This reply belongs to request 2, but the removal has raised the oldest valid one to 3, so it
  // is dropped.
  lists[0]!();
  await late;
  expect(list.comments.get()).toMatchObject([{ id: "1", deleted: true, content: "" }]);
});
