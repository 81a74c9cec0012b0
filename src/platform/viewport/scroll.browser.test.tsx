/*
 * Takes `useScrollRestore` through visits and returns in a real browser, since layout, scroll
 * events and frames decide the outcome. Small components call the hook; rerendering them with
 * another entry and path stands for navigation, and the content's height for loading. Saved
 * positions outlive a test, so the tests use entry keys of their own. Saves and retries run in
 * animation frames, hence the waits between steps.
 */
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
  // Scrolling is saved in a frame after the scroll event, and leaving cancels a frame still
  // pending: without this wait the 700 could be lost.
  await frames(3);
  view.rerender(<Screen entry={`${entry}-next`} path="/list/item" content={2000} />);
  expect(list().scrollTop).toBe(0);
  await frames(2);
  return { list, show: (place: Place) => view.rerender(<Screen {...place} />) };
}

it("returns to the old place as soon as the content reaches it", async () => {
  const { list, show } = await leaveScrolledList("a");
  show({ entry: "a", path: "/list", restore: true, content: 300 });
  // An area 100 px high with 300 px of content scrolls no further than 200, so the 700 is cut to
  // that until more content arrives.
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
  // The event passes the window, where a listener stops the restoring. Entry and path stay the
  // same afterwards, so the next render starts no new one.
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
  // 1500 px are enough for the offset 700 but short of the saved height of 2000, so restoring
  // still goes on here. The browser's own anchoring, switched off meanwhile, would have moved the
  // area to 1200.
  list().prepend(Object.assign(document.createElement("div"), { style: "height: 500px" }));
  await frames(3);
  expect(list().scrollTop).toBe(700);
});

it("notes a new place also while the old one is being put back", async () => {
  const { list, show } = await leaveScrolledList("f");
  show({ entry: "f", path: "/list", restore: true, content: 1500 });
  await frames(2);
  // 300 differs from the 700 last placed, which ends the restoring and lets the new place be
  // saved.
  list().scrollTop = 300;
  await frames(3);
  show({ entry: "f-next", path: "/list/item", content: 2000 });
  await frames(2);
  show({ entry: "f", path: "/list", restore: true, content: 2000 });
  expect(list().scrollTop).toBe(300);
});

interface Rows {
  path: string;
  restore?: boolean;
  /** Height of a card above the rows, px. */
  card: number;
}

/**
 * React puts `Ряд ` and the number in separate text nodes, and a mark takes its name from the
 * first. The 30 rows thus share one name, and row 12 is found by its position among them.
 */
function Rows({ path, restore = false, card }: Rows) {
  const container = useRef<HTMLDivElement>(null);
  useScrollRestore(container, path, path, restore);
  return (
    <div ref={container} key={path}>
      <div data-scroll="" style={{ height: 400, overflow: "auto" }}>
        <div>
          <div style={{ height: card }} />
          {Array.from({ length: 30 }, (_, at) => (
            <button key={at} type="button" style={{ display: "block", height: 50 }}>
              Ряд {at}
            </button>
          ))}
        </div>
      </div>
    </div>
  );
}

it("keeps the row that one left by in its place while more comes in above it, until somebody presses", async () => {
  const view = render(<Rows path="/rows" card={0} />);
  const row = () => view.getByRole("button", { name: "Ряд 12" });
  const depth = () => row().getBoundingClientRect().top;
  // Row 12 starts at 600 and its middle is at 625, so centring in 400 px scrolls to 425 and leaves
  // it 175 below the edge. With a card of 120 the same depth needs 545, with 300 it needs 725.
  row().scrollIntoView({ block: "center" });
  await frames(3);
  const left = depth();
  row().click();
  view.rerender(<Rows path="/rows/12" card={0} />);
  await frames(2);
  // one card came in while the user was away, and grows
  view.rerender(<Rows path="/rows" restore card={120} />);
  expect(depth()).toBe(left);
  await frames(5);
  // The retries by frame have ended by now, as the row is held; the observed content's change of
  // size is what places it again.
  view.rerender(<Rows path="/rows" card={300} />);
  await frames(2);
  expect(depth()).toBe(left);

  const area = row().closest<HTMLElement>("[data-scroll]")!;
  row().dispatchEvent(new PointerEvent("pointerdown", { bubbles: true }));
  area.scrollTop = 0;
  view.rerender(<Rows path="/rows" card={400} />);
  await frames(2);
  expect(area.scrollTop).toBe(0);
});
