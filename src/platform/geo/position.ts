import { messageOf } from "@/platform/errors";
import { hostPlatform, isIos, isPhoneApp, openExternalLink, phonePlugin } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { readStored, writeStored } from "@/platform/storage";

export interface GeoPoint {
  lat: number;
  lng: number;
}

export interface GeoPosition extends GeoPoint {
  /** Metres, or null when nobody says. */
  accuracy: number | null;
}

type GeoFailure = "denied" | "unavailable" | "timeout";

const FAILURE_TEXTS: Record<GeoFailure, string> = {
  denied: "Нет доступа к геопозиции — разрешите его в настройках",
  unavailable: "Не удалось определить местоположение",
  timeout: "Местоположение определяется слишком долго — попробуйте ещё раз",
};

export class GeoError extends Error {
  constructor(readonly kind: GeoFailure) {
    super(translate(FAILURE_TEXTS[kind]));
  }
}

const ASKED_KEY = "velk.geo.asked";
const REQUEST = { enableHighAccuracy: true, timeout: 15_000, maximumAge: 30_000 };

/** Whether the position may be asked for; on phones asks for the permission where it is missing. */
async function ensureGeoPermission(): Promise<boolean> {
  if (!isPhoneApp()) return true;
  const plugin = phonePlugin("Geolocation");
  if (!plugin) return false;
  // a coarse position is a position
  const isGranted = ({ location, coarseLocation }: { location: string; coarseLocation?: string }) =>
    location === "granted" || coarseLocation === "granted";
  try {
    return isGranted(await plugin.checkPermissions()) || isGranted(await plugin.requestPermissions());
  } catch {
    return false;
  }
}

/** The phone apps ask once, at their first start, so that the first shared location needn't. */
export async function askGeoOnFirstLaunch(): Promise<void> {
  const plugin = phonePlugin("Geolocation");
  if (!plugin || readStored(ASKED_KEY)) return;
  writeStored(ASKED_KEY, "1", "device");
  // if storage doesn't work, this would ask at every start
  if (!readStored(ASKED_KEY)) return;
  try {
    const { location } = await plugin.checkPermissions();
    if (location.startsWith("prompt")) await plugin.requestPermissions();
  } catch {
    // a refusal: sharing a place asks again
  }
}

async function getPhonePosition(): Promise<GeoPosition> {
  if (!(await ensureGeoPermission())) throw new GeoError("denied");
  try {
    const { coords } = await phonePlugin("Geolocation")!.getCurrentPosition(REQUEST);
    return { lat: coords.latitude, lng: coords.longitude, accuracy: coords.accuracy ?? null };
  } catch (error) {
    const message = messageOf(error);
    if (/denied|permission/i.test(message)) throw new GeoError("denied");
    throw new GeoError(/timeout/i.test(message) ? "timeout" : "unavailable");
  }
}

/** Where the user is now; fails with a `GeoError`. */
export function getPosition(): Promise<GeoPosition> {
  if (isPhoneApp()) return getPhonePosition();
  return new Promise((resolve, reject) => {
    if (!navigator.geolocation) {
      reject(new GeoError("unavailable"));
      return;
    }
    navigator.geolocation.getCurrentPosition(
      ({ coords }) =>
        resolve({ lat: coords.latitude, lng: coords.longitude, accuracy: coords.accuracy ?? null }),
      ({ code, PERMISSION_DENIED, TIMEOUT }) =>
        reject(
          new GeoError(code === PERMISSION_DENIED ? "denied" : code === TIMEOUT ? "timeout" : "unavailable"),
        ),
      REQUEST,
    );
  });
}

interface MapLink {
  /** The map service. */
  label: string;
  url: string;
}

/** The point in the map services that this system is likely to have. */
export function mapLinks(lat: number, lng: number): MapLink[] {
  const isApple = isIos() || (hostPlatform() === "web" && /mac/i.test(navigator.platform));
  return [
    { label: translate("Яндекс Карты"), url: `https://yandex.ru/maps/?pt=${lng},${lat}&z=16&l=map` },
    ...(isApple
      ? [{ label: translate("Apple Карты"), url: `https://maps.apple.com/?ll=${lat},${lng}&q=${lat},${lng}` }]
      : []),
    {
      label: translate("Google Карты"),
      url: `https://www.google.com/maps/search/?api=1&query=${lat},${lng}`,
    },
  ];
}

export function formatCoords(lat: number, lng: number): string {
  return `${lat.toFixed(5)}, ${lng.toFixed(5)}`;
}

export const canOpenAppSettings = (): boolean => isIos();

export const openAppSettings = (): void => openExternalLink("app-settings:");
