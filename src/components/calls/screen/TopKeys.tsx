/*
 * Draws the header of the call screen, with a free middle that the parent fills. The call's state
 * decides which keys stand beside it: a call that rings in can't be folded away, and the chat key
 * needs both an active call and a chat that the user can open. Folding is written to the calls
 * store, not kept here.
 */
import { MessageCircle, Minimize2 } from "lucide-react";
import type { ReactNode } from "react";
import { IconButton } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { foldCall } from "@/stores/calls";
import { useCallChat } from "./banners";
import { CallSettings } from "./CallSettings";
import { usePhase } from "./phase";

/** The line above a call: fold it away, what stands in the middle, its chat, its settings. */
export function TopKeys({ children }: { children?: ReactNode }) {
  const t = useT();
  const { state } = usePhase();
  // Null hides the chat key below, so no key is drawn that would lead nowhere.
  const openChat = useCallChat();
  return (
    <header className="relative flex min-h-14 shrink-0 items-center gap-1 px-2 pt-[calc(var(--sat)+8px)] wide:gap-2 wide:px-3">
      {state !== "incoming" && (
        <IconButton label={t("Свернуть звонок")} onClick={() => foldCall(true)}>
          <Minimize2 size={22} />
        </IconButton>
      )}
      <div className="min-w-0 flex-1">{children}</div>
      {state === "active" && openChat && (
        <IconButton label={t("Чат звонка")} onClick={openChat}>
          <MessageCircle size={22} />
        </IconButton>
      )}
      <CallSettings />
    </header>
  );
}
