import { useEffect } from "react";
import { desktopBridge } from "@/lib/host";
import { lazySheet } from "@/lib/lazy";
import { useStore } from "@/lib/store";
import { isTranslatorOpen, openTranslator } from "./opening";

const Translator = lazySheet(() => import("./Translator"));

/** Stands beside the screens for the whole session; its code comes with the first opening. */
export function TranslatorDialog() {
  // the shell's shortcut works over other programs too, and brings what was copied there
  useEffect(() => desktopBridge()?.onTranslateClipboard?.((text) => openTranslator(text)), []);
  return <Translator open={useStore(isTranslatorOpen)} onClose={() => isTranslatorOpen.set(false)} />;
}
