import { useLocation } from "react-router";
import { classes, MaskIcon } from "@/components/kit";
import { useT } from "@/lib/i18n";
import { usePill } from "./pill";
import { TabLink } from "./TabLink";
import { isActiveTab } from "./tabs";
import { useVisibleNavTabs } from "./useNavTabs";
import { useWallNewCount, WallBadge } from "./WallBadge";

/** The wide screen's tabs, at the left edge. */
export function NavRail({ mint }: { mint: boolean }) {
  const t = useT();
  const { pathname } = useLocation();
  const tabs = useVisibleNavTabs(false);
  const active = tabs.findIndex((tab) => isActiveTab(tab, pathname));
  const pill = usePill(active, tabs.length);
  const newPosts = useWallNewCount();
  return (
    <aside className="order-first flex h-full w-[72px] shrink-0 flex-col items-center justify-center border-r border-border pt-(--sat) pb-(--sab) pl-(--sal)">
      <nav aria-label={t("Разделы")} style={pill} className="relative flex flex-col">
        {active >= 0 && (
          <span
            aria-hidden
            className="absolute inset-x-0 top-0 h-[calc(100%/var(--n))] translate-y-[calc(var(--i)*100%)] rounded-pill bg-accent transition-transform duration-(--transition-duration-screen) ease-screen"
          />
        )}
        {tabs.map((tab, index) => (
          <TabLink
            key={tab.id}
            tab={tab}
            isActive={index === active}
            className={classes(
              "grid size-13 place-items-center rounded-pill text-ink transition-colors",
              index === active && "text-accent-foreground",
            )}
          >
            {mint ? <MaskIcon name={tab.mint} size={tab.size} /> : <tab.icon size={24} />}
            {tab.id === "wall" && <WallBadge n={newPosts} className="absolute top-1 left-1/2 ml-1.5" />}
          </TabLink>
        ))}
      </nav>
    </aside>
  );
}
