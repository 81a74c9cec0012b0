import { historyIndex, screenBefore, startHistoryIndex, stepBack } from "@/platform/viewport";
import { type NavigateOptions, navigate } from "./navigate";

/** One step back; whoever came by a link from outside has no screen of ours there and gets the chats. */
export function leavePage(): void {
  if (historyIndex() > startHistoryIndex()) stepBack();
  else navigate("/chat", { replace: true });
}

/**
 * To the page that what was done here belongs to. Whoever came from there goes back: else it would stand in the history
 * twice, and the next step back would seem to do nothing.
 */
export function returnTo(
  path: string,
  go: (path: string, options: NavigateOptions) => void = navigate,
): void {
  if (screenBefore() === path) stepBack();
  else go(path, { replace: true });
}
