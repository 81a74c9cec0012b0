import { useMemo } from "react";
import type { NavTabId } from "@/server/api/records";
import { type ChangeOutcome, changeProfile, useOwnProfile } from "@/stores/profile";
import { useSections } from "@/stores/settings";
import { cleanNavTabs, DEFAULT_NAV_ORDER, NAV_TABS, type NavTab } from "./tabs";

/** The order of the tabs, and whether the user made it (`custom`). `mint` is the floating bar's order. */
export function useNavTabs(mint: boolean): { tabs: readonly NavTabId[]; custom: boolean } {
  const stored = useOwnProfile()?.nav_tabs;
  return useMemo(() => {
    const own = cleanNavTabs(stored);
    return { tabs: own ?? DEFAULT_NAV_ORDER[mint ? "mint" : "plain"], custom: own !== null };
  }, [stored, mint]);
}

/** The tabs to show, in their order; a hidden Wall has none. */
export function useVisibleNavTabs(mint: boolean): readonly NavTab[] {
  const { tabs } = useNavTabs(mint);
  const { wall } = useSections();
  return useMemo(() => tabs.filter((id) => id !== "wall" || wall).map((id) => NAV_TABS[id]), [tabs, wall]);
}

/** The order that the user made, or null for the look's own. */
export const saveNavTabs = (tabs: readonly NavTabId[] | null): Promise<ChangeOutcome> =>
  changeProfile("nav_tabs", tabs && cleanNavTabs(tabs), { tellScreens: true });
