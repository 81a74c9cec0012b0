import { type ComponentType, Fragment, type ReactNode, useEffect, useState } from "react";
import { whenIdle } from "@/platform/cleanup";
import { isPhoneApp } from "@/platform/host";
import { isBusy } from "@/platform/log";
import { useStore } from "@/platform/store";
import { areCallsWanted, prepareCalls } from "@/stores/calls";

/**
 * The host of calls is large, and most days nobody calls: it comes with the first call. Phones tell it of calls that
 * rang while the client wasn't running, so there it comes when the first screen stands.
 */
export function CallHostMount({ host: Host }: { host: ComponentType }) {
  const isWanted = useStore(areCallsWanted);
  useEffect(() => (isPhoneApp() ? whenIdle(1200, 800, prepareCalls) : undefined), []);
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
