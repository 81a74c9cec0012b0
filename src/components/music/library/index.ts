import { lazyScreen } from "@/components/kit";

/** The page /music. */
export const Music = lazyScreen(() => import("./Music"));
