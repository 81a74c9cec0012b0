/*
 * Checks with real canvases that a finished picture passes to another box only after its holder
 * has gone on to a different pose.
 */
import { afterEach, expect, it } from "vitest";
import { PetFilm } from "./PetFilm";

const films: PetFilm[] = [];

/** A pet of its own, which shows still pictures. */
function open() {
  const box = document.body.appendChild(document.createElement("div"));
  const film = new PetFilm(box, { width: 60, height: 72 }, true);
  films.push(film);
  // Direct children only: while a pose is being drawn, its canvas lies inside the studio's div, so
  // this stays null until the finished strip is in the box.
  const picture = () => box.querySelector(":scope > canvas");
  return { film, picture };
}

afterEach(() => {
  for (const film of films.splice(0)) film.end();
  document.body.replaceChildren();
});

const sit = { species: "cat", pose: "sit", look: {} };

it("draws a pose once for all who show it one after another, and never takes it from who shows it now", async () => {
  const [one, twin, third] = [open(), open(), open()];
  void one.film.show(sit);
  await expect.poll(one.picture).toBeTruthy();
  const first = one.picture();
  void twin.film.show(sit);
  await expect.poll(twin.picture).toBeTruthy();
  expect(one.picture()).toBe(first);

  void one.film.show({ ...sit, pose: "lie" });
  await expect.poll(() => one.picture() !== first && one.picture()).toBeTruthy();
  // No poll here: `show` puts a known strip into the box before its first await.
  void third.film.show(sit);
  expect(third.picture()).toBe(first);
});
