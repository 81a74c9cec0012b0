/** How long after its end a movement's traces stay: the last frame may still be under way. */
export const RELEASE_AFTER_MS = 200;

/** Elements that stay above the keyboard; the message area moves with the composer. */
const LIFTED = ".pad-safe-bottom, .kb-lift";
const MOVED = `${LIFTED}, .chat-scroll`;

interface Movement {
  height: number;
  duration: number;
  ease: string;
  /** How much of the movement has passed already, ms: the transition starts that much earlier. */
  late: number;
}

const isInert = (element: Element) => element.closest("[inert]") !== null;

const find = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];

/** The bottom inset, which the keyboard covers anyway. */
function bottomInset(): number {
  return Number.parseFloat(getComputedStyle(document.documentElement).getPropertyValue("--sab")) || 0;
}

/** Moves the marked elements in step with the keyboard; `skipInert` leaves hidden panes where they are. */
export function moveMarked({ height, duration, ease, late }: Movement, skipInert: boolean): void {
  const shift = height > 0 ? Math.max(0, height - bottomInset()) : 0;
  for (const element of find(MOVED)) {
    const stays = skipInert && isInert(element);
    element.style.transition = stays || duration === 0 ? "" : `transform ${duration}ms ${ease} ${-late}ms`;
    element.style.transform = stays || shift === 0 ? "" : `translateY(${-shift}px)`;
  }
}

/** Whether the keyboard may cover the page: the focused field rises above it, or there is none. */
export function isFocusLiftable(): boolean {
  const focused = document.activeElement;
  if (!focused || focused === document.body) return true;
  return !(focused instanceof HTMLIFrameElement) && focused.closest(LIFTED) !== null;
}

/** Gives what is about to move a layer of its own, so that the first frame isn't late. */
export function prepareMarked(): void {
  for (const element of find(LIFTED)) {
    if (isInert(element) || element.getClientRects().length === 0) continue;
    element.style.willChange = "transform";
    element.style.transform ||= "translateY(0px)";
  }
}

/** After the keyboard is gone, nothing of its movement stays on the elements. */
export function releaseMarked(): void {
  for (const element of find(MOVED)) {
    element.style.willChange = "";
    element.style.transition = "";
    element.style.transform = "";
  }
}
