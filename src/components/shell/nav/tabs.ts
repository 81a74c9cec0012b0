import { Bookmark, LayoutGrid, type LucideIcon, MessageCircle, Music, Settings } from "lucide-react";
import type { IconName } from "@/components/kit";
import type { NavTabId } from "@/server/api/records";

export interface NavTab {
  id: NavTabId;
  to: string;
  /** Translated when shown. */
  label: string;
  icon: LucideIcon;
  /** The soft look's icon. */
  mint: IconName;
  size: readonly [width: number, height: number];
}

export const NAV_TABS: Readonly<Record<NavTabId, NavTab>> = {
  chat: { id: "chat", to: "/chat", label: "Чаты", icon: MessageCircle, mint: "navChat", size: [28, 20] },
  wall: { id: "wall", to: "/wall", label: "Стена", icon: LayoutGrid, mint: "navWall", size: [21, 21] },
  saved: { id: "saved", to: "/saved", label: "Избранное", icon: Bookmark, mint: "navSaved", size: [16, 21] },
  music: { id: "music", to: "/music", label: "Музыка", icon: Music, mint: "navMusic", size: [17, 21] },
  profile: {
    id: "profile",
    to: "/profile",
    label: "Настройки",
    icon: Settings,
    mint: "navSettings",
    size: [23, 23],
  },
};

/** What the profile tab looks like in the floating bar: there it stands for the person, not for the cogs. */
export const MINT_PROFILE_TAB = {
  label: "Профиль",
  mint: "navProfile",
  size: [21, 22],
} as const satisfies Partial<NavTab>;

export const NAV_TAB_IDS: readonly NavTabId[] = ["chat", "wall", "saved", "music", "profile"];
/** Can't be taken out: they lead to the chats, and to the settings that bring the others back. */
export const REQUIRED_NAV_TABS: readonly NavTabId[] = ["chat", "profile"];

export const DEFAULT_NAV_ORDER: Readonly<Record<"mint" | "plain", readonly NavTabId[]>> = {
  mint: ["music", "saved", "chat", "wall", "profile"],
  plain: NAV_TAB_IDS,
};

/** A stored order as far as it makes sense; null when it is no list at all. */
export function cleanNavTabs(list: unknown): NavTabId[] | null {
  if (!Array.isArray(list)) return null;
  const known = list.filter((id): id is NavTabId => NAV_TAB_IDS.includes(id));
  return [...new Set([...known, ...REQUIRED_NAV_TABS])];
}

export const isActiveTab = (tab: Pick<NavTab, "to">, path: string): boolean =>
  path === tab.to || path.startsWith(`${tab.to}/`);
