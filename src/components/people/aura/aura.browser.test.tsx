/*
 * Draws the aura in a real browser with the app's styles. One test counts flames as presence and
 * the setting change; the other follows the caption from hover to unhover.
 */
import "@/styles/index.css";
import { act, cleanup, render, screen } from "@testing-library/react";
import { afterEach, expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { writeSetting } from "@/stores/settings";
import { AuraAvatar, type AuraOwner } from ".";

afterEach(() => {
  cleanup();
  localStorage.clear();
});

const draw = (owner: AuraOwner, active = true) =>
  render(
    <div style={{ padding: 60 }}>
      <AuraAvatar active={active} owner={owner} size={46}>
        <b data-testid="picture">A</b>
      </AuraAvatar>
    </div>,
  );
/** All flames are one element: an animated picture. */
const flames = () => document.querySelectorAll(".aura > *").length;

it("burns while the person is online and the device lets it move", () => {
  draw({}, false);
  expect(flames()).toBe(0);
  // flames() counts in the whole document, so the first drawing has to go before the second one is
  // counted.
  cleanup();
  draw({});
  expect(flames()).toBe(1);
  act(() => writeSetting("aura_anim", false));
  expect(flames()).toBe(0);
});

it("says what the person says where a pointer rests", async () => {
  draw({ aura_text: " на связи " });
  await userEvent.hover(screen.getByTestId("picture"));
  // Nothing shows at once, since the pointer has to rest first; findByRole then keeps asking until
  // the caption is there.
  expect(screen.queryByRole("tooltip")).toBeNull();
  expect((await screen.findByRole("tooltip")).textContent).toBe("на связи");
  await userEvent.unhover(screen.getByTestId("picture"));
  await expect.poll(() => screen.queryByRole("tooltip")).toBeNull();
});
