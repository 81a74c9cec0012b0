/** How the service is doing, for those who run it. */
import { lazy } from "react";

/** /monitoring */
export const AdminMetrics = lazy(() => import("./AdminMetrics"));
