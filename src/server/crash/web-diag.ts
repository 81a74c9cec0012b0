import { after } from "@/platform/cleanup";
import type { PhonePlugins } from "@/platform/host";
import { appLog } from "@/platform/log";

/** What the phone host saw happen to the web view of an earlier run. */
export interface WebDiagItem {
  /** ms since the epoch. */
  t: number;
  /** "renderGone": the rendering process went away; anything else: the system ended the web view. */
  kind: string;
  /** With "renderGone": crashed, or ended by the system; missing when the host can't tell. */
  didCrash?: boolean;
  state?: "active" | "inactive" | "background" | (string & {});
  /** Free memory of the system with "renderGone", else of the app. */
  availMB?: number;
  lowMemory?: boolean;
  memWarnings?: number;
  lastWarningAgoS?: number;
  thermal?: string;
  lowPower?: boolean;
  path?: string;
}

const PATIENCE_MS = 1500;

export interface WebDiag {
  items: WebDiagItem[];
  /** What each of them says. */
  lines: string[];
}

/** The host's records, an empty list when it has none, nothing when there is no answer. */
export async function takeWebDiag(plugin: PhonePlugins["WebDiag"]): Promise<WebDiag | undefined> {
  const tooLong = new Promise<undefined>((resolve) => void after(PATIENCE_MS, () => resolve(undefined)));
  const reply = await Promise.race([plugin.take().catch(() => undefined), tooLong]);
  if (!reply) return undefined;
  const items = (reply.items ?? []) as WebDiagItem[];
  const lines = items.map(formatWebDiagItem);
  for (const line of lines) appLog.warn(`webdiag: ${line}`);
  return { items, lines };
}

/* not shown: developers read these texts in the log and in reports */
const STATES: Record<string, string> = {
  active: "на экране",
  inactive: "на экране, неактивно",
  background: "в фоне",
};

/* not shown */
function describeEnd({ kind, didCrash }: WebDiagItem): string {
  if (kind !== "renderGone" || didCrash === false) return "процесс WebView убит системой";
  return didCrash ? "процесс WebView упал" : "процесс WebView пропал";
}

/* not shown */
function describeWarnings({ memWarnings = 0, lastWarningAgoS }: WebDiagItem): string | false {
  if (memWarnings <= 0) return false;
  const last = lastWarningAgoS === undefined ? "" : `, последнее за ${lastWarningAgoS} с`;
  return `предупреждений о памяти за минуту: ${memWarnings}${last}`;
}

/* not shown */
export function formatWebDiagItem(item: WebDiagItem): string {
  const { state, availMB, thermal } = item;
  const memoryOf = item.kind === "renderGone" ? "свободно в системе" : "приложению свободно";
  const details = [
    state && (STATES[state] ?? state),
    availMB !== undefined && `${memoryOf} ${availMB} МБ`,
    item.lowMemory && "система: мало памяти",
    describeWarnings(item),
    thermal && thermal !== "nominal" && `нагрев ${thermal}`,
    item.lowPower && "энергосбережение",
    item.path,
  ].filter(Boolean);
  const event = `${new Date(item.t).toLocaleTimeString("ru-RU")} ${describeEnd(item)}`;
  return details.length > 0 ? `${event} (${details.join("; ")})` : event;
}
