/*
 * Renders the pieces of the playlist screens with the real styles, since several checks measure
 * heights and widths. The picker runs against a fetch that answers by method and path, and its
 * test goes through one story: a playlist is created, adding to it is refused, then a smaller
 * selection is added. The others cover the time on the resume button, double clicks on a row and
 * large text.
 */
import "@/styles/index.css";
import { cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { IconButton } from "@/components/kit";
import { setLanguage } from "@/platform/i18n";
import { toasts } from "@/platform/toast";
import { ResumeButton, TrackRow } from ".";
import PlaylistPicker from "./PlaylistPicker";

beforeEach(() => setLanguage("ru"));
// Unmounts what was rendered and gives `window.fetch` back, so no test answers for another.
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

const button = (name: string | RegExp) => screen.getByRole<HTMLButtonElement>("button", { name });

it("keeps a new playlist to choose when nothing got into it, and adds one selection at a time", async () => {
  // Read at each request: the same stub first refuses the tracks, then takes them.
  let isRefusing = true;
  const added: string[] = [];
  vi.spyOn(window, "fetch").mockImplementation(async (url, init) => {
    const path = new URL(String(url)).pathname;
    // The server's list stays empty, so the row "Лес" can only come from the picker's own memory
    // of what it created.
    if (init?.method !== "POST") return Response.json({ playlists: [] });
    if (path.endsWith("/playlists/")) return Response.json({ id: "n", name: "Лес" }, { status: 201 });
    if (isRefusing) return Response.json({ error: "Места нет" }, { status: 400 });
    added.push(JSON.parse(String(init.body)).message_id);
    return Response.json({ already: false });
  });
  const close = vi.fn();
  const tracks = ["a", "b"].map((id) => ({ key: id, message: id, title: id }));
  render(<PlaylistPicker tracks={tracks} onClose={close} />);

  const field = screen.getByRole<HTMLInputElement>("textbox");
  // The field and the button stand in one line and have to be equally high.
  expect(button("Создать").offsetHeight).toBe(field.offsetHeight);
  fireEvent.change(field, { target: { value: "  " } });
  expect(button("Создать").disabled).toBe(true);
  fireEvent.change(field, { target: { value: " Лес " } });
  fireEvent.click(button("Создать"));
  await waitFor(() => expect(toasts.get().at(-1)?.text).toBe("Места нет"));
  // The row stays disabled until the refused work has ended. The pattern matches the beginning
  // only, because the count of tracks follows the name.
  await waitFor(() => expect(button(/^Лес/).disabled).toBe(false));
  // The name was used up by the creation, yet the sheet is still open.
  expect([field.value, close.mock.calls.length]).toEqual(["", 0]);

  isRefusing = false;
  fireEvent.click(button("Снять все"));
  // With nothing ticked there is nothing to add.
  expect(button(/^Лес/).disabled).toBe(true);
  fireEvent.click(screen.getByRole("checkbox", { name: "b" }));
  fireEvent.click(button(/^Лес/));
  // Comes while the first addition is still running and must not start another: "b" is added once.
  fireEvent.click(button(/^Лес/));
  await waitFor(() => expect(close).toHaveBeenCalledOnce());
  expect(added).toEqual(["b"]);
});

// 65.9 is cut to whole seconds, not rounded; 0.5 lies below the second from which a time is shown.
it.each([
  [65.9, "Продолжить: Река · 1:05"],
  [0.5, "Продолжить: Река"],
])("offers to go on at %d s", (position, text) => {
  render(<ResumeButton track={{ title: "Река" }} position={position} onClick={() => {}} />);
  expect(screen.getByRole("button").textContent).toBe(text);
});

it("plays a track that is double-clicked, and pauses it with the next click", async () => {
  const press = vi.fn();
  render(<TrackRow track={{ id: "a", title: "Станция" }} onPlay={press} />);
  // A real double click counts its clicks in `detail`: the row plays at 1 and ignores 2.
  await userEvent.dblClick(screen.getByRole("button"));
  expect(press).toHaveBeenCalledTimes(1);
  await userEvent.click(screen.getByRole("button"));
  expect(press).toHaveBeenCalledTimes(2);
});

it("leaves a track its name with text at 200 %", () => {
  // Sizes in rem follow the root element, so this doubles them.
  document.documentElement.style.fontSize = "200%";
  render(
    <ul style={{ width: 296 }}>
      <TrackRow track={{ id: "a", title: "Станция" }} onPlay={() => {}}>
        <IconButton label="Отправить в чат">+</IconButton>
        <IconButton label="Убрать из плейлиста">×</IconButton>
      </TrackRow>
    </ul>,
  );
  const name = screen.getByText("Станция");
  // A cut name would have a scrollWidth larger than its clientWidth.
  expect(name.scrollWidth).toBe(name.clientWidth);
  // `cleanup` doesn't touch the root element, so the size is taken back here.
  document.documentElement.style.removeProperty("font-size");
});
