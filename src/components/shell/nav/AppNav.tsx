import { useNarrowScreen } from "@/platform/viewport";
import { useSoftStyle } from "@/stores/theme";
import { MintBottomNav } from "./MintBottomNav";
import { NavRail } from "./NavRail";
import { PlainBottomNav } from "./PlainBottomNav";

/**
 * The way between the top-level screens. On narrow screens it lies over the page's lower edge, and lists end with
 * "pb-(--mint-nav-space)"; on wide ones it is the first column of the row that it stands in.
 */
export function AppNav() {
  const isSoft = useSoftStyle();
  if (!useNarrowScreen()) return <NavRail mint={isSoft} />;
  return isSoft ? <MintBottomNav /> : <PlainBottomNav />;
}
