export { type OtaManifest, readOtaManifest } from "./manifest";
export { restoreOtaRoute, saveOtaRoute, setOtaRouteState } from "./route";

/*
 * New clients come with the page itself: no host offers an updater yet. The start-up asks all the same, so that one
 * can be put here without touching it.
 */

/** Whether a newer client is being put in place and the page is about to reload. */
export const bootOta = async (): Promise<boolean> => false;
/** Looks for newer clients while this one runs. */
export const scheduleOtaChecks = (): void => {};
/** Puts a waiting client in place at a quiet moment. */
export const watchOtaApply = (): void => {};
