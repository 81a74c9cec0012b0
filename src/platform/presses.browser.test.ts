/*
 * Sends made-up clicks and selections through a real document, to check which clicks still reach
 * their buttons and which text is read from an element. The tests share one page, so its body is
 * emptied after each.
 */
import { afterEach, expect, it, vi } from "vitest";
import { selectedTextIn } from "./selection";
import { dropStrayPresses } from "./stray-presses";

/**
 * Does nothing until a test sets it. It isn't reset, so a later test calls the same undo again.
 */
let stop = () => {};
afterEach(() => {
  stop();
  document.body.replaceChildren();
});

const button = (name: string) => {
  const element = document.body.appendChild(document.createElement("button"));
  element.textContent = name;
  return element;
};
const click = (target: Element, detail: number, timeStamp: number, x = 10) => {
  const event = new PointerEvent("click", {
    bubbles: true,
    cancelable: true,
    detail,
    clientX: x,
    clientY: 10,
  });
  // An event's own time is read-only; a property on the object itself hides it, and the test
  // needn't wait.
  Object.defineProperty(event, "timeStamp", { value: timeStamp });
  target.dispatchEvent(event);
};

it("drops the second half of a double click when something else is there by then", () => {
  stop = dropStrayPresses();
  const heard = vi.fn();
  const [first, second] = [button("Далее"), button("Удалить")];
  for (const each of [first, second]) each.addEventListener("click", () => heard(each.textContent));
  click(first, 1, 1000);
  click(first, 2, 1100);
  // Same spot and a running count, but another button: dropped. The next click starts a new count
  // 190 px away and is heard.
  click(second, 3, 1200);
  click(second, 1, 1300, 200);
  expect(heard.mock.calls.flat()).toEqual(["Далее", "Далее", "Удалить"]);
});

it("cuts a selection to an element, and reads its emoji", () => {
  document.body.innerHTML = `<p>до</p><p id="text">один <img alt="🐸"> два</p><p>после</p>`;
  const [before, text, behind] = document.querySelectorAll("p");
  const select = (from: Node, start: number, to: Node, end: number) =>
    document.getSelection()?.setBaseAndExtent(from, start, to, end);
  select(before!.firstChild!, 1, behind!.firstChild!, 2);
  expect(selectedTextIn(text!)).toBe("один 🐸 два");
  // Starts two letters into the first word and ends before anything of the paragraph behind.
  select(text!.firstChild!, 2, behind!, 0);
  expect(selectedTextIn(text!)).toBe("ин 🐸 два");
  select(before!.firstChild!, 0, before!.firstChild!, 2);
  expect(selectedTextIn(text!)).toBe("");
});
