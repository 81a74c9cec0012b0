/** What a channel's link shows to whoever opens it. */
import { lazyScreen } from "@/components/kit";

/** The page /c/:handle. */
export const PublicChannel = lazyScreen(() => import("./PublicChannel"));
