import { type ReactNode, useLayoutEffect, useRef, useState } from "react";
import { FullScreenLayer } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { foldCall } from "@/stores/calls";
import { usePhase } from "./phase";

/**
 * The call over everything. A dialog that opens later but lies below would take its presses, unseen: then the layer is
 * built anew, which puts it on top again. The call's own sheets may lie over it.
 */
export function CallLayer({ children }: { children: ReactNode }) {
  const t = useT();
  const { state } = usePhase();
  const [opened, setOpened] = useState(0);
  const layer = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each layer is watched anew
  useLayoutEffect(() => {
    const element = layer.current;
    if (!element) return;
    const look = () => {
      const isLocked = element.style.pointerEvents === "none";
      if (isLocked && !document.querySelector("[data-call-part]")) setOpened((count) => count + 1);
    };
    const observer = new MutationObserver(look);
    observer.observe(element, { attributeFilter: ["style"] });
    return () => observer.disconnect();
  }, [opened]);
  return (
    <FullScreenLayer
      key={opened}
      ref={layer}
      level="call"
      label={t("Звонок")}
      // a ring isn't sent away by accident
      onCancel={() => state !== "incoming" && foldCall(true)}
      // the phone's films lie below it
      className="pt-0 [.native-video_&]:bg-transparent"
    >
      {children}
    </FullScreenLayer>
  );
}
