/*
 * Draws the plain look's bar, fixed to the bottom edge, with links of equal width that show icons
 * alone. It holds no state of its own: the path decides which tab is lit, and the tab list and the
 * Wall's count come from shared hooks.
 */
import { useLocation } from "react-router";
import { classes } from "@/components/kit";
import { haptic } from "@/platform/host";
import { useT } from "@/platform/i18n";
import { TabLink } from "./TabLink";
import { isActiveTab } from "./tabs";
import { useVisibleNavTabs } from "./useNavTabs";
import { useWallNewCount, WallBadge } from "./WallBadge";

export function PlainBottomNav() {
  const t = useT();
  const { pathname } = useLocation();
  const newPosts = useWallNewCount();
  return (
    <nav
      aria-label={t("Разделы")}
      className="focus-inside pointer-events-auto fixed inset-x-0 bottom-0 z-20 flex border-t border-border bg-background pb-(--sab)"
    >
      {useVisibleNavTabs(false).map((tab) => {
        // "/music/12" lights the music tab, "/musical" doesn't.
        const isActive = isActiveTab(tab, pathname);
        // The label inside is not displayed; the link's name for screen readers is the aria-label
        // that TabLink sets.
        return (
          <TabLink
            key={tab.id}
            tab={tab}
            isActive={isActive}
            onTap={() => haptic("light")}
            className={classes(
              "grid h-14 flex-1 place-items-center text-muted-foreground transition-colors",
              isActive && "text-primary",
            )}
          >
            <tab.icon size={24} />
            {tab.id === "wall" && <WallBadge n={newPosts} className="absolute top-1.5 left-1/2 ml-1" />}
            <span className="hidden">{t(tab.label)}</span>
          </TabLink>
        );
      })}
    </nav>
  );
}
