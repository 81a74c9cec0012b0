import type { ShellTimes } from "./host";

/** Tests change them: `OVK_SHELL_TIMES` holds some as JSON, for programs run from the sources only. */
export function readTimes(isPackaged: boolean, env = process.env): ShellTimes {
  const times = {
    firstBundleCheckMs: 15_000,
    bundleCheckMs: 30 * 60_000,
    trialMs: 60_000,
    probeMs: 3000,
    reportMs: 1500,
    toastMs: 6000,
  };
  return isPackaged || !env.OVK_SHELL_TIMES ? times : { ...times, ...JSON.parse(env.OVK_SHELL_TIMES) };
}
