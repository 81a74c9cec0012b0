/** Telling the service's moderators of a person, a track, a theme, a message or a post. */
import { lazySheet } from "@/platform/lazy";

export const ReportSheet = lazySheet(() => import("./ReportSheet"));
