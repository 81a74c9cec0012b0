/*
 * Keeps one row of elements per person inside a given box. `show` matches the rows to a new roster
 * by id, and `light` toggles the highlight between rosters through the stream id that `show` left
 * in each row.
 */
import type { ObsRosterEntry } from "@/stores/calls";
import { element, Face } from "./face";

interface Row {
  element: HTMLElement;
  face: Face;
  label: HTMLElement;
  stream: string;
}

/** Everybody in the call, one below the other; people who speak are highlighted. */
export class PeopleList {
  readonly #rows = new Map<string, Row>();

  constructor(private readonly box: HTMLElement) {}

  show(people: readonly ObsRosterEntry[]): void {
    const ids = new Set(people.map(({ id }) => id));
    for (const [id, row] of this.#rows) {
      if (ids.has(id)) continue;
      row.element.remove();
      this.#rows.delete(id);
    }
    for (const person of people) {
      const row = this.#rows.get(person.id) ?? this.#add(person.id);
      row.stream = person.stream;
      row.face.show(person);
      row.label.textContent = person.name;
      // Appending an element that is already in the box moves it to the end: rows A, B with the
      // roster B, A become A, B and then B, A.
      this.box.append(row.element); // in the call's order
    }
  }

  light(isSpeaking: (stream: string) => boolean): void {
    for (const { element, stream } of this.#rows.values()) {
      element.classList.toggle("speaking", isSpeaking(stream));
    }
  }

  #add(id: string): Row {
    const face = new Face();
    const label = element("name");
    const row = { element: element("person", face.element, label), face, label, stream: "" };
    this.#rows.set(id, row);
    return row;
  }
}
