/*
 * Turns the named menus into one numbered list on the console and runs the entry whose number is
 * typed on standard input. Printing and typing each build the list anew from the same map, so a
 * number counts against the menus as they are when the line arrives. A question is one more named
 * menu and shares this numbering.
 */
import { createInterface } from "node:readline";
import type { MenuEntry } from "../host";

type Item = { text: string; act(): void };

function itemsOf(entries: MenuEntry[], indent = ""): Item[] {
  return entries.flatMap((entry): Item[] => {
    if (entry === "separator" || entry.isEnabled === false) return [];
    const { label = entry.role ?? "", isTicked, entries: inner, act } = entry;
    if (inner) return itemsOf(inner, `${indent}${label}: `);
    if (!act) return [];
    const tick = isTicked === undefined ? "" : isTicked ? "[x] " : "[ ] ";
    return [{ text: indent + tick + label, act: () => act(!isTicked) }];
  });
}

/** A browser has neither tray nor keys of its own: they stand in the terminal, and a number presses one. */
export class Terminal {
  readonly #menus = new Map<string, MenuEntry[]>();
  #isDue = false;

  constructor() {
    createInterface({ input: process.stdin }).on("line", (line) => {
      // Typing "3" runs the item at index 2; a word gives NaN and an empty line -1, so neither
      // finds an item.
      this.#items()[Number(line) - 1]?.act();
    });
    // Waiting for input would otherwise keep the process alive.
    process.stdin.unref?.();
  }

  #items(): Item[] {
    return [...this.#menus.values()].flatMap((entries) => itemsOf(entries));
  }

  setMenu(name: string, entries: MenuEntry[]): void {
    this.#menus.set(name, entries);
    if (this.#isDue) return;
    this.#isDue = true;
    // several change at once
    setImmediate(() => {
      this.#isDue = false;
      const lines = this.#items().map(({ text }, place) => `${String(place + 1).padStart(4)}  ${text}`);
      console.log(`\n${lines.join("\n")}`);
    });
  }

  /** Gives the place of the button. */
  ask(question: string, buttons: string[]): Promise<number> {
    console.log(`\n${question}`);
    return new Promise((resolve) => {
      const answer = (place: number) => {
        this.setMenu("question", []);
        resolve(place);
      };
      this.setMenu(
        "question",
        buttons.map((label, place) => ({ label, act: () => answer(place) })),
      );
    });
  }
}
