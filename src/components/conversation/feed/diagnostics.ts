import { rowId } from "@/components/conversation/row";
import type { ViewState } from "@/components/conversation/state";
import { windowAround } from "@/components/media/tray";
import { after } from "@/platform/cleanup";
import { appLog } from "@/platform/log";
import { distanceToEnd } from "@/platform/reading";
import { ownProfile } from "@/stores/profile";
import type { Page } from "./Scroller";

/** A larger gap below the last row means that something has pushed it away. */
const LARGEST_GAP_PX = 40;
const SETTLED_AFTER_MS = 1500;
/** Sizes change in every frame of an animation: these entries are written at most this often. */
const EVERY_MS: Record<string, number> = { grow: 400, hold: 1000, "repin-webkit": 400 };

const writtenAt = new Map<string, number>();

/** Where the feed stands, for reports of views that jumped. */
export function logFeed(tag: string, { feed, rows }: Page, view: ViewState, detail?: string | number): void {
  const now = performance.now();
  if (now - (writtenAt.get(tag) ?? Number.NEGATIVE_INFINITY) < (EVERY_MS[tag] ?? 0)) return;
  writtenAt.set(tag, now);
  const values = {
    top: Math.round(feed.scrollTop),
    dist: Math.round(distanceToEnd(feed)),
    sh: feed.scrollHeight,
    ch: feed.clientHeight,
    pinned: view.pinnedToBottom ? 1 : 0,
  };
  const said = typeof detail === "number" ? `${detail > 0 ? "+" : ""}${Math.round(detail)}` : detail;
  // written after the frame that it tells of
  after(0, () => {
    const msgs = rows.querySelectorAll("li").length;
    appLog.info(`feed ${[tag, said].filter(Boolean).join(" ")} ${describe({ ...values, msgs })}`);
  });
}

const describe = (values: Record<string, string | number>): string =>
  Object.entries(values)
    .map(([name, value]) => `${name}=${value}`)
    .join(" ");

/** Between the last row and the lower edge of what can be seen of the feed. */
export function gapBelow({ feed, content }: Page): number {
  const padding = Number.parseFloat(getComputedStyle(content).paddingBottom) || 0;
  const last = content.lastElementChild?.getBoundingClientRect().bottom ?? 0;
  return Math.round(feed.getBoundingClientRect().bottom - padding - last);
}

/** Own messages that haven't arrived are named so. */
const PENDING = rowId({ id: "pending-" });

/** Top and height in the page. */
function placeOf(element: Element): string {
  const { top, height } = element.getBoundingClientRect();
  return `${Math.round(top)}+${Math.round(height)}`;
}

/** Writes down the composer and the last rows when they don't stand where the newest message belongs. */
export function logTail(reason: string, page: Page): void {
  const gap = gapBelow(page);
  const distance = distanceToEnd(page.feed);
  if ((gap >= 0 && gap <= LARGEST_GAP_PX) || distance > LARGEST_GAP_PX) return;
  const rows = Array.from(page.rows.querySelectorAll("li"))
    .slice(-5)
    .map((row) => {
      const { opacity, visibility } = getComputedStyle(row);
      const marks = [
        opacity !== "1" && `o${opacity}`,
        visibility === "hidden" && "hidden",
        row.getAnimations().length > 0 && "moving",
        row.dataset.senderId === ownProfile.get()?.id && "own",
        row.id.startsWith(PENDING) && "pending",
      ].filter(Boolean);
      return `${placeOf(row)}${marks.length > 0 ? `(${marks})` : ""}`;
    });
  const around = windowAround(page.feed);
  const composer = around.querySelector<HTMLElement>(".kb-lift");
  const sizes = {
    gap,
    dist: Math.round(distance),
    sh: page.feed.scrollHeight,
    ch: page.feed.clientHeight,
    compose: composer ? placeOf(composer) : "none",
    room: getComputedStyle(around).getPropertyValue("--compose-h") || "none",
  };
  appLog.info(`feedtail ${reason} ${describe(sizes)} rows=${rows.join(",")}`);
}

/** Once everything has had time to come to rest; gives what calls it off. */
export const logTailSoon = (reason: string, page: Page): (() => void) =>
  after(SETTLED_AFTER_MS, () => logTail(reason, page));
