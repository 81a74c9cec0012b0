/*
 * Renders formatted text in a DOM and checks what a tap on each kind of stretch does. The text
 * sits in a clickable bubble, so a tap that a link, spoiler, name or code should keep for itself
 * shows up in the tapped spy if it gets through. Addresses opened outside and paths opened in the
 * app go to one spy, opened, which keeps them in order.
 */
import { cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { lendNavigator } from "@/platform/links";
import { parseMarkup } from "@/platform/markup";
import { toasts } from "@/platform/toast";
import { RichText, type RichTextProps } from ".";

const opened = vi.fn();
const tapped = vi.fn();
let giveBack = () => {};

beforeEach(() => {
  // Passes on the address alone, so that the recorded calls flatten to a plain list of addresses.
  vi.stubGlobal("open", (url: string) => opened(url));
  vi.stubGlobal("fetch", async () => new Response("", { status: 404 }));
  giveBack = lendNavigator((path) => opened(path));
});
// The spies are shared by all the tests: without clearing, calls from one would count in the next.
afterEach(() => {
  cleanup();
  giveBack();
  vi.unstubAllGlobals();
  vi.clearAllMocks();
});

/** In a bubble that is tapped wherever the text doesn't keep the tap. */
const show = (source: string, props: Partial<RichTextProps> = {}) =>
  render(
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: stands for a bubble
    <div onClick={tapped} data-testid="bubble">
      <RichText {...parseMarkup(source)} seed="1" {...props} />
    </div>,
  );
const bubble = () => screen.getByTestId("bubble");

it("opens share links here and others outside, without a tap on the bubble", () => {
  show("Вот https://ovk.invalid/c/news?post=5, Https://a.b/c. и www.d.e:80/f");
  for (const link of screen.getAllByRole("link")) fireEvent.click(link);
  const targets = opened.mock.calls.flat();
  // The first link becomes a path within the app, the comma and full stop after the addresses stay
  // outside the links, and the bare www address gains https.
  expect(targets).toEqual(["/c/news?post=5", "Https://a.b/c", "https://www.d.e:80/f"]);
  expect(bubble().textContent).toBe("Вот https://ovk.invalid/c/news?post=5, Https://a.b/c. и www.d.e:80/f");
  expect(tapped).not.toHaveBeenCalled();
});

it("keeps what lies under a spoiler out of reach until it is tapped", () => {
  show("||**тайна** https://a.b||");
  const cover = screen.getByRole("button", { name: "Спойлер" });
  // The link exists under the cover, but an inert ancestor keeps it from being focused or clicked.
  expect(cover.querySelector("a")?.closest("[inert]")).not.toBeNull();
  expect(screen.queryByText("тайна")?.closest("[inert]")).not.toBeNull();
  fireEvent.click(cover);
  expect(tapped).not.toHaveBeenCalled();
  expect(document.querySelector("[inert]")).toBeNull();
  fireEvent.click(screen.getByRole("link"));
  expect(opened).toHaveBeenCalledWith("https://a.b");
});

it("leaves an opened spoiler open when the message settles", () => {
  const { text, entities } = parseMarkup("||тайна|| @Анна");
  const { rerender } = render(<RichText text={text} entities={entities} seed="pending" />);
  fireEvent.click(screen.getByRole("button"));
  const mentions = [{ offset: 6, length: 5, id: "7" }];
  // Seed, entities array and mentions all change at once, yet the opened state must survive.
  rerender(<RichText text={text} entities={[...entities]} seed="1" mentions={mentions} />);
  expect(screen.queryByRole("button")).toBeNull();
});

it("puts scrambled words in order", async () => {
  show("^^перепутанный^^");
  const word = screen.getByTitle("Нажмите, чтобы собрать");
  expect(word.textContent).not.toBe("перепутанный");
  // Sorting both sides proves that no letter was lost or added, whatever the scrambled order.
  expect([...word.textContent].sort()).toEqual([..."перепутанный"].sort());
  fireEvent.click(word);
  expect(tapped).not.toHaveBeenCalled();
  // Polls, since the word needn't be whole right after the click.
  await waitFor(() => expect(bubble().textContent).toBe("перепутанный"));
  expect(screen.queryByRole("button")).toBeNull();
});

it("copies code, whose links and emoji are only letters", async () => {
  const writeText = vi.spyOn(navigator.clipboard, "writeText").mockResolvedValue();
  show("`https://a.b 😀`\n```\nlet x;\n```\nдальше");
  expect(screen.queryByRole("link")).toBeNull();
  fireEvent.click(screen.getByText("https://a.b 😀"));
  fireEvent.click(screen.getByText("copy"));
  expect(writeText.mock.calls.flat()).toEqual(["https://a.b 😀", "let x;"]);
  await waitFor(() => expect(toasts.get().at(-1)?.text).toBe("Код скопирован"));
  expect(tapped).not.toHaveBeenCalled();
});

it("tells of a tap on a name", () => {
  const onMention = vi.fn();
  const mentions = [{ offset: 0, length: 5, id: "7" }];
  show("@Анна **и** все", { mentions, onMention, myId: "7" });
  fireEvent.click(screen.getByText("@Анна"));
  expect(onMention).toHaveBeenCalledWith("7");
  expect(tapped).not.toHaveBeenCalled();
  // Plain bold text keeps no tap, so this one reaches the bubble, and it is the only one that
  // does.
  fireEvent.click(screen.getByText("и"));
  expect(tapped).toHaveBeenCalledOnce();
});
