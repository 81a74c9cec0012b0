import { lazy } from "react";

/** The page /music. */
export const Music = lazy(() => import("./Music"));
