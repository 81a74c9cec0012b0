import type { ObsRosterEntry } from "@/stores/calls";

/**
 * Names come from strangers, and the page lies beside the client with the streamer's session: texts go in as text,
 * never as HTML.
 */
export function element(className: string, ...children: Node[]): HTMLElement {
  const made = document.createElement("div");
  made.className = className;
  made.append(...children);
  return made;
}

/** Somebody's picture, or the first letter of their name. */
export class Face {
  readonly element = element("face");
  #shown = "";

  show({ name, avatar }: Pick<ObsRosterEntry, "name" | "avatar">): void {
    const next = `${avatar} ${name}`;
    if (next === this.#shown) return;
    this.#shown = next;
    const letter = [...name.trim()][0]?.toUpperCase() ?? "?";
    this.element.textContent = letter;
    if (!avatar) return;
    const picture = new Image();
    picture.alt = "";
    picture.onload = () => next === this.#shown && this.element.replaceChildren(picture);
    picture.src = avatar;
  }
}
