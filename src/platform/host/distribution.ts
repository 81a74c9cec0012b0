import { readStored } from "@/platform/storage";
import { isAndroid } from "./phone";

/** "play" in the build for the phone's store. Read once: an update may change it while this client runs. */
export const storeDistribution = readStored("velk:distribution") === "play" ? "play" : undefined;

/** The phone's store keeps this app up to date: nobody else may offer new versions. */
export const isStoreBuild = (): boolean => storeDistribution !== undefined && isAndroid();
