import { lazySheet } from "@/platform/lazy";

export interface ChatSearchScreenProps {
  chatId: string;
  onPick: (messageId: string) => void;
  onClose: () => void;
}

/** Lies over the chat window that mounts it; the window stays as it is while the screen loads. */
export const ChatSearchScreen = lazySheet<ChatSearchScreenProps>(() => import("./ChatSearchScreen"));
