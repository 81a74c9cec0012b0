import { MissingPart, PageHeader } from "@/components/kit";
import { lazyPart } from "@/platform/lazy";
import type { Chat, ChatParticipant, LastMessageSummary } from "@/server/api/records";

/** Channels and the Wall, until their own screens stand. */
export interface FeedWindowProps {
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

/** The header's place leads back to the list meanwhile. */
function MissingWindow({ hasFailed, title, onBack }: FeedWindowProps & { hasFailed: boolean }) {
  return (
    hasFailed && (
      <section aria-label={title} className="relative h-full bg-chat-canvas">
        {onBack && <PageHeader title={title} onBack={onBack} />}
        <MissingPart />
      </section>
    )
  );
}

export const FeedWindow = lazyPart(() => import("./FeedWindow"), MissingWindow);
