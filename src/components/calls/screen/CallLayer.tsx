import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import { FullScreenLayer, SETTLING_MS, useSettling } from "@/components/kit";
import { after, listen } from "@/platform/cleanup";
import { useT } from "@/platform/i18n";
import { coverPage, leaveFullScreen, onPageWanted } from "@/platform/viewport";
import { foldCall } from "@/stores/calls";
import { usePhase } from "./phase";

/** Buttons move when the call changes: the second tap of a double tap on "answer" must not hang up. */
function Settling({ children }: { children: ReactNode }) {
  const { isGroup, state } = usePhase();
  const content = useRef<HTMLDivElement>(null);
  useSettling(content, `${isGroup} ${state}`, true);
  return (
    <div ref={content} className="size-full">
      {children}
    </div>
  );
}

/** Covers the page for a moment after the call has closed: a second tap would press something below. */
function holdLateTaps(): void {
  const shield = document.createElement("div");
  shield.className = "pointer-events-auto fixed inset-0 z-call";
  // an open sheet would close at a tap outside it, and a text field lose the focus
  listen(shield, "pointerdown", (event) => event.stopPropagation());
  listen(shield, "mousedown", (event) => event.preventDefault());
  document.body.append(shield);
  after(SETTLING_MS, () => shield.remove());
}

/** Hides the page below once the call covers it: its animations would go on unseen and cost power. */
function hidePageBelow(): () => void {
  let uncover = () => {};
  const stopWaiting = after(SETTLING_MS, () => {
    uncover = coverPage();
  });
  return () => {
    stopWaiting();
    uncover();
  };
}

/** A film with sound would go on below, where nobody can reach it. The call's own pictures have a `srcObject`. */
function pauseFilmsBelow(): void {
  for (const film of document.querySelectorAll("video")) if (!film.muted && !film.srcObject) film.pause();
}

/**
 * The call over everything. A dialog that opens later but lies below would take its presses, unseen: then the layer is
 * mounted anew, which puts it on top again. The call's own sheets may lie over it.
 */
export function CallLayer({ children }: { children: ReactNode }) {
  const t = useT();
  const { state } = usePhase();
  const [opened, setOpened] = useState(0);
  const layer = useRef<HTMLDivElement>(null);
  // a ringing call must be answered or declined: neither Escape nor a notification folds it away
  const fold = () => state !== "incoming" && foldCall(true);
  const stepAside = useEffectEvent(fold);
  useEffect(() => onPageWanted(stepAside), []);
  useEffect(() => holdLateTaps, []);
  useLayoutEffect(leaveFullScreen, []);
  useLayoutEffect(hidePageBelow, []);
  useLayoutEffect(pauseFilmsBelow, []);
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
      onCancel={fold}
      // transparent for the phone's films, which are drawn below the page
      className="pt-0 [.native-video_&]:bg-transparent"
      // no second entrance when the layer is mounted anew
      style={opened > 0 ? { animation: "none" } : undefined}
    >
      <Settling>{children}</Settling>
    </FullScreenLayer>
  );
}
