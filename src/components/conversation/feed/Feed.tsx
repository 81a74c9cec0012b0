/*
 * Draws one chat's feed and passes React's moments on to a FeedView, which does the scrolling and
 * loading. Rows come from that view as blocks: when its sources change, React reads the blocks
 * again, draws them, and layout effects let the view correct the scroll position before the
 * browser paints. Whether the chat is active reaches the view through effects, since a hidden feed
 * stays mounted.
 */
import { memo, use, useEffect, useLayoutEffect, useRef, useState, useSyncExternalStore } from "react";
import { takePendingSearchJump } from "@/components/conversation/message-search";
import { MessageRow, RowContext } from "@/components/conversation/row";
import type { WindowState } from "@/components/conversation/state";
import { Button, classes } from "@/components/kit";
import { ChatPetsLayer } from "@/components/pets/walking";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { useBlockedUsers } from "@/stores/blocked";
import { openChat } from "@/stores/chats";
import { loaderOf, watchArrivals } from "@/stores/conversation";
import type { Block } from "./blocks";
import { FeedView } from "./FeedView";
import { JumpButton } from "./JumpButton";
import { EmptyNote, SearchNote } from "./notes";
import { PinnedBar, usePinnedMessage } from "./PinnedBar";

/** The height of the floating pinned message, which grows with the text size. */
const BAR_ROOM = "3.5rem";

/**
 * Drawn again only when it gets another rows array, so a block whose array is kept costs nothing
 * when a message arrives elsewhere. An album is one row with several keys, and its first key names
 * it.
 */
const RowBlock = memo(function RowBlock({ chatId, rows }: Pick<Block, "rows"> & { chatId: string }) {
  return (
    <div data-block role="none" className="flow-root">
      {rows.map(({ keys, place }) => (
        <MessageRow key={keys[0]} chatId={chatId} keys={keys} place={place} />
      ))}
    </div>
  );
});

/** Memos: each message redraws the feed, but these needn't follow. */
const CalmPets = memo(ChatPetsLayer);
/**
 * The memo holds only while the props stay the same values: an object or function made during the
 * feed's drawing would undo it.
 */
const CalmBar = memo(PinnedBar);
const CalmSearchNote = memo(SearchNote);
const CalmJumpButton = memo(JumpButton);

/** The messages of a chat, one under the other. */
export function Feed({ state, isActive }: { state: WindowState; isActive: boolean }) {
  const t = useT();
  const { chatId, marks } = state;
  // Made once, by the function form of useState; later values of isActive reach it through
  // feed.see.
  const [feed] = useState(() => new FeedView(state, isActive));
  const blocked = useBlockedUsers();
  // React compares the results by identity, so blocks() must return the same array while nothing
  // has changed, or drawing would never end. The blocked people go in with each read, because the
  // rows leave them out.
  const blocks = useSyncExternalStore(feed.rows.subscribe, () => feed.rows.blocks(blocked));
  const isPositioning = useStore(state.view, ({ positioning }) => positioning);
  const hasOlder = useStore(state.conversation.list, (held) => held?.hasOlder === true);
  const loadingOlder = useStore(loaderOf(chatId).state, (loading) => loading.loadingOlder);
  const { isSoft, kind } = use(RowContext);
  const isSelecting = useStore(marks, ({ selection }) => selection !== null);
  const hasBar = usePinnedMessage(state) !== null;
  // In the soft look the bar floats over the feed, which needs this room twice: as padding above
  // the first row, and as scroll padding, so that a row scrolled to doesn't stop beneath the bar.
  // Otherwise a class on the scroller does it.
  const barRoom = hasBar && isSoft ? BAR_ROOM : "0px";

  const scroller = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const list = useRef<HTMLOListElement>(null);
  // Stays the first of the layout effects: React runs them in this order, and the ones below need
  // the elements attached here.
  useLayoutEffect(
    () => feed.attach({ feed: scroller.current!, content: content.current!, rows: list.current! }),
    [feed],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs whenever the pinned bar comes or goes
  useLayoutEffect(() => feed.afterBar(), [feed, hasBar]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs whenever the drawn rows may have changed
  useLayoutEffect(() => feed.afterDraw(), [feed, blocks, blocked]);
  useEffect(() => watchArrivals(chatId, feed.welcome, feed.followOwn), [chatId, feed]);
  useLayoutEffect(() => feed.see(isActive), [feed, isActive]);
  // A feed that is active from the start isn't woken. One that was hidden, even at mounting, is
  // woken each time it is shown, and what wake returns is the effect's cleanup.
  const wasHidden = useRef(false);
  useEffect(() => {
    if (isActive && wasHidden.current) return feed.wake();
    wasHidden.current = !isActive;
  }, [isActive, feed]);
  useEffect(() => {
    // A hidden feed leaves a picked search hit alone; it is followed once the feed becomes active.
    if (!isActive) return;
    const followHit = () => {
      const id = takePendingSearchJump(chatId);
      if (id) void feed.jumpToMessage(id);
    };
    followHit();
    // a hit may be picked in the chat that is open already
    return openChat.subscribe(followHit);
  }, [isActive, chatId, feed]);

  // While the opening place is sought, the scroller is transparent instead of removed: its rows
  // must be laid out to be measured and scrolled to.
  return (
    <div className="chat-feed relative flex min-h-0 flex-1 flex-col">
      <CalmBar state={state} />
      <div
        ref={scroller}
        style={{ scrollPaddingTop: `calc(var(--covered) + ${barRoom})` }}
        className={classes(
          "chat-scroll under-header min-h-0 flex-1 touch-pan-y overflow-y-auto overscroll-contain px-3 [overflow-anchor:none] wide:px-6",
          hasBar && !isSoft && "clear-of-bars",
          isPositioning && "opacity-0",
        )}
      >
        <div
          ref={content}
          style={{ paddingTop: `calc(16px + ${barRoom})` }}
          className="relative mx-auto flex min-h-full w-full max-w-[56rem] flex-col justify-end pb-(--compose-h,5rem) wide:pb-4"
        >
          {/* stays until the oldest rows are drawn: at the very top no scrolling could make up for its height */}
          {(hasOlder || feed.rows.rest().above > 0) && (
            <Button
              size="small"
              variant="ghost"
              disabled={loadingOlder}
              onClick={() => void feed.loadOlderMessages()}
              className="msg-aside mx-auto disabled:opacity-100!"
            >
              {t(loadingOlder ? "Загружаю…" : "Показать более ранние")}
            </Button>
          )}
          {/* room for a row that slides in from below: the feed would scroll after it, and back again */}
          <ol ref={list} className="-mb-2 overflow-y-clip pb-2">
            {blocks.map(({ id, rows }) => (
              <RowBlock key={id} chatId={chatId} rows={rows} />
            ))}
          </ol>
          <CalmPets
            chatId={chatId}
            group={kind === "group"}
            feedRef={list}
            scrollRef={scroller}
            active={isActive && !isSelecting}
          />
        </div>
      </div>
      {blocks.length === 0 && <EmptyNote chatId={chatId} />}
      <CalmSearchNote chatId={chatId} />
      <CalmJumpButton state={state} />
    </div>
  );
}
