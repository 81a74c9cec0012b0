/*
 * Checks that neither keys nor a direct focus call get past the cover once `leaving` is set.
 */
import { act, cleanup, render, screen } from "@testing-library/react";
import { afterEach, expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { leaving } from "@/server/session";
import { LeavingCover } from "./LeavingCover";

afterEach(() => {
  cleanup();
  leaving.set(false);
});

it("takes the page away from whoever has signed out, for good", async () => {
  render(
    <>
      <input />
      <LeavingCover />
    </>,
  );
  const field = screen.getByRole("textbox");
  field.focus();
  act(() => leaving.set(true));
  // Escape comes twice because a browser may close a modal dialog on the second press although the
  // first was cancelled.
  for (const key of ["{Escape}", "{Escape}", "{Tab}"]) await userEvent.keyboard(key);
  field.focus();
  expect(document.activeElement).toBe(screen.getByRole("dialog"));
});
