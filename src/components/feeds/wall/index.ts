/** The Wall as a whole: its rules, whom one doesn't read there, who may not write; and posts that go there from channels. */
import { lazySheet } from "@/platform/lazy";
import type { RepostToWallSheetProps } from "./RepostToWallSheet";
import type { WallInfoSheetProps } from "./WallInfoSheet";

export { formatBanDate } from "./ban-date";

export const WallInfoSheet = lazySheet<WallInfoSheetProps>(() => import("./WallInfoSheet"));
export const RepostToWallSheet = lazySheet<RepostToWallSheetProps>(() => import("./RepostToWallSheet"));
