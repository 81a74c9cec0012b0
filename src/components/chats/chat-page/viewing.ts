import { useEffect } from "react";
import { Cleanup, every } from "@/platform/cleanup";
import { isAppFocused, onAppFocusChange, sendViewing } from "@/server/socket";

const REPEAT_MS = 10_000;

/** Tells the server which chat is looked at: it sends no push messages for that one. */
export function useViewing(openId: string | null): void {
  useEffect(() => {
    sendViewing(openId);
    const cleanup = new Cleanup();
    cleanup.add(onAppFocusChange(() => sendViewing(isAppFocused() ? openId : null)));
    if (openId) cleanup.add(every(REPEAT_MS, () => isAppFocused() && sendViewing(openId)));
    return () => cleanup.run();
  }, [openId]);
}
