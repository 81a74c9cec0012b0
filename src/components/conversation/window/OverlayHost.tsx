import { type ComponentType, useEffect, useLayoutEffect, useState } from "react";
import { actionOverlays } from "@/components/conversation/actions";
import { composerOverlays } from "@/components/conversation/composer";
import { secretOverlays } from "@/components/conversation/secret";
import { sheetOverlays } from "@/components/conversation/sheets";
import type { Overlay, OverlayParts, OverlayProps, WindowState } from "@/components/conversation/state";
import { useStore } from "@/platform/store";
import { useBackAction } from "@/platform/viewport";

const PARTS: OverlayParts<Overlay> = {
  ...actionOverlays,
  ...composerOverlays,
  ...secretOverlays,
  ...sheetOverlays,
};

/** The messages that an overlay is about: it closes when the last of them is gone. */
const messagesOf = (overlay: Overlay): readonly string[] =>
  "keys" in overlay ? overlay.keys : overlay.key ? [overlay.key] : [];

/** Shows whatever lies over the chat; the back action closes the newest first. */
export function OverlayHost({ state }: { state: WindowState }) {
  const overlays = useStore(state.overlays);
  const { list } = state.conversation;
  useEffect(
    () =>
      list.subscribe(() => {
        const byKey = list.get()?.byKey;
        for (const overlay of state.overlays.get()) {
          const keys = messagesOf(overlay);
          if (keys.length > 0 && !keys.some((key) => byKey?.get(key))) state.close(overlay.kind);
        }
      }),
    [list, state],
  );
  return overlays.map((overlay) => <Layer key={overlay.kind} state={state} overlay={overlay} />);
}

function Layer({ state, overlay }: { state: WindowState; overlay: Overlay }) {
  const close = () => state.close(overlay.kind);
  useBackAction(true, close);
  // the part is mounted after this layer's back action: the part's own is then newer, and asked first
  const [isReady, setReady] = useState(false);
  useLayoutEffect(() => setReady(true), []);
  const Part = PARTS[overlay.kind] as ComponentType<OverlayProps>;
  return isReady && <Part state={state} overlay={overlay} onClose={close} />;
}
