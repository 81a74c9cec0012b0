import { existsSync } from "node:fs";
import { join } from "node:path";
import type { InstallKind } from "@/platform/host";
import type { ShellHost } from "../host";

export function installKind({ platform, executable }: ShellHost): InstallKind {
  if (platform !== "linux") return "native";
  if (process.env.APPIMAGE) return "appimage";
  return /^\/(opt|usr)\//.test(executable) ? "deb" : "other";
}

/** Whether this installation can replace itself. */
export function updaterSupported(host: ShellHost): boolean {
  const kind = installKind(host);
  // older Debian packages came without the file by which the updater knows them
  if (kind === "deb") return existsSync(join(host.folders.resources, "package-type"));
  return kind !== "other";
}
