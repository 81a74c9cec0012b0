import { useEffect, useEffectEvent, useLayoutEffect, useRef } from "react";
import { useLocation } from "react-router";
import { afterPaint } from "@/platform/after-paint";
import { listen } from "@/platform/cleanup";
import { desktopBridge, isPhoneApp } from "@/platform/host";
import { useStore } from "@/platform/store";
import { backActions, historyIndex, startHistoryIndex } from "@/platform/viewport";
import { openChat } from "@/stores/chats";

const isBrowser = (): boolean => !isPhoneApp() && !desktopBridge();

/** On a phone the browser's back button lies where an app's would, and people expect the same of it. */
const isPhoneBrowser = (): boolean => isBrowser() && matchMedia("(pointer: coarse)").matches;

/**
 * Going back from the client's first history entry would leave the page, even with a chat open. So a copy of that
 * entry, the guard, lies below it, with the same index for the router. "first": the tab had no page before the client.
 */
type Guard = "first" | "later";
const guardHere = (): Guard | undefined => (history.state as { guard?: Guard } | null)?.guard;
let hasGuard = false;

/** Whether the browser's back button closes what is open. */
const takesBack = (): boolean => isPhoneBrowser() || backActions.get().some(({ isScreen }) => isScreen);

function layGuard(): void {
  const { state, length } = history;
  const guard: Guard = length === 1 ? "first" : "later";
  history.replaceState({ ...state, usr: null, guard }, "");
  history.pushState(state, "");
  hasGuard = true;
}

interface BrowserBack {
  /** Closes what was opened last; false when nothing took it. */
  close: () => boolean;
  /** Goes back where the history has nothing to go back to. */
  leave: () => void;
}

/**
 * In a phone's browser, going back closes what is open, as in the phone apps. In every browser it leaves a screen
 * within a page.
 */
export function useBrowserBack({ close, leave }: BrowserBack): void {
  const { pathname, key } = useLocation();
  const layers = useStore(backActions).length;
  const hasScreen = useStore(backActions, (actions) => actions.some(({ isScreen }) => isScreen));
  const hasChat = useStore(openChat, (open) => open !== null) && pathname === "/chat";
  const open = layers + (hasChat ? 1 : 0);

  /** The entry that the router shows. */
  const shown = useRef({ index: 0, state: null as unknown, address: "" });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each navigation shows another entry
  useLayoutEffect(() => {
    shown.current = { index: historyIndex(), state: history.state, address: location.href };
  }, [key]);

  const isOpen = open > 0;
  // biome-ignore lint/correctness/useExhaustiveDependencies: another entry may be the first again
  useEffect(() => {
    if (!isOpen || hasGuard || historyIndex() !== startHistoryIndex()) return;
    if (takesBack()) layGuard();
    // in desktop browsers, too, going back closes the chat before it leaves the client; the chat is painted first
    else if (hasChat && isBrowser()) return afterPaint(layGuard);
  }, [isOpen, hasChat, hasScreen, key]);

  const onGuard = (guard: Guard) => {
    if (isOpen && close()) {
      // something else is still open: the guard must stay below
      if (open > 1) return history.forward();
      takePlace();
      return;
    }
    takePlace();
    if (guard === "first") leave();
    else history.back();
  };
  /** The guard becomes the shown entry: a reload must find the right address there. */
  const takePlace = () => {
    hasGuard = false;
    history.replaceState(shown.current.state, "", shown.current.address);
  };

  const onPop = useEffectEvent((event: PopStateEvent) => {
    const { index } = shown.current;
    const guard = guardHere();
    const isBackAgain = !guard && historyIndex() === index;
    const isStepBack = historyIndex() === index - 1;
    const isClosing = !guard && isStepBack && isOpen && takesBack() && close();
    if (!guard && !isBackAgain && !isClosing) return;
    // the page stays as it is: the router would take this for a navigation
    event.stopImmediatePropagation();
    if (guard) onGuard(guard);
    else if (isClosing) history.forward();
  });
  // before the router's own listener
  useLayoutEffect(
    () => listen(window, "popstate", (event: PopStateEvent) => onPop(event), { capture: true }),
    [],
  );
}
