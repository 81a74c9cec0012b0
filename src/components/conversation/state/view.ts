/** Where the view of a chat stands. */
export interface ViewState {
  /** The view follows the newest message. */
  pinnedToBottom: boolean;
  /** The place isn't known yet: the feed stays transparent. */
  positioning: boolean;
  jumpDownVisible: boolean;
  /** Messages of others that came while one read older ones. */
  missedCount: number;
  /** Key of the first unread message. */
  unreadMarkId: string | null;
}

export const START_OF_VIEW: ViewState = {
  pinnedToBottom: true,
  positioning: false,
  jumpDownVisible: false,
  missedCount: 0,
  unreadMarkId: null,
};

/** At the end of the feed, also while it isn't known yet where the view belongs. */
export const isHeldAtEnd = ({ pinnedToBottom, positioning }: ViewState): boolean =>
  pinnedToBottom || positioning;

/** What the rest of the window may ask of the feed. */
export interface FeedHandle {
  /** To the newest message; from a jump it first returns there. */
  scrollToBottom(isSmooth?: boolean): void;
  jumpToMessage(messageId: string): void;
}
