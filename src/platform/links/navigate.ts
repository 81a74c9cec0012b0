import { safeNextPath } from "./path";

/** Passed as navigation state to /chat, it opens this chat or channel. */
export interface ChatRouteState {
  chatId: string;
  /** Shown until the chat has loaded. */
  title?: string;
  kind?: "channel" | "secret";
}

export interface NavigateOptions {
  state?: unknown;
  /** Takes the place of the current history entry. */
  replace?: boolean;
}
type Navigator = (path: string, options: NavigateOptions) => void;

let navigator: Navigator | null = null;
/** A call of `navigate` while no router was there: before the first render, or while the tree is rebuilt. */
let waiting: Parameters<Navigator> | null = null;

/** Called by the root with its router; returns the undo. */
export function lendNavigator(lent: Navigator): () => void {
  navigator = lent;
  if (waiting) lent(...waiting);
  waiting = null;
  return () => {
    if (navigator === lent) navigator = null;
  };
}

/** Opens a screen from outside the interface's tree; targets that aren't paths of the client are ignored. */
export function navigate(path: string, options: NavigateOptions = {}): void {
  const target = safeNextPath(path);
  if (!target) return;
  if (navigator) navigator(target, options);
  else waiting = [target, options];
}
