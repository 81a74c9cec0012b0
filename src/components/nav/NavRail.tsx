/*
 * Draws the wide screen's tabs as a column, with a slot and the player below. The chosen position
 * selects the grid's rows, while the tabs stay in the second row and the player's area in the
 * third. The path gives the active tab, and its index drives the pill through style variables, as
 * in the bottom bar.
 */
import { useLocation } from "react-router";
import { classes, MaskIcon } from "@/components/kit";
import { useT } from "@/lib/i18n";
import { usePill } from "./pill";
import { RailPlayer } from "./RailPlayer";
import { type RailPosition, setRailSlotElement, useRailPosition } from "./rail";
import { TabLink } from "./TabLink";
import { isActiveTab } from "./tabs";
import { useVisibleNavTabs } from "./useNavTabs";
import { useWallNewCount, WallBadge } from "./WallBadge";

/** The player's room is kept free whether something plays or not: tabs that one reaches for must not move. */
const ROWS: Record<RailPosition, string> = {
  top: "grid-rows-[0px_auto_minmax(0,1fr)]",
  middle: "grid-rows-[minmax(0,1fr)_auto_minmax(min(330px,100%-16rem),1fr)]",
  bottom: "grid-rows-[minmax(0,1fr)_auto_minmax(0,330px)]",
};

/** The wide screen's tabs, at the left edge, with what plays and a minimised call below them. */
export function NavRail({ mint }: { mint: boolean }) {
  const t = useT();
  // Moves the tabs by the row sizes alone. In the middle position the third row is at least 330px,
  // or the height less 16rem if that is smaller: with a 16px rem, 800px of inner height leaves 544
  // and so 330 holds, while 500px leaves 244.
  const position = useRailPosition();
  const { pathname } = useLocation();
  const tabs = useVisibleNavTabs(false);
  // It is -1 on a path that belongs to no tab; the pill is then not drawn and no tab is marked.
  const active = tabs.findIndex((tab) => isActiveTab(tab, pathname));
  // Called in the plain look too, where no pill is drawn: hooks must run in the same order on each
  // render. The variables are set on the nav element and reach the pill by inheritance.
  const pill = usePill(active, tabs.length);
  const newPosts = useWallNewCount();
  // The slot's ref is a function, so React hands it the element on mounting and null on
  // unmounting. While the slot is empty it is hidden, and so adds no gap above the player.
  return (
    <aside
      data-position={position}
      className={classes(
        "order-first grid h-full shrink-0 justify-items-center gap-3 border-r border-divider px-2 pt-[calc(var(--sat)+12px)] pb-[calc(var(--sab)+12px)] pl-[calc(var(--sal)+8px)]",
        ROWS[position],
      )}
    >
      <nav
        aria-label={t("Разделы")}
        style={pill}
        className={classes("row-start-2 flex flex-col", mint ? "plate rounded-pill p-1" : "gap-1")}
      >
        <div className="relative flex flex-col">
          {mint && active >= 0 && (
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
                "grid size-12 place-items-center transition-colors",
                mint ? "rounded-pill text-ink" : "rounded-control text-muted-foreground hover:bg-surface-3",
                index === active && (mint ? "text-accent-foreground" : "bg-accent-soft text-foreground"),
              )}
            >
              {mint ? <MaskIcon name={tab.mint} size={tab.size} /> : <tab.icon size={24} />}
              {tab.id === "wall" && <WallBadge n={newPosts} className="absolute top-1 left-1/2 ml-1" />}
            </TabLink>
          ))}
        </div>
      </nav>
      <div className="row-start-3 flex min-h-0 flex-col items-center justify-end gap-3">
        <div ref={setRailSlotElement} className="empty:hidden" />
        <RailPlayer mint={mint} />
      </div>
    </aside>
  );
}
