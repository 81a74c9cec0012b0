import { config } from "@/platform/config";
import { type HostPlatform, hostPlatform, storeDistribution } from "@/platform/host";
import { formatAppLog } from "@/platform/log";
import { firstApi as api } from "@/server/api";
import type { WebDiagItem } from "./web-diag";

/** What the developers need to know about the client that a report comes from. */
interface BugReportMeta {
  platform: HostPlatform;
  app_version: string;
  app_build: string;
  /** Of the installed phone app; only the settings' form sends it. */
  native_build?: string | null;
  distribution?: "play";
  device: string;
  screen: string;
  /** The system's language, not the interface's. */
  lang: string;
  online: boolean;
  route?: string;
  hotkey?: boolean;
  crash?: boolean;
  crash_version?: string;
  crash_at?: string;
  crash_busy?: string;
  webdiag?: WebDiagItem[];
}

export interface BugReportOptions {
  /** Texts of the dialog, already translated. */
  title?: string;
  hint?: string;
  cancel?: string;
  /** Sent in place of the current log, even when it is empty. */
  log?: string;
  /** Stands under what the user wrote. */
  note?: string;
  /** Laid over the client's own facts. */
  meta?: Partial<BugReportMeta>;
}

export function describeClient(): BugReportMeta {
  return {
    platform: hostPlatform(),
    app_version: config.appVersion,
    app_build: config.appBuild,
    distribution: storeDistribution,
    device: navigator.userAgent,
    screen: `${innerWidth}×${innerHeight} @${devicePixelRatio}`,
    lang: navigator.language,
    online: navigator.onLine,
  };
}

/** The facts that go with a report of the dialog, as JSON. */
function buildBugReportMeta(over: Partial<BugReportMeta> = {}): string {
  return JSON.stringify({ ...describeClient(), route: location.pathname, hotkey: true, ...over });
}

/* not shown: for the developers */
const DEFAULT_NOTE = "Отправлено хоткеем (Ctrl/⌘+Shift+B)";

export async function submitBugReport(description: string, options: BugReportOptions = {}): Promise<void> {
  const { note = DEFAULT_NOTE, log = formatAppLog(), meta } = options;
  const form = new FormData();
  form.append("description", [description.trim(), note].filter(Boolean).join("\n\n"));
  form.append("log", log);
  form.append("meta", buildBugReportMeta(meta));
  await api.sendBugReport(form);
}
