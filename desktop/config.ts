import { readFileSync } from "node:fs";
import type { ShellConfig } from "./shell";

/** What the release was built with, written in by `vite.desktop.config.ts`. */
declare const BUILT_IN_CONFIG: unknown;

function findConfig(isPackaged: boolean, env: NodeJS.ProcessEnv): unknown {
  // an installed program speaks to its own servers only
  if (isPackaged) return BUILT_IN_CONFIG;
  if (env.OVK_PAGE_CONFIG) return JSON.parse(env.OVK_PAGE_CONFIG);
  if (env.OVK_CONFIG) return JSON.parse(readFileSync(env.OVK_CONFIG, "utf8"));
  return BUILT_IN_CONFIG;
}

export function readConfig(isPackaged: boolean, env = process.env): ShellConfig {
  const found = findConfig(isPackaged, env) as Partial<ShellConfig> | null;
  const missing = (["apiOrigins", "bucket"] as const).filter((name) => !found?.[name]);
  if (missing.length > 0) {
    throw new Error(
      `OVK: the shell has no settings for ${missing.join(", ")}. See "Settings" in the README.`,
    );
  }
  return found as ShellConfig;
}
