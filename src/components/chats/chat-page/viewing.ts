import { Cleanup, every } from "@/platform/cleanup";
import { isAppFocused, onAppFocusChange, sendViewing } from "@/server/socket";
import { openChat } from "@/stores/chats";

const REPEAT_MS = 10_000;

/** Tells the server which chat is looked at, until undone: it sends no push messages for that one. */
export function followViewing(): () => void {
  const openId = () => openChat.get()?.id ?? null;
  let told: string | null | undefined;
  let stopRepeating = () => {};
  const tell = () => {
    if (openId() === told) return;
    told = openId();
    sendViewing(told);
    stopRepeating();
    stopRepeating = told ? every(REPEAT_MS, () => isAppFocused() && sendViewing(openId())) : () => {};
  };
  const cleanup = new Cleanup();
  cleanup.add(openChat.subscribe(tell));
  cleanup.add(onAppFocusChange(() => sendViewing(isAppFocused() ? openId() : null)));
  cleanup.add(() => stopRepeating());
  tell();
  return () => cleanup.run();
}
