/**
 * A channel or the Wall on the screen: its header, its posts, and all that opens over them. Posts come from
 * `@/stores/feeds`, where they stand from `placing`, each one is drawn by `card`.
 */
import { lazyPart } from "@/platform/lazy";
import { MissingFeed } from "./MissingFeed";

export interface ChannelViewProps {
  chatId: string;
  isWall: boolean;
  /** The feed's name as the opener knows it, until its record is loaded. */
  title?: string;
  /** False while the feed is kept mounted but hidden. */
  active?: boolean;
  onBack?: () => void;
  onOpenChannel: (id: string, title: string) => void;
  onDeleted: () => void;
}

export const ChannelView = lazyPart<ChannelViewProps>(() => import("./ChannelView"), MissingFeed);
