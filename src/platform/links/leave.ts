import { historyIndex, screenBefore, startHistoryIndex, stepBack } from "@/platform/viewport";
import { type NavigateOptions, navigate } from "./navigate";

/** One step back. Without an earlier screen of this client, as after a link from outside, the chat list opens. */
export function leavePage(): void {
  if (historyIndex() > startHistoryIndex()) stepBack();
  else navigate("/chat", { replace: true });
}

/**
 * Leads to a page after something was finished here, such as a form. If the user came from that page, this goes back: a
 * second entry of the same page would make the next step back seem to do nothing.
 */
export function returnTo(
  path: string,
  go: (path: string, options: NavigateOptions) => void = navigate,
): void {
  if (screenBefore() === path) stepBack();
  else go(path, { replace: true });
}
