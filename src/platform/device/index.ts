import { config } from "@/platform/config";
import { DESKTOP_AGENT_TOKEN, hostPlatform, isIos } from "@/platform/host";
import { readStored } from "@/platform/storage";
import type { DeviceInfo } from "@/server/api/records";

const DEVICE_ID_KEY = "velk:device-id";

function newDeviceId(): string {
  // not `newUuid`: on pages without randomUUID an installation is known by 32 plain digits
  if (crypto.randomUUID) return crypto.randomUUID();
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, "0")).join("");
}

/** Names this installation; made once, so that the server knows the device again after a sign-out. */
export function deviceId(): string {
  try {
    const known = localStorage.getItem(DEVICE_ID_KEY);
    if (known) return known;
    const id = newDeviceId().replace(/[^A-Za-z0-9-]/g, "");
    localStorage.setItem(DEVICE_ID_KEY, id);
    return id;
  } catch {
    return "nostorage-device";
  }
}

/** The same for signals of calls, which go without an id until one has been made. */
export const storedDeviceId = (): string | undefined => readStored(DEVICE_ID_KEY) ?? undefined;

function devicePlatform(): DeviceInfo["platform"] {
  const host = hostPlatform();
  if (host !== "web") return host;
  const isDesktop = navigator.userAgent.toLowerCase().includes(DESKTOP_AGENT_TOKEN.toLowerCase());
  return isDesktop ? "desktop" : "web";
}

const SYSTEMS = [
  ["Mac OS X", "Mac"],
  ["Windows", "Windows"],
  ["Linux", "Linux"],
] as const;

/** In this order: Edge and Opera also call themselves Chrome, and all of them Safari. */
const BROWSERS = [
  ["Firefox/", "Firefox"],
  ["Edg/", "Edge"],
  ["OPR/", "Opera"],
  ["Chrome/", "Chrome"],
  ["Safari/", "Safari"],
] as const;

const firstFound = (agent: string, names: ReadonlyArray<readonly [mark: string, name: string]>) =>
  names.find(([mark]) => agent.includes(mark))?.[1];

/** What the list of devices shows; its parts are joined by " · " so that the list can translate each. */
function deviceName(): string {
  const agent = navigator.userAgent;
  const platform = devicePlatform();
  if (platform === "ios") return agent.includes("iPad") ? "iPad" : "iPhone";
  if (platform === "android") {
    const model = agent.match(/;\s*([^;)]+?)\s+Build\//) ?? agent.match(/Android\s+[\d.]+;\s*([^;)]+)\)/);
    return model?.[1]?.trim() ? `Android · ${model[1].trim()}` : "Android";
  }
  const system = firstFound(agent, SYSTEMS) ?? "Компьютер";
  const program = platform === "desktop" ? "приложение" : (firstFound(agent, BROWSERS) ?? "браузер");
  return `${system} · ${program}`;
}

/** Describes this installation to the server when a session is opened. */
export const deviceInfo = (): DeviceInfo => ({
  device_id: deviceId(),
  device_name: deviceName(),
  platform: devicePlatform(),
  app_version: config.appVersion,
});

/** Whether the switch that allows adult content is offered: the iOS store forbids it. */
export const canEnableAdult = (): boolean => !isIos();
