import { spawn } from "node:child_process";
import type { InstallUpdateResult } from "@/platform/host";
import type { Shell } from "../shell";

/** The file's path is the shell's first argument, never part of the command. */
const INSTALL = 'dpkg -i "$1" || { apt-get -y -f install; dpkg -i "$1"; }';
/** The password dialog was closed, or the password was wrong. */
const REFUSED = [126, 127];
/** The answer has to reach the page first. */
const RESTART_DELAY_MS = 500;

/** Asks for the administrator's password and installs the package. */
export async function installDeb(shell: Shell, file: string): Promise<InstallUpdateResult> {
  const { host, logLine } = shell;
  let exitCode: number | null;
  try {
    exitCode = await new Promise((resolve, reject) => {
      const child = spawn("pkexec", ["/bin/sh", "-c", INSTALL, "sh", file], { stdio: "ignore" });
      child.on("error", reject);
      child.on("exit", resolve);
    });
  } catch (error) {
    return { ok: false, error: `pkexec: ${(error as Error).message}`, file };
  }
  logLine("deb install exit", exitCode);
  if (exitCode === 0) {
    setTimeout(() => {
      shell.isQuitting = true;
      host.restartAfterQuit();
      host.quit();
    }, RESTART_DELAY_MS);
    return { ok: true, restart: true };
  }
  const wasRefused = exitCode !== null && REFUSED.includes(exitCode);
  return { ok: false, error: wasRefused ? "cancelled" : `dpkg exit ${exitCode}`, file };
}
