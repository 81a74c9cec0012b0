import { useEffect } from "react";
import { desktopBridge } from "@/platform/host";
import { lazySheet } from "@/platform/lazy";
import { useStore } from "@/platform/store";
import { showPage } from "@/platform/viewport";
import { isTranslatorOpen, openTranslator } from "./opening";

const Translator = lazySheet(() => import("./Translator"));

/** Stands beside the screens for the whole session; its code comes with the first opening. */
export function TranslatorDialog() {
  // the shell's shortcut works over other programs too, and brings what was copied there
  useEffect(
    () =>
      desktopBridge()?.onTranslateClipboard?.((text) => {
        showPage("dialog");
        openTranslator(text);
      }),
    [],
  );
  return <Translator open={useStore(isTranslatorOpen)} onClose={() => isTranslatorOpen.set(false)} />;
}
