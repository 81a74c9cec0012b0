import type { HostWindow } from "./host";
import type { Shell } from "./shell";
import { DEV_PAGE, isOwnPage, openOutside } from "./window-rules";

/** A page that dies again within this time isn't reloaded a second time: it would go on dying. */
const RELOAD_PAUSE_MS = 10_000;

/** A page that died is loaded again by itself, one that hangs when the user says so. */
function keepAlive(shell: Shell, window: HostWindow): void {
  let reloadedAt = Number.NEGATIVE_INFINITY;
  let isAsking = false;

  window.on("pageGone", (reason, exitCode) => {
    shell.logLine("render-process-gone", reason, exitCode);
    if (window.isGone() || reason === "clean-exit") return;
    const now = Date.now();
    if (now - reloadedAt < RELOAD_PAUSE_MS) return;
    reloadedAt = now;
    window.reload();
  });

  window.on("stalled", async () => {
    shell.logLine("window unresponsive");
    if (isAsking) return;
    isAsking = true;
    try {
      const pressed = await shell.host.ask(window, {
        message: shell.tr("OVK не отвечает"),
        detail: shell.tr("Можно подождать или перезагрузить окно."),
        buttons: [shell.tr("Подождать"), shell.tr("Перезагрузить")],
        cancel: 0,
        default: 1,
      });
      if (pressed === 1 && !window.isGone()) window.restartPage();
    } finally {
      isAsking = false;
    }
  });
  window.on("resumed", () => shell.logLine("window responsive again"));
}

/** The window that the client lives in: one at a time. */
export function createWindow(shell: Shell): HostWindow {
  const { host, isDev } = shell;
  const window = host.openWindow({
    kind: "main",
    title: "OVK",
    width: 1100,
    height: 760,
    minWidth: 420,
    minHeight: 600,
    background: "#0a0a0a",
    // elsewhere the installed program brings it
    icon: host.platform === "linux" ? `${host.folders.icons}/512x512.png` : undefined,
    hasDevTools: isDev,
    mayLoad: (address) => isOwnPage(shell, address),
    onRefused: (address) => openOutside(shell, address),
  });
  window.on("painted", () => window.show());
  window.on("closing", (keep) => {
    if (shell.isQuitting || !shell.trayEnabled()) return;
    // the client goes on hidden: messages and calls still come
    keep();
    window.hide();
  });
  keepAlive(shell, window);
  return window;
}

export function loadClient({ host, isDev }: Shell, window: HostWindow): void {
  window.load(isDev ? DEV_PAGE : host.pageBase);
}
