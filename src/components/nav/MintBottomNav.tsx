/*
 * Draws the floating tab bar and tells the page how much room it takes. The path decides which tab
 * is active, and usePill turns that index into style variables that move the pill. Meanwhile
 * useNavSpace measures the bar through a ref and keeps a root style property in step with its size
 * for as long as the bar is mounted.
 */
import { useLayoutEffect, useRef } from "react";
import { useLocation } from "react-router";
import { classes, MaskIcon } from "@/components/kit";
import { raise } from "@/lib/events";
import { haptic } from "@/lib/host";
import { useT } from "@/lib/i18n";
import { usePill } from "./pill";
import { TabLink } from "./TabLink";
import { isActiveTab, MINT_PROFILE_TAB } from "./tabs";
import { useVisibleNavTabs } from "./useNavTabs";
import { useWallNewCount, WallBadge } from "./WallBadge";

/** Publishes the bar's height as --mint-nav-space, so that lists and composers end above it. */
function useNavSpace() {
  const bar = useRef<HTMLElement>(null);
  // A layout effect runs before the browser paints, so the first frame already has the right
  // space.
  useLayoutEffect(() => {
    const element = bar.current;
    if (!element) return;
    const root = document.documentElement.style;
    const publish = () => {
      // Rounded up, since a part of a pixel lost would let the bar cover the page's edge: 76.3
      // becomes 77px.
      root.setProperty("--mint-nav-space", `${Math.ceil(element.getBoundingClientRect().height)}px`);
      // Raised after the property is set, so that whoever listens can already measure with the new
      // value.
      raise("velk:nav-space");
    };
    publish();
    const observer = new ResizeObserver(publish);
    observer.observe(element);
    return () => {
      observer.disconnect();
      // The property sits on the root element and would outlive the bar; the event then tells that
      // the space is gone.
      root.removeProperty("--mint-nav-space");
      raise("velk:nav-space");
    };
  }, []);
  return bar;
}

/** The soft look's bar: a glass island over the page's lower edge, a pill behind the tab one is on. */
export function MintBottomNav() {
  const t = useT();
  const { pathname } = useLocation();
  // Spreads into a new object, so the shared tab isn't changed; the later fields win.
  const tabs = useVisibleNavTabs(true).map((tab) =>
    tab.id === "profile" ? { ...tab, ...MINT_PROFILE_TAB } : tab,
  );
  const active = tabs.findIndex((tab) => isActiveTab(tab, pathname));
  // With four tabs the pill is a quarter of the inner width, and index 2 moves it by 200% of
  // itself, onto the third tab.
  const pill = usePill(active, tabs.length);
  const bar = useNavSpace();
  const newPosts = useWallNewCount();
  return (
    <nav
      ref={bar}
      aria-label={t("Разделы")}
      className="pointer-events-none fixed inset-x-0 bottom-0 z-20 px-4 pt-2 pb-[calc(var(--sab)+12px)]"
    >
      <div
        style={pill}
        className="bar lift-2 pointer-events-auto relative mx-auto flex max-w-[420px] rounded-pill p-1.5"
      >
        <span
          aria-hidden
          className="absolute inset-y-1.5 left-1.5 w-[calc((100%-12px)/var(--n))] translate-x-[calc(var(--i)*100%)] rounded-pill bg-accent transition-transform duration-(--transition-duration-screen) ease-screen"
        />
        {tabs.map((tab, index) => (
          <TabLink
            key={tab.id}
            tab={tab}
            isActive={index === active}
            onTap={() => haptic("light")}
            className={classes(
              "grid h-12 flex-1 place-items-center rounded-pill text-ink transition-colors",
              index === active && "text-accent-foreground",
            )}
          >
            <MaskIcon name={tab.mint} size={tab.size} />
            {tab.id === "wall" && <WallBadge n={newPosts} className="absolute top-1 left-1/2 ml-1.5" />}
          </TabLink>
        ))}
      </div>
    </nav>
  );
}
