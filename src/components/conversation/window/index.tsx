/**
 * The conversation's frame: it makes the `WindowState` of a chat, puts the other folders' parts into their places, shows
 * what lies over them and says what stands in the composer's place. The parts get the state from here and never import
 * this folder but for its types: imports may not run in a circle.
 */
import { MissingPart, PageHeader } from "@/components/kit";
import { lazyPart } from "@/platform/lazy";
import type { WindowTriggers } from "./refreshing";

/** An id and functions that stay the same: everything else the window reads itself. */
export interface ChatWindowProps extends WindowTriggers {
  chatId: string;
  /** The chat's name as the opener knows it, until its record is loaded. */
  title?: string;
  /** False while the window is kept mounted but hidden. */
  active?: boolean;
  onBack?: () => void;
  onRov?: (on: boolean) => void;
}

/** If the window's code can't be loaded, the header still leads back to the list. */
function MissingWindow({ hasFailed, title, onBack }: ChatWindowProps & { hasFailed: boolean }) {
  return (
    hasFailed && (
      <section aria-label={title} className="relative h-full bg-chat-canvas">
        {onBack && <PageHeader title={title} onBack={onBack} />}
        <MissingPart />
      </section>
    )
  );
}

export const ChatWindow = lazyPart(() => import("./ChatWindow"), MissingWindow);
