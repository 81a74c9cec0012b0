import { useSoftStyle } from "@/lib/theme";
import { useNarrowScreen } from "@/lib/viewport";
import { MintBottomNav } from "./MintBottomNav";
import { NavRail } from "./NavRail";
import { PlainBottomNav } from "./PlainBottomNav";

/**
 * The way between the top-level screens. It stands directly in a screen's outermost box, a flex column that turns into a
 * row on wide screens ("flex h-full flex-col wide:flex-row"), and finds its edge there by itself. The floating bar
 * lies over the page: lists end with "pb-(--mint-nav-space)".
 */
export function AppNav() {
  const isSoft = useSoftStyle();
  if (!useNarrowScreen()) return <NavRail mint={isSoft} />;
  return isSoft ? <MintBottomNav /> : <PlainBottomNav />;
}
