/*
 * Checks that a report is taken when its target is visible to the reporter, and refused when the
 * target or a field is wrong.
 */
import { expect, it } from "vitest";
import { meet } from "./chat-people";

it("takes reports about what one sees, and nothing else", async () => {
  const [anna, boris, vera] = await meet("anna", "boris", "vera");
  const { id } = await boris.write(await anna.openDirect(boris), "Купи слона");
  const report = { target_type: "message", target_id: id, reason: "spam" };
  // The longest comment that is accepted; one character more is among the refusals below.
  await anna.call("POST", "/reports/", { ...report, comment: "x".repeat(2000) });
  await anna.call("POST", "/reports/", { ...report, target_type: "user", target_id: boris.id });
  // Vera is not in the chat, so the message does not exist for her.
  expect(await vera.refusal("POST", "/reports/", report)).toBe(404);

  // Each case overrides part of a report that is otherwise accepted, so the status can be put down
  // to that change.
  const wrong: Array<[object, number]> = [
    [{ reason: "boring" }, 400],
    [{ target_type: "constructor" }, 400],
    [{ comment: "x".repeat(2001) }, 400],
    [{ comment: 5 }, 400],
    ...["user", "message", "theme", "track"].map((target_type): [object, number] => [
      { target_type, target_id: "nobody" },
      404,
    ]),
  ];
  for (const [change, status] of wrong) {
    expect(await anna.refusal("POST", "/reports/", { ...report, ...change }), JSON.stringify(change)).toBe(
      status,
    );
  }
});
