import { after, listen } from "@/platform/cleanup";
import { type OriginFailure, remainingOrigins, switchApiOrigin } from "./origins";

const HEALTH_TIMEOUT_MS = 3000;

/** Why an origin counts as down, or null when it is well. */
export async function findHealthFailure(origin: string): Promise<string | null> {
  const request = new AbortController();
  const stopTimer = after(HEALTH_TIMEOUT_MS, () =>
    request.abort(new DOMException("timeout", "TimeoutError")),
  );
  try {
    const reply = await fetch(`${origin}/health`, { cache: "no-store", signal: request.signal });
    return reply.ok ? null : `health ${reply.status}`;
  } catch (error) {
    return (error instanceof Error && (error.message || error.name)) || "network";
  } finally {
    stopTimer();
  }
}

/** Moves to the first origin that is well, so that requests needn't find out one by one. */
async function probeMirrorHealth(): Promise<void> {
  const failures: OriginFailure[] = [];
  for (const origin of remainingOrigins()) {
    const reason = await findHealthFailure(origin);
    if (reason === null) {
      switchApiOrigin(failures, origin);
      return;
    }
    if (globalThis.navigator?.onLine === false) {
      // Without a network every origin looks dead: judge when it is back.
      await new Promise((back) => listen(window, "online", back, { once: true }));
      return probeMirrorHealth();
    }
    failures.push({ origin, reason });
  }
}

let isProbing = false;

/** Finds out whether the origin in use is well: at the start, and whenever it keeps silent. */
export function startHealthProbe(): void {
  if (isProbing) return;
  isProbing = true;
  void probeMirrorHealth().finally(() => {
    isProbing = false;
  });
}
