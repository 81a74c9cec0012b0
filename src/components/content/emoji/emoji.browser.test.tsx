/*
 * Renders emoji against a stubbed fetch that notes each request in `asked` and answers with a tiny
 * picture, a 404 for one emoji, or whatever `animation` returns at that moment. The tests tap,
 * rerender or wait, then read the outcome from the page. Both shared variables are set anew before
 * each test.
 */
import { cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { deleteDB } from "idb";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { AnimatedEmoji, renderInlineEmoji } from ".";

const PICTURE = '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1 1"><path d="M0 0h1v1H0z"/></svg>';
/**
 * In Lottie, a: 0 marks a property as constant, so k is the value itself and not a list of
 * keyframes.
 */
const still = (k: unknown) => ({ a: 0, k });
const ANIMATION = {
  v: "5.7.4",
  fr: 60,
  ip: 0,
  op: 12,
  w: 10,
  h: 10,
  assets: [],
  layers: [
    { ty: 1, ind: 1, ip: 0, op: 12, st: 0, sw: 10, sh: 10, sc: "#f00", ks: { o: still(100), r: still(0) } },
  ],
};

/** What was asked for, by file name; `animation` answers for the animations. */
let asked: string[];
let animation: () => Response;

beforeEach(() => {
  asked = [];
  animation = () => Response.json(ANIMATION);
  vi.stubGlobal("fetch", async (url: string) => {
    asked.push(url.split("/").slice(-2).join("/"));
    // `animation` is looked up at each request, so a test can change the answer midway.
    if (url.endsWith(".json")) return animation();
    if (url.includes("1f47b")) return new Response("", { status: 404 });
    return new Response(PICTURE, { headers: { "Content-Type": "image/svg+xml" } });
  });
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

const isPlaying = () => document.querySelector("[aria-hidden] svg") !== null;
/**
 * The order matters: nothing plays before the start either, so waiting for the end alone would
 * pass at once.
 */
const played = async () => {
  await waitFor(() => expect(isPlaying()).toBe(true));
  await waitFor(() => expect(isPlaying()).toBe(false));
};

it("plays once for each tap, and the still picture comes back", async () => {
  render(<AnimatedEmoji emoji="❤" size={40} tapToPlay />);
  const picture = await screen.findByAltText("❤");
  fireEvent.click(picture);
  await waitFor(() => expect(picture.className).toContain("opacity-0"));
  await waitFor(() => expect(isPlaying()).toBe(false));
  expect(picture.className).not.toContain("opacity-0");
  // The typed heart has no U+FE0F, yet its files lie under a name that has it.
  expect(asked).toContain("2764_fe0f/lottie.r2.json");
});

it("plays when its parent asks, and when it has come into view", async () => {
  const { rerender } = render(<AnimatedEmoji emoji="😀" size={40} play={1} />);
  rerender(<AnimatedEmoji emoji="😀" size={40} play={2} />);
  await played();
  rerender(<AnimatedEmoji emoji="😀" size={40} play={1} />);
  expect(isPlaying()).toBe(false);
  // isPlaying searches the whole document, so the first emoji must be gone before the second is
  // watched.
  cleanup();
  render(<AnimatedEmoji emoji="😁" size={40} autoPlay delay={20} />);
  await played();
});

it("keeps no wrong answer in place of an animation", async () => {
  // The status is 200, so only the body shows that this is no animation.
  animation = () => new Response("<html>Sign in to the network</html>");
  render(<AnimatedEmoji emoji="🐱" size={40} tapToPlay />);
  const picture = await screen.findByAltText("🐱");
  const asks = () => asked.filter((file) => file === "1f431/lottie.r2.json").length;
  fireEvent.click(picture);
  await waitFor(() => expect(asks()).toBe(1));
  await waitFor(() => expect(document.querySelector("[aria-hidden]")).toBeNull());
  animation = () => Response.json(ANIMATION);
  fireEvent.click(picture);
  await played();
  fireEvent.click(picture);
  await played();
  // One request failed and one succeeded; the third tap played without another.
  expect(asks()).toBe(2);
  await deleteDB("velk-noto");
});

it("shows the emoji itself where it has no picture", async () => {
  const { container } = render(<p>{renderInlineEmoji("Кот 🐶, 👻 и 🇰🇷!", "t")}</p>);
  await screen.findByAltText("🐶");
  await waitFor(() => expect(container.querySelectorAll(".noto-inline").length).toBeLessThanOrEqual(2));
  const broken = container.querySelector('[aria-label="👻"] img');
  if (broken) fireEvent.error(broken);
  // An img adds nothing to textContent, hence the gap before the comma. The flag has no code and
  // stays text throughout.
  await waitFor(() => expect(container.textContent).toBe("Кот , 👻 и 🇰🇷!"));
});
