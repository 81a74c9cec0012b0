import { lazy, Suspense, useEffect, useState } from "react";
import { desktopBridge } from "@/lib/host";
import { useStore } from "@/lib/store";
import { isTranslatorOpen, openTranslator } from "./opening";

const Translator = lazy(() => import("./Translator"));

/** Stands beside the screens for the whole session; its code comes with the first opening. */
export function TranslatorDialog() {
  const isOpen = useStore(isTranslatorOpen);
  const [wasOpen, setWasOpen] = useState(isOpen);
  if (isOpen && !wasOpen) setWasOpen(true);
  // the shell's shortcut works over other programs too, and brings what was copied there
  useEffect(() => desktopBridge()?.onTranslateClipboard?.((text) => openTranslator(text)), []);
  return wasOpen ? (
    <Suspense fallback={null}>
      <Translator open={isOpen} onClose={() => isTranslatorOpen.set(false)} />
    </Suspense>
  ) : null;
}
