/** The tab bar's routes: moving among them is a change of place, not of depth. */
const TAB_ROUTES: ReadonlySet<string> = new Set(["/chat", "/wall", "/saved", "/music", "/profile"]);
/** One chat page serves them all. */
export const CHAT_TAB_ROUTES: ReadonlySet<string> = new Set(["/chat", "/saved", "/wall"]);

export type ScreenMove = "route-tab" | "screen-push" | "screen-pop" | "";

export const pathDepth = (path: string): number => path.split("/").filter(Boolean).length;

export const isTabSwitch = (from: string, to: string): boolean =>
  from !== to && TAB_ROUTES.has(from) && TAB_ROUTES.has(to);

/** How the next screen comes in. */
export function chooseMove(from: string, to: string, isBack: boolean): ScreenMove {
  if (from === "/") return ""; // it only redirects: there is no screen to move away from
  if (isTabSwitch(from, to)) return "route-tab";
  if (isBack) return "screen-pop";
  const deeper = pathDepth(to) - pathDepth(from);
  if (deeper === 0) return "";
  return deeper > 0 ? "screen-push" : "screen-pop";
}
