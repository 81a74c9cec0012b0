import { type ComponentType, lazy } from "react";
import type { Chat, ChatParticipant, LastMessageSummary } from "@/lib/api/records";

export interface ChatWindowProps {
  chatId: string;
  userId: string;
  title: string;
  /** The other member of a one-to-one chat. */
  peer: ChatParticipant | null;
  group: Chat | null;
  saved?: boolean;
  chats: readonly Chat[];
  savedChatId?: string | null;
  /** False while the window is kept mounted but hidden. */
  active?: boolean;
  unreadAtOpen: number;
  onBack?: () => void;
  onCall?: () => void;
  onGroupUpdated?: () => void;
  onRov?: (on: boolean) => void;
  onLatest: (chatId: string, summary: LastMessageSummary) => void;
}

type Screen = { default: ComponentType<ChatWindowProps> };
let loaded: Screen | undefined;

async function load(): Promise<Screen> {
  loaded = { default: (await import("./ChatWindow")).ChatWindow };
  return loaded;
}

/** Fetches the window's code before a chat is opened; a failure is met again when one is. */
export const loadChatWindow = (): void => void load().catch(() => {});

/** Answers at once when the code is there: after even a short wait the window would be held back for 300 ms. */
export const ChatWindow = lazy((): Promise<Screen> => {
  const screen = loaded;
  if (!screen) return load();
  // biome-ignore lint/suspicious/noThenProperty: a promise that has its value calls back later, this one at once
  return { then: (use: (screen: Screen) => unknown) => use(screen) } as unknown as Promise<Screen>;
});
