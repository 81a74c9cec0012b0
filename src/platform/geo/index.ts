import { isPhoneApp } from "@/platform/host";

export type { GeoError, GeoPoint, GeoPosition } from "./position";

/** Position, permission and map links load when somebody shares a place. */
export const loadGeo = () => import("./position");

/** The phone apps ask for the permission once, at their first start. */
export async function askGeoOnFirstLaunch(): Promise<void> {
  if (!isPhoneApp()) return;
  const geo = await loadGeo();
  await geo.askGeoOnFirstLaunch();
}
