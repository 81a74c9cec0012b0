import { render, renderHook } from "@testing-library/react";
import { expect, it, vi } from "vitest";
import { observeNearViewport, useSignedMediaState } from ".";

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
  const stop = observeNearViewport(container.querySelector("#far")!, () => seen.push("stopped"));
  stop();
  await vi.waitFor(() => expect(seen).toEqual(["near"]));
  const scroller = container.firstElementChild!;
  scroller.scrollTop = scroller.scrollHeight;
  await vi.waitFor(() => expect(seen).toEqual(["near", "last"]));
});

it("ignores the answer for a medium that isn't shown any more, and says when there is none", async () => {
  const answers = new Map<string, (status: number) => void>();
  vi.spyOn(window, "fetch").mockImplementation(
    (address) =>
      new Promise((resolve) => {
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
  answers.get("a")!(200);
  rerender({ ref: "s3://c" });
  await vi.waitFor(() => expect(answers.size).toBe(3));
  expect(result.current.url).toBe("https://signed/b");
  answers.get("c")!(404);
  await vi.waitFor(() => expect(result.current).toEqual({ url: "", failed: true }));
  rerender({ ref: null });
  expect(result.current).toEqual({ url: "", failed: false });
});
