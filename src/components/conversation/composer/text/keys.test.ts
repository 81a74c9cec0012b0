/*
 * Checks which formatting a key press gives, with Latin and Russian letters, Ctrl or Cmd, and
 * presses that must give none.
 */
import { expect, it } from "vitest";
import { markOfKey } from "./keys";

/**
 * The last name is the key: "Ctrl+Shift+X" becomes key "X" with ctrlKey and shiftKey true.
 */
const press = (keys: string) => {
  const names = keys.split("+");
  return markOfKey({
    key: names.at(-1)!,
    ctrlKey: names.includes("Ctrl"),
    metaKey: names.includes("Cmd"),
    altKey: names.includes("Alt"),
    shiftKey: names.includes("Shift"),
  });
};

it.each([
  ["Ctrl+b", "bold"],
  ["Cmd+ш", "italic"],
  ["Ctrl+U", "underline"], // Caps Lock
  ["Ctrl+Shift+X", "strike"],
  ["Ctrl+Shift+ь", "code"], // Caps Lock
  ["Cmd+Shift+З", "spoiler"],
  ["Ctrl+Shift+B", undefined], // reports a fault
  ["Ctrl+x", undefined], // cuts
  ["Ctrl+Alt+b", undefined],
  ["b", undefined],
])("formats with %s: %s", (keys, mark) => expect(press(keys)).toBe(mark));
