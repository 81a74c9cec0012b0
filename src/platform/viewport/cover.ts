import { leaveFullScreen } from "./full-screen";

const MARK = "page-covered";

/** Something fills the window for long: what lies below it is hidden, and stands still. Gives the undo. */
export function coverPage(): () => void {
  const { classList } = document.documentElement;
  classList.add(MARK);
  return () => classList.remove(MARK);
}

export const isPageCovered = (): boolean => document.documentElement.classList.contains(MARK);

/** What is to be seen: a screen lies below everything that covers the page, a dialog only below calls. */
type Wanted = "screen" | "dialog";

const coverings = new Set<(wanted: Wanted) => void>();

/** For what covers the page: `stepAside` runs when the user has asked for something on it. Gives the undo. */
export function onPageWanted(stepAside: (wanted: Wanted) => void): () => void {
  coverings.add(stepAside);
  return () => coverings.delete(stepAside);
}

/** Call it when a notification, a link or a shortcut opens something on the page: else it may open unseen. */
export function showPage(wanted: Wanted = "screen"): void {
  leaveFullScreen();
  for (const stepAside of [...coverings]) stepAside(wanted);
}
