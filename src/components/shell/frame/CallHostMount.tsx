import { type ComponentType, Fragment, type ReactNode, useEffect, useState } from "react";
import { whenIdle } from "@/platform/cleanup";
import { isBusy } from "@/platform/log";

/** The host of calls is large: it comes when the first screen stands. */
export function CallHostMount({ host: Host }: { host: ComponentType }) {
  const [isWanted, setWanted] = useState(false);
  useEffect(() => whenIdle(1200, 800, () => setWanted(true)), []);
  return isWanted && <Host />;
}

/**
 * Builds its children anew with each revision, but not while a call runs: taking the call's host away would end the
 * call, and the other side would never hear of it. What is kept translates itself.
 */
export function KeptDuringCalls({ revision, children }: { revision: number; children: ReactNode }) {
  const [built, setBuilt] = useState(revision);
  // the host marks itself busy from the first ring to the end
  if (built !== revision && !isBusy("call")) setBuilt(revision);
  return <Fragment key={built}>{children}</Fragment>;
}
