const MARK = "page-covered";

/** Something fills the window for long: what lies below it is hidden, and stands still. Gives the undo. */
export function coverPage(): () => void {
  const { classList } = document.documentElement;
  classList.add(MARK);
  return () => classList.remove(MARK);
}

export const isPageCovered = (): boolean => document.documentElement.classList.contains(MARK);
