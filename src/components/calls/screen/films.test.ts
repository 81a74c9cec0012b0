/*
 * Checks which holes filmsOf asks for when the phone draws the films itself. Each row's three
 * flags go into the media of a call with native set, and the main film's hole is compared together
 * with those of the previews.
 */
import { expect, it } from "vitest";
import type { CallsState } from "@/stores/calls";
import { filmsOf } from "./films";

const SCREEN = { peerId: "anna#screen", fit: true };
const ANNA = { peerId: "anna" };
const SMALL = { r: 12 };

/** Where the phone draws what: Anna's screen, Anna's camera, the own camera. */
it.each([
  ["nothing", [false, false, false], []],
  ["the own camera fills the room", [false, false, true], [{}]],
  ["the other's camera alone", [false, true, false], [ANNA]],
  ["both cameras", [false, true, true], [ANNA, SMALL]],
  [
    "a screen, with both cameras beside it",
    [true, true, true],
    [SCREEN, { ...ANNA, r: 12, over: true }, SMALL],
  ],
  ["a screen and the own camera", [true, false, true], [SCREEN, SMALL]],
])("%s", (_, [remoteScreenOn, remoteVideo, localOn], expected) => {
  const pair = {
    peer: { id: "anna", name: "Анна" },
    media: { native: true, remoteScreenOn, remoteVideo, localOn },
  } as CallsState["pair"];
  const { main, previews } = filmsOf(pair);
  // The main film comes first, then the previews. A null main is left out, so nothing to see gives
  // an empty list, while the own camera's empty hole still counts as one.
  expect([main, ...previews].flatMap((film) => (film ? [film.hole] : []))).toEqual(expected);
});
