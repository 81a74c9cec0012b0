import type { WholeDesktopBridge } from "@/platform/host";

/** How a page reaches the shell. */
export interface PageLink {
  say(channel: string, ...values: unknown[]): void;
  ask(channel: string, ...values: unknown[]): Promise<unknown>;
  /** Gives the undo. */
  hear(channel: string, act: (...values: unknown[]) => void): () => void;
}

/** What the client finds as `desktopBridge`. It runs in the page's process: nothing here may trust it. */
export function createBridge({ say, ask, hear }: PageLink, platform: string): WholeDesktopBridge {
  /** Each event is subscribed to by its channel; only its values reach the page. */
  const on =
    (channel: string) =>
    <Values extends unknown[]>(act: (...values: Values) => void): (() => void) =>
      hear(channel, (...values) => act(...(values as Values)));
  /** The channel's answer is typed by the bridge itself. */
  const get = <Answer>(channel: string, ...values: unknown[]) => ask(channel, ...values) as Promise<Answer>;

  return {
    minimizeWindow: () => say("minimize-window"),
    platform,
    notify: (payload) => get("notify", payload),
    onOpenChat: on("open-chat"),
    closeWindow: () => say("close-window"),
    saveFile: (url, name) => get("save-file", url, name),
    installUpdate: (url, name) => get("install-update", url, name),
    openExternal: (url) => say("open-external", url),
    checkUpdate: () => get("update-check"),
    downloadUpdate: () => get("update-download"),
    applyUpdate: () => say("update-apply"),
    onUpdate: on("update-state"),
    appVersion: () => get("app-version"),
    otaReady: () => say("ota-ready"),
    otaInfo: () => get("ota-info"),
    otaApply: () => get("ota-apply"),
    reportInfo: () => get("report-info"),
    reportReloadMain: () => say("report-reload-main"),
    reportSent: (id) => say("report-sent", id),
    installKind: () => get("install-kind"),
    setLang: (language) => say("set-lang", language),
    playerState: (state) => say("player-state", state),
    onPlayerCmd: on("player-cmd"),
    setPlayerWidget: (isOn) => say("player-widget", Boolean(isOn)),
    playerWidgetEnabled: () => get("player-widget-enabled"),
    onTranslateClipboard: on("translate-clipboard"),
    onScreenPick: (act) => hear("screen-pick", (sources, options) => act(sources as never, options ?? {})),
    pickScreen: (id, withAudio) => say("screen-picked", id || null, Boolean(withAudio)),
    screenAudio: true,
    screenAccess: () => get("screen-access"),
    openScreenSettings: () => say("open-screen-settings"),
  };
}
