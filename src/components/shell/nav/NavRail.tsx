/*
 * Draws the wide screen's navigation as a grid column whose row template comes from the chosen
 * rail position. The tabs sit in row two whatever the position; the box with the call slot and the
 * player takes row three, or row one when the tabs are at the bottom. The active index is worked
 * out from the path here and serves both the pill and the links. The slot's element goes to the
 * rail store through its ref, so that a call can find its place, and the player beside it steps
 * aside by the same store.
 */
import { useLocation } from "react-router";
import { classes, MaskIcon } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { Pill, usePill } from "./pill";
import { RailPlayer } from "./RailPlayer";
import { type RailPosition, setRailSlotElement, useRailPosition } from "./rail";
import { TabLink } from "./TabLink";
import { isActiveTab } from "./tabs";
import { useVisibleNavTabs } from "./useNavTabs";
import { useWallNewCount, WallBadge } from "./WallBadge";

/** The player's room is kept free whether something plays or not: tabs that one reaches for must not move. */
const ROWS: Record<RailPosition, string> = {
  top: "grid-rows-[0px_auto_minmax(0,1fr)]",
  middle:
    "grid-rows-[minmax(0,1fr)_auto_minmax(min(21.25rem,100%-62.5*var(--spacing)),1fr)] [@media(max-height:560px)]:grid-rows-[0px_auto_minmax(0,1fr)]",
  bottom: "grid-rows-[minmax(0,1fr)_auto]",
};

/** The wide screen's tabs, at the left edge, with what plays and a minimised call below them. */
export function NavRail({ mint }: { mint: boolean }) {
  const t = useT();
  const position = useRailPosition();
  const { pathname } = useLocation();
  // Asked with false in both looks: the rail keeps the plain bar's order and labels even when
  // `mint` is on, and the nav tests hold it to that.
  const tabs = useVisibleNavTabs(false);
  // On "/music/12" with the default plain order this is 3. It is -1 when no tab fits the path:
  // then no link is lit, and the pill stays where it last stood.
  const active = tabs.findIndex((tab) => isActiveTab(tab, pathname));
  // Called in the plain look too, since a hook can't be conditional. No Pill is drawn there, but
  // the last index is still remembered for the next bar.
  const pill = usePill(active, tabs.length);
  const newPosts = useWallNewCount();
  return (
    <aside
      data-position={position}
      className={classes(
        "text-first order-first grid h-full w-[calc(--spacing(20)+var(--sal))] shrink-0 grid-cols-1 justify-items-center pt-[calc(var(--sat)+12px)] pb-[calc(var(--sab)+12px)] pl-(--sal) pointer-coarse:w-[calc(--spacing(26)+var(--sal))]",
        !mint && "border-r border-border",
        ROWS[position],
      )}
    >
      <nav
        aria-label={t("Разделы")}
        className={classes("row-start-2 self-center", mint && "plate rounded-pill p-1")}
      >
        <div style={pill.style} className={classes("relative flex flex-col", !mint && "gap-1")}>
          {mint && <Pill index={pill.index} way="down" />}
          {tabs.map((tab, index) => (
            <TabLink
              key={tab.id}
              tab={tab}
              isActive={index === active}
              className={classes(
                "press grid h-12 place-items-center [@media(max-height:560px)]:pointer-fine:h-10",
                mint
                  ? "w-14 rounded-pill text-ink pointer-coarse:w-20"
                  : "w-12 rounded-control text-muted-foreground hover:bg-surface-3",
                index === active && (mint ? "text-accent-foreground" : "bg-accent-soft text-foreground"),
              )}
            >
              {mint ? <MaskIcon name={tab.mint} size={tab.size} /> : <tab.icon size={24} />}
              {tab.id === "wall" && (
                <WallBadge
                  n={newPosts}
                  className={classes(
                    "absolute top-1 right-0.5",
                    index === active && "bg-card text-card-foreground",
                  )}
                />
              )}
            </TabLink>
          ))}
        </div>
      </nav>
      <div
        className={classes(
          "flex min-h-0 flex-col items-center justify-end gap-3",
          position === "bottom" ? "row-start-1 pb-3" : "row-start-3 pt-3",
        )}
      >
        <div ref={setRailSlotElement} className="empty:hidden" />
        <RailPlayer mint={mint} />
      </div>
    </aside>
  );
}
