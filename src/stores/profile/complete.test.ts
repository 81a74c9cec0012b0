/*
 * Checks how missing and null fields of a profile record are filled in, and which aura colours are
 * let through.
 */
import { expect, it } from "vitest";
import { auraColor, completeProfile } from ".";

it("gives every missing setting its meaning", () => {
  const profile = completeProfile({
    id: "1",
    username: "anna",
    notify_pet: false,
    push_preview: null as never,
  });
  // `notify_pet` was given as false and drops out; `push_preview` was null, so its default of true
  // counts.
  const flags = Object.entries(profile).filter(([, value]) => value === true);
  expect(flags.map(([key]) => key).sort()).toEqual(
    [
      "ideabox_enabled",
      "notify_wall",
      "push_preview",
      "rov_enabled",
      "show_last_seen",
      "wall_enabled",
    ].sort(),
  );
  expect(profile).toMatchObject({ username: "anna", bio: "", saved_visibility: "all" });
});

// The field has no default, so null passes through and a missing key stays missing.
it("keeps apart terms that were never accepted and terms that nobody asked for", () => {
  expect(
    completeProfile({ id: "1", username: "anna", terms_accepted_at: null }).terms_accepted_at,
  ).toBeNull();
  expect(completeProfile({ id: "1", username: "anna" })).not.toHaveProperty("terms_accepted_at");
});

it.each([
  ["#A1B2C3", "#A1B2C3"],
  ["  ", "#35d07f"],
  [null, "#35d07f"],
  ["red; background: url(x)", "#35d07f"],
])("draws the aura %j in %s", (color, drawn) => expect(auraColor(color)).toBe(drawn));
