/** What a channel's link shows to whoever opens it. */
import { lazy } from "react";

/** The page /c/:handle. */
export const PublicChannel = lazy(() => import("./PublicChannel"));
