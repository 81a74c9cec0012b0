import { lazy, Suspense, useLayoutEffect, useRef } from "react";
import type { ProfileRecord } from "@/lib/api/records";

export interface TermsGateProps {
  onAccepted: (reply: Pick<ProfileRecord, "terms_accepted_at">) => void;
  onLogout: () => void;
}

const GateScreen = lazy(() => import("./GateScreen"));

/**
 * Keeps out who hasn't accepted the terms. The page that mounts it goes on loading behind it, but takes no focus,
 * keys or taps, from the first moment: few people ever see the gate, so its screen loads only then.
 */
export function TermsGate(props: TermsGateProps) {
  const marker = useRef<HTMLSpanElement>(null);
  useLayoutEffect(() => {
    const page = marker.current?.parentElement;
    if (!page) return;
    page.inert = true;
    return () => {
      page.inert = false;
    };
  }, []);
  return (
    <>
      <span ref={marker} hidden />
      <Suspense fallback={<div className="fixed inset-0 z-gate bg-background" />}>
        <GateScreen {...props} />
      </Suspense>
    </>
  );
}
