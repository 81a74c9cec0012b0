import { classes } from "@/components/kit";
import { useStore } from "@/platform/store";
import { chatList, openChat, recordOf, savedChat } from "@/stores/chats";
import { Conversation } from "./Conversation";
import { useReadyChat } from "./ready-chat";

/** The chat beside the list of a wide screen; as long as none is open, one that stands ready and can't be seen. */
export function OpenPane() {
  const open = useStore(openChat);
  const readyId = useReadyChat();
  const shown = open ?? (readyId ? { id: readyId } : null);
  const saved = useStore(savedChat);
  const chat = useStore(chatList, (list) => recordOf(shown?.id, list, saved));
  if (!shown) return null;
  return (
    <div className={classes("absolute inset-0", !open && "invisible")}>
      <Conversation open={shown} chat={chat} isActive={open !== null} />
    </div>
  );
}
