import { lazy } from "react";

export const MiniApps = lazy(() => import("./MiniApps"));
