import { historyIndex, startHistoryIndex, stepBack } from "@/platform/viewport";
import { navigate } from "./navigate";

/** One step back; whoever came by a link from outside has no screen of ours there and gets the chats. */
export function leavePage(): void {
  if (historyIndex() > startHistoryIndex()) stepBack();
  else navigate("/chat", { replace: true });
}
