/**
 * The client's player outside its window: a small one above all others, buttons in the taskbar of Windows and the
 * Dock's menu.
 */
import type { PlayerCommand } from "@/platform/host";
import type { HostWindow, MenuEntry, TaskbarButton } from "../host";
import type { Shell } from "../shell";
import { type IconName, taskbarIcon } from "./icons";
import { miniPlayerPage } from "./page";
import { findPlace, SIZE } from "./place";
import { displayKey, mergeState, SILENCE } from "./state";

/** Linux doesn't tell when a move has ended: the place is saved after this long without another one. */
const SETTLED_MS = 400;
const DOCK_LINE_LENGTH = 60;
const COMMANDS: readonly unknown[] = ["prev", "toggle", "next", "stop"] satisfies PlayerCommand[];

/** Gives its entry with a tick, which the tray's menu shows, too. */
export function setUpMiniPlayer(shell: Shell): { menuItem: () => MenuEntry } {
  const { host, tr } = shell;
  let state = SILENCE;
  let shownKey = "";
  let player: { window: HostWindow; isLoaded: boolean } | null = null;

  const isOn = () => shell.readSettings().playerWidget === true;

  const command = (id: unknown) => {
    if (id === "open") shell.focusMainWindow();
    else if (id === "close") switchTo(false);
    else if (COMMANDS.includes(id)) shell.tellClient("player-cmd", id);
  };

  const menuItem = (): MenuEntry => ({ label: tr("Мини-плеер"), isTicked: isOn(), act: switchTo });

  const open = () => {
    const position = findPlace(shell.readSettings().playerWidgetPos, host.workAreas());
    const window = host.openWindow({
      kind: "player",
      title: "OVK",
      ...SIZE,
      position,
      isMinimizable: false,
      floats: { canMove: true, canFocus: true },
    });
    const opened = { window, isLoaded: false };
    player = opened;
    let settled: NodeJS.Timeout | undefined;
    let left = position;
    window.on("move", () => {
      const { x, y } = window.area();
      // some systems tell of its first place as well: it must follow the corner until the user has moved it
      if (left?.x === x && left.y === y) return;
      left = { x, y };
      clearTimeout(settled);
      settled = setTimeout(() => shell.writeSettings({ playerWidgetPos: { x, y } }), SETTLED_MS);
    });
    window.on("closed", () => {
      if (player !== opened) return;
      player = null;
      shownKey = "";
    });
    // the next message of the client opens another one
    window.on("pageGone", () => window.destroy());
    window.on("loaded", () => {
      opened.isLoaded = true;
      window.send("state", state);
      window.showWithoutFocus();
    });
    window.loadPage(miniPlayerPage(shell));
  };

  const close = () => {
    const window = player?.window;
    player = null;
    window?.destroy();
  };

  const sync = () => {
    if (!state.hasTrack || !isOn()) close();
    else if (!player) open();
    else if (player.isLoaded) {
      player.window.send("state", state);
      if (!player.window.isVisible()) player.window.showWithoutFocus();
    }
  };

  const taskbarButtons = (): TaskbarButton[] => {
    if (!state.hasTrack) return [];
    const button = (id: PlayerCommand, icon: IconName, tooltip: string, isEnabled = true): TaskbarButton => ({
      tooltip: tr(tooltip),
      icon: taskbarIcon(icon),
      isEnabled,
      act: () => command(id),
    });
    return [
      button("prev", "prev", "Предыдущий", !state.live),
      state.playing ? button("toggle", "pause", "Пауза") : button("toggle", "play", "Играть"),
      button("next", "next", "Следующий", !state.live),
      button("stop", "stop", "Стоп"),
    ];
  };

  const dockMenu = (): MenuEntry[] => {
    if (!state.hasTrack) return [menuItem()];
    const entry = (id: PlayerCommand, label: string): MenuEntry => ({
      label: tr(label),
      act: () => command(id),
    });
    const line = [state.title, state.artist].filter(Boolean).join(" — ");
    return [
      { label: [...line].slice(0, DOCK_LINE_LENGTH).join("") || "OVK", isEnabled: false },
      entry("toggle", state.playing ? "Пауза" : "Играть"),
      ...(state.live ? [] : [entry("next", "Следующий"), entry("prev", "Предыдущий")]),
      entry("stop", "Стоп"),
      "separator",
      menuItem(),
    ];
  };

  const rebuild = () => {
    shownKey = displayKey(state);
    if (host.platform === "win32") shell.mainWindow()?.setTaskbarButtons(taskbarButtons());
    if (host.platform === "darwin") host.setDockMenu(dockMenu());
  };

  const update = (message: unknown) => {
    const { hasTrack } = state;
    state = mergeState(state, message);
    if (player?.isLoaded) player.window.send("state", state);
    const isNews = displayKey(state) !== shownKey;
    if (isNews) rebuild();
    // the time alone comes every second, and each look reads the settings' file
    if (state.hasTrack !== hasTrack || (isNews && !player)) sync();
  };

  function switchTo(isTicked: boolean) {
    shell.writeSettings({ playerWidget: isTicked });
    sync();
    if (host.platform === "darwin") host.setDockMenu(dockMenu());
    shell.redrawTray();
  }

  const relabel = () => {
    rebuild();
    close();
    sync();
  };

  shell.hear("player-state", "main", (_window, message) => update(message));
  shell.hear("player-widget", "main", (_window, isTicked) => switchTo(isTicked === true));
  shell.answer("player-widget-enabled", "main", isOn);
  shell.hear("player-widget-cmd", "player", (_window, id) => command(id));
  shell.onMainWindow((window) => {
    // without the client the small window could do nothing, but would keep the program running
    const fallSilent = () => update(SILENCE);
    window.on("closed", fallSilent);
    window.on("pageGone", fallSilent);
  });
  shell.onShellLang(relabel);
  // not earlier: the system's language isn't known before
  if (host.platform === "darwin") void host.whenReady().then(() => host.setDockMenu(dockMenu()));
  return { menuItem };
}
