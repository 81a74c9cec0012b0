import { lazyPart } from "@/platform/lazy";

/** Owns the calls, for as long as the client runs. */
export const CallHost = lazyPart(() => import("./Host"));
