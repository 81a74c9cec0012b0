/** How the service is doing, for those who run it. */
import { lazyScreen } from "@/components/kit";

/** /monitoring */
export const AdminMetrics = lazyScreen(() => import("./AdminMetrics"));
