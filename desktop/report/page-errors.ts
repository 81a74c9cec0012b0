/** What went wrong in the main window's page, for reports and for `main.log`. */
import { redactLogText } from "@/platform/log";
import type { HostWindow } from "../host";
import type { Shell } from "../shell";

const MAX_TEXT_LENGTH = 400;
const MAX_ADDRESS_LENGTH = 120;
const KEPT = 60;
const REPORTED = 40;
/** How many lines of a burst of errors are written to the file. */
const LOGGED = 20;
const BURST_MS = 60_000;
/** Another navigation came first. */
const ABORTED = -3;

interface PageErrors {
  newest(): string[];
  /** Collects what goes wrong in this window from now on. */
  collect(window: HostWindow): void;
}

export function createPageErrors({ host, logLine }: Pick<Shell, "host" | "logLine">): PageErrors {
  const lines: string[] = [];
  let burst = { endsAt: 0, count: 0 };

  const pageError = (text: string) => {
    // the address of a socket that can't connect holds the session; masked before it is cut
    const line = redactLogText(text).slice(0, MAX_TEXT_LENGTH);
    lines.push(`${new Date().toISOString()} ${line}`);
    lines.splice(0, lines.length - KEPT);
    if (Date.now() >= burst.endsAt) burst = { endsAt: Date.now() + BURST_MS, count: 0 };
    burst.count += 1;
    if (burst.count <= LOGGED) logLine("page", line);
  };

  return {
    newest: () => lines.slice(-REPORTED),
    collect(window) {
      const ownOrigin = host.pageBase.replace(/\/$/, "");
      window.on("consoleError", (message, source, line) => {
        const place = source.startsWith(ownOrigin) ? source.slice(ownOrigin.length) : source;
        pageError(`[console] ${message}${source && ` (${place}:${line})`}`);
      });
      window.on("loadFailed", (code, description, address, isMain) => {
        if (code === ABORTED) return;
        const frame = isMain ? "main" : "sub";
        pageError(
          `[load] ${code} ${description} ${frame} ${redactLogText(address).slice(0, MAX_ADDRESS_LENGTH)}`,
        );
      });
      window.on("bridgeError", (message) => pageError(`[bridge] ${message}`));
    },
  };
}
