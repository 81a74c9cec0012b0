import { useLayoutEffect, useRef } from "react";
import { createPortal } from "react-dom";
import { MissingPart } from "@/components/kit";
import { lazyPart } from "@/platform/lazy";
import type { ProfileRecord } from "@/server/api/records";

export interface TermsGateProps {
  onAccepted: (reply: Pick<ProfileRecord, "terms_accepted_at">) => void;
  onLogout: () => void;
}

/** Covers the page while the gate's code loads or can't be had. In the body: the page takes no taps. */
const ClosedGate = ({ hasFailed }: { hasFailed: boolean }) =>
  createPortal(
    <div className="fixed inset-0 z-gate bg-background">{hasFailed && <MissingPart />}</div>,
    document.body,
  );

const GateScreen = lazyPart(() => import("./GateScreen"), ClosedGate);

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
      <GateScreen {...props} />
    </>
  );
}
