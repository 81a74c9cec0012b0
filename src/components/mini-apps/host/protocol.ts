/**
 * What the client and a bot's page say to each other over the frame's border. Pages are strangers: whatever comes
 * from them is read field by field, and nothing that they send can throw here.
 */
import { desktopBridge, hostPlatform } from "@/platform/host";
import { cutText } from "@/platform/text";

/** Every message carries it, in both directions. */
const MARK = "webapp";
const VERSION = "1.0";
const MAX_BUTTON_TEXT = 64;
const MAX_POPUP_TEXT = 500;

/** The colours of the client's theme, as pages know them. */
export interface WebAppThemeParams {
  bg_color: string;
  secondary_bg_color: string;
  text_color: string;
  hint_color: string;
  link_color: string;
  button_color: string;
  button_text_color: string;
  color_scheme: "dark" | "light";
}

/** The page's main button, drawn by the client under the page. */
export interface MainButtonState {
  text: string;
  visible: boolean;
  active: boolean;
  progress: boolean;
  color?: string;
  text_color?: string;
}

export interface MiniAppPopup {
  id: number;
  kind: "alert" | "confirm";
  message: string;
}

/** What a page may ask for, read and cut to its limits. */
export type MiniAppRequest =
  | { method: "ready" | "expand" | "close" | "minimize" | "openBotChat" }
  | { method: "setMainButton"; button: MainButtonState }
  | { method: "setBackButton"; visible: boolean }
  | { method: "openLink"; url: string }
  | { method: "haptic"; type: string; style: string }
  | { method: "showPopup"; popup: MiniAppPopup }
  | { method: "sendData"; data: string };

/** What the client tells a page. */
export interface MiniAppEvents {
  backButtonClicked: undefined;
  mainButtonClicked: undefined;
  themeChanged: WebAppThemeParams;
  popupClosed: { id: number; result: boolean };
}

interface WebAppMessage {
  ovk: typeof MARK;
  method?: string;
  params?: Record<string, unknown>;
  event?: string;
  data?: unknown;
}

const fieldsOf = (value: unknown): Record<string, unknown> =>
  value !== null && typeof value === "object" ? (value as Record<string, unknown>) : {};

/** Text, numbers and true become text; objects don't: their own conversion is the page's code. */
function textOf(value: unknown): string {
  if (typeof value === "string") return value;
  return (typeof value === "number" && value !== 0) || value === true ? String(value) : "";
}

/** `sendData` keeps what the page sent, 0 and false included. */
const anyTextOf = (value: unknown): string =>
  value === 0 || value === false ? String(value) : textOf(value);

function readMainButton(params: Record<string, unknown>): MainButtonState {
  const { color, text_color } = params;
  return {
    text: cutText(textOf(params.text), MAX_BUTTON_TEXT),
    visible: Boolean(params.visible),
    active: params.active !== false,
    progress: Boolean(params.progress),
    ...(typeof color === "string" && { color }),
    ...(typeof text_color === "string" && { text_color }),
  };
}

function readPopup(params: Record<string, unknown>): MiniAppPopup {
  const id = typeof params.id === "object" ? 0 : Number(params.id);
  return {
    id: Number.isFinite(id) ? id : 0,
    kind: params.kind === "confirm" ? "confirm" : "alert",
    message: cutText(textOf(params.message), MAX_POPUP_TEXT),
  };
}

/** The request in a message's data, or nothing when it isn't one that the client knows. */
export function readRequest(message: unknown): MiniAppRequest | null {
  const { ovk, method, params } = fieldsOf(message);
  if (ovk !== MARK) return null;
  const given = fieldsOf(params);
  switch (method) {
    case "ready":
    case "expand":
    case "close":
    case "minimize":
    case "openBotChat":
      return { method };
    case "setMainButton":
      return { method, button: readMainButton(given) };
    case "setBackButton":
      return { method, visible: Boolean(given.visible) };
    case "openLink":
      return { method, url: textOf(given.url) };
    case "haptic":
      return { method, type: textOf(given.type) || "impact", style: textOf(given.style) };
    case "showPopup":
      return { method, popup: readPopup(given) };
    case "sendData":
      return { method, data: anyTextOf(given.data) };
    default:
      return null;
  }
}

/** The message that carries an event. */
export function eventMessage<K extends keyof MiniAppEvents>(
  event: K,
  data?: MiniAppEvents[K],
): WebAppMessage {
  return { ovk: MARK, event, ...(data !== undefined && { data }) };
}

const LOCAL_HOST = /^(localhost|127\.\d+\.\d+\.\d+|\[::1\])$/;

/**
 * The origin of a page that may be shown, or nothing. Only pages from elsewhere: the frame's sandbox lets a page keep
 * its own origin, so one of ours could read the session.
 */
export function pageOrigin(address: unknown, own = location.origin): string | null {
  if (typeof address !== "string") return null;
  let url: URL;
  try {
    url = new URL(address);
  } catch {
    return null;
  }
  const isSafe = url.protocol === "https:" || (url.protocol === "http:" && LOCAL_HOST.test(url.hostname));
  return isSafe && url.origin !== own ? url.origin : null;
}

export function miniAppPlatform(): "desktop" | "ios" | "android" | "web" {
  return desktopBridge() ? "desktop" : hostPlatform();
}

let pen: CanvasRenderingContext2D | null | undefined;

/** Any notation that style sheets know, or a theme's bare "240 3% 6%", as "#rrggbb" where it is opaque. */
function normalColor(value: string, fallback: string): string {
  if (!value) return fallback;
  pen ??= Object.assign(document.createElement("canvas"), { width: 1, height: 1 }).getContext("2d");
  if (!pen) return fallback;
  pen.fillStyle = fallback;
  // what the context doesn't understand leaves the fallback in place
  pen.fillStyle = /^(#|rgb|hsl)/.test(value) ? value : `hsl(${value})`;
  return String(pen.fillStyle);
}

/** 0 for black, 1 for white; also 1 for anything but an opaque "#rrggbb". */
export function relativeLuminance(color: string): number {
  const [, digits] = /^#?([0-9a-f]{6})$/i.exec(color) ?? [];
  if (!digits) return 1;
  const [red = 0, green = 0, blue = 0] = [0, 2, 4].map(
    (at) => Number.parseInt(digits.slice(at, at + 2), 16) / 255,
  );
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

/** The client's colours as they are painted now. */
export function miniAppThemeParams(): WebAppThemeParams {
  const styles = getComputedStyle(document.documentElement);
  const read = (name: string, fallback: string) =>
    normalColor(styles.getPropertyValue(name).trim(), fallback);
  const ground = read("--background", "#ffffff");
  return {
    bg_color: ground,
    secondary_bg_color: read("--card", ground),
    text_color: read("--foreground", "#000000"),
    hint_color: read("--muted-foreground", "#888888"),
    link_color: read("--primary", "#2481cc"),
    button_color: read("--primary", "#2481cc"),
    button_text_color: read("--primary-foreground", "#ffffff"),
    color_scheme: relativeLuminance(ground) < 0.5 ? "dark" : "light",
  };
}

/** The page's address with all that it may know of this launch behind its own fragment. */
export function launchAddress(
  page: string,
  initData: string,
  platform: string,
  theme: WebAppThemeParams,
): string {
  const parameters = new URLSearchParams({
    ovkWebAppData: initData,
    ovkWebAppVersion: VERSION,
    ovkWebAppPlatform: platform,
    ovkWebAppThemeParams: JSON.stringify(theme),
  });
  return `${page}${page.includes("#") ? "&" : "#"}${parameters}`;
}
