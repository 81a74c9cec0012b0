import type { Shell } from "../shell";
import type { MenuParts } from "./parts";

/** macOS has its menu above the screen; elsewhere the tray's menu holds the entries for reports. */
export function installAppMenu(shell: Shell, { reportWindow }: MenuParts): void {
  const { host, isDev, tr } = shell;
  if (isDev) return; // the host's own menu opens the developer tools
  if (host.platform !== "darwin") {
    host.setAppMenu(null);
    return;
  }
  host.setAppMenu([
    { role: "appMenu" },
    { role: "editMenu" },
    {
      label: tr("Вид"),
      entries: [
        { role: "reload" },
        "separator",
        { role: "resetZoom" },
        { role: "zoomIn" },
        { role: "zoomOut" },
        "separator",
        { role: "togglefullscreen" },
      ],
    },
    { role: "windowMenu" },
    {
      role: "help",
      label: tr("Помощь"),
      entries: [
        { label: tr("Отправить отчёт об ошибке…"), act: reportWindow.open },
        { label: tr("Перезагрузить окно"), act: reportWindow.reloadMain },
      ],
    },
  ]);
}
