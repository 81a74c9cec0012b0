import { useEffect } from "react";
import { askedBots, closeMiniApp, isMiniAppOpen, useMiniAppState } from "@/components/mini-apps/opening";
import { lazySheet } from "@/platform/lazy";
import { ownPhoneBack } from "@/platform/viewport";

const HostLayer = lazySheet(() => import("./HostLayer"));

/** Mounted for the client's whole life; draws nothing, and has no code, until somebody opens a mini app. */
export function MiniAppHost() {
  const launch = useMiniAppState();
  useEffect(() => ownPhoneBack(isMiniAppOpen), []);
  // loads the code while the user is asked: most people agree
  useEffect(() => askedBots.subscribe(() => askedBots.get().size > 0 && void HostLayer.prefetch()), []);
  return launch && <HostLayer onClose={closeMiniApp} />;
}
