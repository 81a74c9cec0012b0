/*
 * Entry point for reactions: the bar and glyph are exported directly, while the sheet and settings
 * page are loaded through dynamic imports.
 */
import { lazyScreen } from "@/components/kit";
import { lazySheet } from "@/platform/lazy";
import type { ReactionSheetProps } from "./ReactionSheet";

export { ReactionBar } from "./ReactionBar";
export { ReactionGlyph } from "./ReactionGlyph";

export const ReactionSheet = lazySheet<ReactionSheetProps>(() => import("./ReactionSheet"));

/** The page /profile/reactions. */
export const ProfileQuickReaction = lazyScreen(() => import("./ProfileQuickReaction"));
