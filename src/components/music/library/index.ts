import { lazyScreen } from "@/platform/lazy";

/** The page /music. */
export const Music = lazyScreen(() => import("./Music"));
