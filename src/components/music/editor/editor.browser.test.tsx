/*
 * Drives the playlist editor in a real browser, because sorting depends on measured row heights
 * and on where transformed rows appear. One list goes through removal, a drag with a stray second
 * finger, and restoring. The order of elements and the order on the screen are checked separately,
 * since they differ until the finger is lifted.
 */
import "@/styles/index.css";
import { cleanup, fireEvent, render, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it } from "vitest";
import { page } from "vitest/browser";
import { setLanguage } from "@/platform/i18n";
import PlaylistEditor from "./PlaylistEditor";

beforeEach(() => setLanguage("ru"));
afterEach(cleanup);

const titles = () =>
  [...document.querySelectorAll("li[data-row] .text-row")].map(({ textContent }) => textContent);
/** As they lie on the screen, whatever their order in the page is. */
const seen = () =>
  [...document.querySelectorAll("li[data-row]")]
    .sort((one, other) => one.getBoundingClientRect().top - other.getBoundingClientRect().top)
    .map((row) => row.querySelector(".text-row")?.textContent);

it("moves a row under one finger, past a track that was taken out", async () => {
  await page.viewport(390, 800);
  const nothing = () => {};
  const tracks = ["А", "Б", "В", "Г"].map((title) => ({ id: title, title, file_url: `/${title}` }));
  const playlist = { id: "p", name: "Лес" };
  const callbacks = { onCover: nothing, onDone: nothing, onCancel: nothing, onClose: nothing };
  render(<PlaylistEditor playlist={playlist} tracks={tracks} title="Лес" {...callbacks} />);
  fireEvent.click(screen.getAllByRole("button", { name: "Убрать из плейлиста" })[1]!);
  expect(titles()).toEqual(["А", "В", "Г"]);

  const [first, second] = screen.getAllByRole("button", { name: "Перетащить" });
  const { top, height } = first!.getBoundingClientRect();
  // Aims at the middle of a row, counted in row heights from the first one: 0 is the first row, 1
  // the second.
  const at = (rows: number, pointerId = 1) => ({
    pointerId,
    button: 0,
    clientY: top + height * (rows + 0.5),
  });
  fireEvent.pointerDown(first!, at(0));
  // The first finger holds the drag, so the second one's press and its far move must change
  // nothing.
  fireEvent.pointerDown(second!, at(1, 2));
  fireEvent.pointerMove(second!, at(9, 2));
  // With equal rows, 1.4 is past half of "В" but only 0.4 into "Г", so just one neighbour is
  // passed.
  fireEvent.pointerMove(first!, at(1.4));
  // displaced rows glide
  await expect.poll(seen).toEqual(["В", "А", "Г"]);
  expect(titles()).toEqual(["А", "В", "Г"]); // an element that moved would let go of the finger
  fireEvent.pointerUp(first!, at(1.4));
  expect(titles()).toEqual(["В", "А", "Г"]);

  fireEvent.click(screen.getByRole("button", { name: "Вернуть убранные (1)" }));
  // "Б" was second among all four, and takes that place again although its neighbours have
  // swapped.
  expect(titles()).toEqual(["В", "Б", "А", "Г"]);
});
