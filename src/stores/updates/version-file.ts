import type { AppVersionFile } from "@/server/api/records";
import { API_ORIGINS, within } from "@/server/http";

/** A server that keeps silent must not keep the others from being asked. */
const SERVER_LIMIT_MS = 5000;

/** The first answer that any of the servers gives, whatever it is; fails when none can be reached. */
async function fetchVersionFile(): Promise<Response> {
  let failure: unknown;
  for (const origin of API_ORIGINS) {
    const address = `${origin}/apk/version.json?t=${Date.now()}`;
    try {
      return await within({ limitMs: SERVER_LIMIT_MS }, (signal) =>
        fetch(address, { cache: "no-store", signal }),
      );
    } catch (error) {
      failure = error;
    }
  }
  throw failure;
}

export async function readVersionFile(): Promise<AppVersionFile> {
  const reply = await fetchVersionFile();
  const file: Partial<AppVersionFile> | null = reply.ok ? await reply.json() : null;
  if (typeof file?.version !== "string" || !file.version) throw new Error("no version in the reply");
  return { ...file, version: file.version };
}

/** Above 0 when the first is newer, below 0 when it is older: 1.10 is newer than 1.9, and 1.2 is 1.2.0. */
export function compareVersions(first: string, second: string): number {
  const [a, b] = [first, second].map((version) =>
    version.split(".").map((part) => Number.parseInt(part, 10) || 0),
  ) as [number[], number[]];
  for (let at = 0; at < Math.max(a.length, b.length); at++) {
    const difference = (a[at] ?? 0) - (b[at] ?? 0);
    if (difference !== 0) return difference;
  }
  return 0;
}
