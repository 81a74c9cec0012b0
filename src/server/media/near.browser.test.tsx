/*
 * Checks near-viewport watching against real layout and scrolling, and which signed address a hook
 * shows as answers arrive. The first two tests scroll a 100px container and poll, because
 * observers and the dwell timer report later. The third holds back the replies of fetch and
 * releases them by key, so that the test chooses their order.
 */
import { render, renderHook } from "@testing-library/react";
import { expect, it, vi } from "vitest";
import { observeNearViewport, useSignedMediaState, useWhileNear } from ".";

it("reports what comes within a container's height of its visible part, once", async () => {
  const { container } = render(
    <div style={{ height: 100, overflowY: "auto" }}>
      {["near", "hidden", "far"].map((name) => (
        <div
          key={name}
          id={name}
          style={{ height: name === "hidden" ? 0 : 150, width: name === "hidden" ? 0 : 50 }}
        />
      ))}
      <div style={{ height: 1000 }} />
      <div id="last" style={{ height: 50 }} />
    </div>,
  );
  const seen: string[] = [];
  for (const element of container.querySelectorAll("[id]")) {
    observeNearViewport(element, () => seen.push(element.id));
  }
  // "far" begins at 150px, within the 200px that the container and its margin reach. It stays out
  // of the list because this second watch replaces the first one and is then stopped.
  const stop = observeNearViewport(container.querySelector("#far")!, () => seen.push("stopped"));
  stop();
  await vi.waitFor(() => expect(seen).toEqual(["near"]));
  const scroller = container.firstElementChild!;
  // The browser clamps this to the largest offset, 1250px here, which brings "last" into view.
  // "near" isn't reported twice, as its watch ended with its callback.
  scroller.scrollTop = scroller.scrollHeight;
  await vi.waitFor(() => expect(seen).toEqual(["near", "last"]));
});

function Player() {
  const [attach, isNear] = useWhileNear();
  return (
    <div ref={attach} style={{ height: 50 }}>
      {isNear && "player"}
    </div>
  );
}

it("lets go what is too dear to keep as soon as it is far away", async () => {
  const { container } = render(
    <div style={{ height: 100, overflowY: "auto" }}>
      <Player />
      <div style={{ height: 1000 }} />
    </div>,
  );
  const scroller = container.firstElementChild!;
  // At 900 the watched area begins at 800, far below the player's end at 50. The return to 0 shows
  // that a dropped player is made again.
  for (const [top, text] of [
    [0, "player"],
    [900, ""],
    [0, "player"],
  ] as const) {
    scroller.scrollTop = top;
    await vi.waitFor(() => expect(scroller.textContent).toBe(text));
  }
});

it("ignores the answer for a medium that isn't shown any more, and says when there is none", async () => {
  const answers = new Map<string, (status: number) => void>();
  vi.spyOn(window, "fetch").mockImplementation(
    (address) =>
      new Promise((resolve) => {
        // The request stays open until the test calls the function stored under its key.
        const key = new URL(String(address)).searchParams.get("key")!;
        answers.set(key, (status) => resolve(Response.json({ url: `https://signed/${key}` }, { status })));
      }),
  );
  const { result, rerender } = renderHook(({ ref }) => useSignedMediaState(ref), {
    initialProps: { ref: "s3://a" as string | null },
  });
  rerender({ ref: "s3://b" });
  await vi.waitFor(() => expect(answers.size).toBe(2));
  answers.get("b")!(200);
  await vi.waitFor(() => expect(result.current.url).toBe("https://signed/b"));
  // The late answer for "a" is cached but must not replace the address of "b".
  answers.get("a")!(200);
  rerender({ ref: "s3://c" });
  await vi.waitFor(() => expect(answers.size).toBe(3));
  // While "c" is being signed the former address stays; only a refusal empties it.
  expect(result.current.url).toBe("https://signed/b");
  answers.get("c")!(404);
  await vi.waitFor(() => expect(result.current).toMatchObject({ url: "", failed: true }));
  // No waiting here: a null reference clears address and failure during the render itself.
  rerender({ ref: null });
  expect(result.current).toMatchObject({ url: "", failed: false });
});
