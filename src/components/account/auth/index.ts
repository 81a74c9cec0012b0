import { lazyPart } from "@/platform/lazy";

export { Backdrop } from "./Backdrop";

/** The page /auth. Whoever is signed in needs none of its code; the start fetches it for everybody else. */
export const AuthPage = lazyPart(() => import("./AuthPage"));
