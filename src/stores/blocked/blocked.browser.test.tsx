/*
 * Plays a failed and then a slow request for the blocked list against local changes, with fetch
 * held open so that the test picks when each answer arrives.
 */
import { act, cleanup, renderHook, waitFor } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { setBlockedLocal, useBlockedUsers } from ".";

afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

it("keeps what was blocked and unblocked while the list was on its way", async () => {
  localStorage.setItem("access_token", "token");
  const replies: Array<(reply: Response) => void> = [];
  vi.stubGlobal("fetch", () => new Promise<Response>((resolve) => replies.push(resolve)));

  const first = renderHook(useBlockedUsers);
  renderHook(useBlockedUsers);
  // Two readers share one request.
  await waitFor(() => expect(replies).toHaveLength(1));
  replies[0]!(Response.json({}, { status: 403 }));
  // Lets the failure settle first; a reader mounted earlier would join the failed load and not ask
  // again.
  await new Promise((resolve) => setTimeout(resolve));

  renderHook(useBlockedUsers);
  await waitFor(() => expect(replies).toHaveLength(2));
  act(() => {
    setBlockedLocal("new", true);
    setBlockedLocal("old", false);
  });
  expect([...first.result.current]).toEqual(["new"]);
  replies[1]!(Response.json({ blocked: [{ id: "old" }, { id: "other" }] }));
  // The late answer still lists "old"; the changes noted meanwhile are laid over it, removing
  // "old" and appending "new".
  await waitFor(() => expect([...first.result.current]).toEqual(["other", "new"]));
});
