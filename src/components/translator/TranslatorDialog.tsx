import { useEffect, useState } from "react";
import { desktopBridge } from "@/lib/host";
import { translate } from "@/lib/i18n";
import { useStore } from "@/lib/store";
import { toast } from "@/lib/toast";
import { isTranslatorOpen, openTranslator } from "./opening";

type Code = typeof import("./Translator");

/** Stands beside the screens for the whole session; its code comes with the first opening. */
export function TranslatorDialog() {
  const isOpen = useStore(isTranslatorOpen);
  const [code, setCode] = useState<Code | null>(null);
  useEffect(() => {
    if (!isOpen || code) return;
    import("./Translator").then(setCode, () => {
      // no network, or an update took the file away: no reason to take the whole client down
      isTranslatorOpen.set(false);
      toast.error(translate("Не получилось"));
    });
  }, [isOpen, code]);
  // the shell's shortcut works over other programs too, and brings what was copied there
  useEffect(() => desktopBridge()?.onTranslateClipboard?.((text) => openTranslator(text)), []);
  return code && <code.Translator open={isOpen} onClose={() => isTranslatorOpen.set(false)} />;
}
