import { listen } from "@/platform/cleanup";
import { distanceToEnd } from "./geometry";

/** A feed that grows within this time after a press was opened by it. */
const SOON_MS = 1000;
const CONTROLS = "button, a, [role=button], .cursor-pointer";

/** The last row, whether or not it stands in a block. */
const lastOf = (list: Element): Element | null => list.lastElementChild?.lastElementChild ?? null;

/**
 * A press in the last rows of a feed may open something there: a list of tracks, a transcript. A view that follows the
 * feed's end would pull it up, away from the pointer; so the view stays until that is closed again.
 */
export class OpenedBelow {
  #press: { at: number; height: number; last: Element | null } | null = null;
  #isAway = false;

  watch(feed: HTMLElement, list: Element): () => void {
    const note = ({ target }: Event) => {
      if (!(target as Element).closest(CONTROLS)) return;
      this.#press = { at: performance.now(), height: feed.scrollHeight, last: lastOf(list) };
    };
    return listen(feed, "click", note, { capture: true, passive: true });
  }

  /** Called after the feed has changed its size: whether the view should follow the feed's end. */
  follows(feed: HTMLElement, list: Element, isAtEnd: boolean): boolean {
    if (!isAtEnd) {
      if (!this.#isAway || distanceToEnd(feed) > 1) return false;
      this.#isAway = false;
      return true;
    }
    this.#isAway = false;
    const press = this.#press;
    if (!press || performance.now() - press.at > SOON_MS) return true;
    // a new message isn't something that the press has opened
    if (feed.scrollHeight <= press.height + 1 || lastOf(list) !== press.last) return true;
    this.#isAway = true;
    return false;
  }

  /** The reader has scrolled since: closing what was opened no longer leads back to the end. */
  forget(): void {
    this.#isAway = false;
  }
}
