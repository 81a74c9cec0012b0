/*
 * Checks in a real document which mouseover events still reach a handler on the body while
 * ignorePassingRows is active, and that its returned function ends the filtering.
 */
import { expect, it } from "vitest";
import { ignorePassingRows } from "./resting-mouse";

it("tells the page of a mouse that comes into the list or leaves it, not of rows that pass beneath it", () => {
  document.body.innerHTML = `<p>Рядом</p><ul><li>Анна</li><li>Борис</li></ul>`;
  const [beside, rows, anna, boris] = ["p", "ul", "li", "li + li"].map(
    (name) => document.querySelector(name)!,
  );
  const heard: string[] = [];
  document.body.onmouseover = ({ target }) => heard.push((target as Element).textContent);
  // relatedTarget is the element the mouse came from; the filter needs both ends to tell a passing
  // row from a real entry.
  const enter = (row: Element, from: Element) =>
    row.dispatchEvent(new MouseEvent("mouseover", { bubbles: true, relatedTarget: from }));

  const stop = ignorePassingRows(rows as HTMLElement);
  enter(anna!, beside!);
  enter(boris!, anna!);
  enter(beside!, boris!);
  expect(heard).toEqual(["Анна", "Рядом"]);

  stop();
  enter(boris!, anna!);
  expect(heard).toEqual(["Анна", "Рядом", "Борис"]);
  document.body.onmouseover = null;
});
