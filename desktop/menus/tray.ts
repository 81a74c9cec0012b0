/*
 * Puts an icon in the tray with a menu built whole from the shell's state and the entries other
 * modules bring. Ticks are read while the menu is built, so a changed setting shows only after a
 * redraw, which `createTray` registers with the shell.
 */
import { messageOf } from "@/platform/errors";
import type { MenuEntry } from "../host";
import type { Shell } from "../shell";
import type { MenuParts } from "./parts";
import { TRANSLATE_SHORTCUT } from "./translate";

function buildTrayMenu(
  shell: Shell,
  { reportWindow, miniPlayer, translateClipboard }: MenuParts,
): MenuEntry[] {
  const { host, tr } = shell;
  return [
    { label: tr("Открыть OVK"), act: shell.focusMainWindow },
    miniPlayer.menuItem(),
    { label: tr("Перевести скопированное"), keys: TRANSLATE_SHORTCUT, act: translateClipboard },
    "separator",
    {
      label: tr("Сворачивать в трей при закрытии"),
      isTicked: shell.trayEnabled(),
      act: (minimizeToTray) => {
        // Written before the redraw, which asks `trayEnabled` again for the tick.
        shell.writeSettings({ minimizeToTray });
        shell.redrawTray();
      },
    },
    "separator",
    { label: tr("Отправить отчёт об ошибке…"), act: reportWindow.open },
    { label: tr("Перезагрузить окно"), act: reportWindow.reloadMain },
    "separator",
    {
      label: tr("Выйти"),
      act: () => {
        // Set before the call, so that whatever reads the flag during quitting finds it true.
        shell.isQuitting = true;
        host.quit();
      },
    },
  ];
}

/** Without a tray everything else works: a second start brings the hidden window back. */
export function createTray(shell: Shell, parts: MenuParts): void {
  const { host, logLine } = shell;
  try {
    const icon = `${host.folders.icons}/32x32.png`;
    const tray = host.createTray({ icon, tooltip: "OVK", onClick: shell.focusMainWindow });
    const redraw = () => tray.setMenu(buildTrayMenu(shell, parts));
    redraw();
    // Reached only once the tray exists and has its first menu.
    shell.onRedrawTray(redraw);
  } catch (error) {
    logLine("tray failed", messageOf(error));
  }
}
