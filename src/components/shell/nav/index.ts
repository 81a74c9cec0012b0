export { AppNav } from "./AppNav";
export {
  RAIL_POSITION_LABELS,
  RAIL_POSITIONS,
  type RailPosition,
  setRailCallSlot,
  setRailPosition,
  setRailSlotElement,
  useRailCallSlot,
  useRailPosition,
  useRailSlotElement,
} from "./rail";
export {
  cleanNavTabs,
  DEFAULT_NAV_ORDER,
  MINT_PROFILE_TAB,
  NAV_TAB_IDS,
  NAV_TABS,
  type NavTab,
  REQUIRED_NAV_TABS,
} from "./tabs";
export { saveNavTabs, useNavTabs, useVisibleNavTabs } from "./useNavTabs";
export { useWallNewCount, WallBadge } from "./WallBadge";
