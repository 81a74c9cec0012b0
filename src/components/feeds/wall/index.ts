/** The Wall as a whole: its rules, whom one doesn't read there, who may not write; and posts that go there from channels. */
import { lazySheet } from "@/platform/lazy";
import type { RepostToWallProps } from "./RepostToWall";
import type { WallInfoProps } from "./WallInfo";

export { formatBanDate } from "./ban-date";

export const WallInfo = lazySheet<WallInfoProps>(() => import("./WallInfo"));
export const RepostToWall = lazySheet<RepostToWallProps>(() => import("./RepostToWall"));
