/** Runs in each window before its page, apart from it: see `hasBridge` in `window.ts`. */
import { contextBridge, ipcRenderer } from "electron";
import { createBridge, type PageLink } from "../bridge/bridge";
import type { ShellLink } from "../host";

const link: PageLink = {
  say: (channel, ...values) => ipcRenderer.send(channel, ...values),
  ask: (channel, ...values) => ipcRenderer.invoke(channel, ...values),
  hear(channel, act) {
    // Drops Electron's event object, whose `sender` would otherwise reach the callback, and passes
    // on the sent values alone.
    const listener = (_event: unknown, ...values: unknown[]) => act(...values);
    ipcRenderer.on(channel, listener);
    // Takes off the wrapper and not `act`, since only the wrapper was registered.
    return () => void ipcRenderer.removeListener(channel, listener);
  },
};

if (process.argv.includes("--has-bridge")) {
  contextBridge.exposeInMainWorld("desktopBridge", createBridge(link, process.platform));
} else {
  // Leaves out `ask`, and `void` drops the remover, which `ShellLink` does not promise.
  const shellLink: ShellLink = { say: link.say, hear: (channel, act) => void link.hear(channel, act) };
  contextBridge.exposeInMainWorld("shellLink", shellLink);
}
