/*
 * Loads the catalogue's screen on demand through a dynamic import.
 */
import { lazyScreen } from "@/components/kit";

export const MiniApps = lazyScreen(() => import("./MiniApps"));
