/*
 * Draws the floating bottom bar of the soft look. The current path selects one index among the
 * visible tabs, and that index drives the rest: the pill's position, the highlighted tab, the
 * colours of the badge and whether the page fades out below the bar. The outer nav lets taps
 * through and only the island takes them, so the page stays usable beside it. The bar also
 * announces its element to the rest of the app while it is mounted.
 */
import { useLayoutEffect, useRef } from "react";
import { useLocation } from "react-router";
import { classes, MaskIcon } from "@/components/kit";
import { publishBar } from "@/platform/edges";
import { haptic } from "@/platform/host";
import { useT } from "@/platform/i18n";
import type { NavTabId } from "@/server/api/records";
import { Pill, usePill } from "./pill";
import { TabLink } from "./TabLink";
import { isActiveTab, MINT_PROFILE_TAB } from "./tabs";
import { useVisibleNavTabs } from "./useNavTabs";
import { useWallNewCount, WallBadge } from "./WallBadge";

/** Tabs whose messages lie on a canvas or a wallpaper: a fade into the page's ground would show there. */
const FEEDS: ReadonlySet<NavTabId> = new Set(["saved", "wall"]);

/** The soft look's bar: a glass island over the page's lower edge, a pill behind the tab one is on. */
export function MintBottomNav() {
  const t = useT();
  const { pathname } = useLocation();
  // The profile tab is copied with its fields for this look laid over it, so the shared tab object
  // stays unchanged.
  const tabs = useVisibleNavTabs(true).map((tab) =>
    tab.id === "profile" ? { ...tab, ...MINT_PROFILE_TAB } : tab,
  );
  // The index counts visible tabs only, in the order in which they are drawn below. It is -1 on a
  // path that belongs to none of them, and then no tab is highlighted.
  const active = tabs.findIndex((tab) => isActiveTab(tab, pathname));
  const pill = usePill(active, tabs.length);
  const bar = useRef<HTMLElement>(null);
  // Runs once, after the element exists and before the browser paints. What publishBar returns
  // becomes the effect's cleanup, so the arrow must go on returning it.
  useLayoutEffect(() => publishBar("nav", bar.current!), []);
  // Comparing indexes also covers -1: nothing matches, the result is false and the fade is drawn.
  // With the wall third in the row and open, index 2 equals active 2 and the fade is left out.
  const isOverFeed = tabs.some(({ id }, index) => index === active && FEEDS.has(id));
  const newPosts = useWallNewCount();
  return (
    <nav
      ref={bar}
      aria-label={t("Разделы")}
      className="text-first pointer-events-none fixed inset-x-0 bottom-0 z-20 px-4 pt-2 pb-[max(12px,calc(var(--sab)-6px))]"
    >
      {!isOverFeed && (
        // fades out what scrolls by below the island
        <span
          aria-hidden
          className="absolute inset-x-0 bottom-0 h-3/4 bg-linear-to-t from-background from-20% to-transparent"
        />
      )}
      <div className="lift-2 pointer-events-auto relative mx-auto max-w-[420px] rounded-pill bg-card/80 p-1.5 [backdrop-filter:var(--bar-blur)] [@media(prefers-reduced-transparency:reduce)]:bg-card">
        <div style={pill.style} className="relative flex">
          <Pill index={pill.index} way="across" />
          {tabs.map((tab, index) => (
            <TabLink
              key={tab.id}
              tab={tab}
              isActive={index === active}
              onTap={() => haptic("light")}
              className={classes(
                "press grid h-12 flex-1 place-items-center rounded-pill text-ink",
                index === active && "text-accent-foreground",
              )}
            >
              <MaskIcon name={tab.mint} size={tab.size} />
              {tab.id === "wall" && (
                <WallBadge
                  n={newPosts}
                  className={classes(
                    "absolute top-0.5 left-1/2 ml-1",
                    index === active && "bg-card text-card-foreground",
                  )}
                />
              )}
            </TabLink>
          ))}
        </div>
      </div>
    </nav>
  );
}
