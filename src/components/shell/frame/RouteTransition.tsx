import { type ReactNode, Suspense, useEffect, useRef, useState } from "react";
import { useLocation, useNavigationType } from "react-router";
import { appLog } from "@/platform/log";
import { historyIndex, noteScreen, useReturnedFocus, useScrollRestore } from "@/platform/viewport";
import { CHAT_TAB_ROUTES, chooseMove, isTabSwitch, pathDepth, type ScreenMove } from "./transition";

interface Shown {
  path: string;
  /** The router's number of the history entry. */
  index: number;
  move: ScreenMove;
  isRestored: boolean;
}

/** The next screen after a move; the same path keeps everything, so that a re-render moves nothing. */
function showNext(last: Shown, path: string, isPop: boolean): Shown {
  const index = historyIndex();
  if (path === last.path) return index === last.index ? last : { ...last, index };
  const isBack = isPop && index < last.index; // "forward" is a pop as well
  const isUp = pathDepth(path) < pathDepth(last.path);
  return {
    path,
    index,
    move: chooseMove(last.path, path, isBack),
    isRestored: !isTabSwitch(last.path, path) && (isPop || isUp),
  };
}

/** Makes a new container for each path, so that its screen comes in with a movement that says where one went. */
export function RouteTransition({ children }: { children: ReactNode }) {
  const { pathname, key } = useLocation();
  const isPop = useNavigationType() === "POP";
  const container = useRef<HTMLDivElement>(null);
  const [last, setShown] = useState<Shown>(() => ({
    path: pathname,
    index: historyIndex(),
    move: "",
    isRestored: false,
  }));
  const shown = showNext(last, pathname, isPop);
  if (shown !== last) setShown(shown);

  const isChatTab = CHAT_TAB_ROUTES.has(pathname);
  useScrollRestore(container, key, pathname, shown.isRestored, isChatTab);
  useReturnedFocus(container, key, shown.isRestored, isChatTab);
  useEffect(() => appLog.info(`route ${pathname}`), [pathname]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each entry of the history has its own
  useEffect(() => noteScreen(pathname), [pathname, key]);

  return (
    <div
      ref={container}
      key={isChatTab ? "chat-tabs" : pathname}
      className={`route-transition h-full overflow-clip ${shown.move}`}
    >
      <Suspense fallback={null}>{children}</Suspense>
    </div>
  );
}
