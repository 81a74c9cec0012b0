import { lazyPart } from "@/platform/lazy";

export { Backdrop } from "./Backdrop";

/** The page /auth. The start loads its code only for people who aren't signed in. */
export const AuthPage = lazyPart(() => import("./AuthPage"));
