import { cleanup, render } from "@testing-library/react";
import { useRef } from "react";
import { afterEach, expect, it, vi } from "vitest";
import { useScrollRestore } from ".";

interface Place {
  entry: string;
  path: string;
  restore?: boolean;
  /** Height of the screen's content, px. */
  content: number;
}

function Screen({ entry, path, restore = false, content }: Place) {
  const container = useRef<HTMLDivElement>(null);
  useScrollRestore(container, entry, path, restore);
  return (
    <div ref={container} key={path}>
      <div data-scroll="" style={{ height: 50, overflow: "auto" }}>
        <div style={{ height: 60 }} />
      </div>
      <div data-scroll="" data-testid="list" style={{ height: 100, overflow: "auto" }}>
        <div style={{ height: content }} />
      </div>
    </div>
  );
}

const frames = async (count: number) => {
  for (let left = count; left > 0; left -= 1) await new Promise(requestAnimationFrame);
};

afterEach(cleanup);

/** Scrolls a list to 700, then opens another screen. */
async function leaveScrolledList(entry: string) {
  const view = render(<Screen entry={entry} path="/list" content={2000} />);
  const list = () => view.getByTestId("list");
  list().scrollTop = 700;
  await frames(3);
  view.rerender(<Screen entry={`${entry}-next`} path="/list/item" content={2000} />);
  expect(list().scrollTop).toBe(0);
  await frames(2);
  return { list, show: (place: Place) => view.rerender(<Screen {...place} />) };
}

it("returns to the old place as soon as the content reaches it", async () => {
  const { list, show } = await leaveScrolledList("a");
  show({ entry: "a", path: "/list", restore: true, content: 300 });
  expect(list().scrollTop).toBe(200);
  await frames(2);
  // a later render of the same screen no longer counts as a return, and doesn't end one either
  show({ entry: "a", path: "/list", restore: false, content: 2000 });
  await vi.waitFor(() => expect(list().scrollTop).toBe(700));
});

it("finds the place by its path when the screen is reached by a link", async () => {
  const { list, show } = await leaveScrolledList("b");
  show({ entry: "b-again", path: "/list", restore: true, content: 2000 });
  expect(list().scrollTop).toBe(700);
});

it("starts at the top on a new visit", async () => {
  const { list, show } = await leaveScrolledList("c");
  show({ entry: "c-again", path: "/list", content: 2000 });
  await frames(3);
  expect(list().scrollTop).toBe(0);
});

it("leaves the list to the user who takes over", async () => {
  const { list, show } = await leaveScrolledList("d");
  show({ entry: "d", path: "/list", restore: true, content: 300 });
  list().dispatchEvent(new WheelEvent("wheel", { bubbles: true }));
  list().scrollTop = 10;
  show({ entry: "d", path: "/list", restore: true, content: 2000 });
  await frames(3);
  expect(list().scrollTop).toBe(10);
});

it("puts the place back again when something comes in above it", async () => {
  const { list, show } = await leaveScrolledList("e");
  show({ entry: "e", path: "/list", restore: true, content: 1500 });
  await frames(2);
  list().prepend(Object.assign(document.createElement("div"), { style: "height: 500px" }));
  await frames(3);
  expect(list().scrollTop).toBe(700);
});

it("notes a new place also while the old one is being put back", async () => {
  const { list, show } = await leaveScrolledList("f");
  show({ entry: "f", path: "/list", restore: true, content: 1500 });
  await frames(2);
  list().scrollTop = 300;
  await frames(3);
  show({ entry: "f-next", path: "/list/item", content: 2000 });
  await frames(2);
  show({ entry: "f", path: "/list", restore: true, content: 2000 });
  expect(list().scrollTop).toBe(300);
});
