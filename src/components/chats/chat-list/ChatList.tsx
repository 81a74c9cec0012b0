/*
 * Draws the chat list pane: the header with search and filters, the pull strip, the section rows,
 * the chat rows, search results and menus. One list state object is made per user and handed down
 * by context. After each render the newest props are copied into it, so that rows and header read
 * callbacks from there when an event comes. Chats go from the props through sorting by pins, then
 * through the filter and the deferred query, into the rows. Query, filter and edit mode are held
 * here and passed down to the header.
 */
import {
  type KeyboardEvent,
  memo,
  useCallback,
  useDeferredValue,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import { classes, Spinner } from "@/components/kit";
import { after, Cleanup } from "@/platform/cleanup";
import { useToday } from "@/platform/dates";
import { on } from "@/platform/events";
import { lazyPart, lazySheet } from "@/platform/lazy";
import { inOwnTask } from "@/platform/own-task";
import { useStore } from "@/platform/store";
import { useBackAction, useNarrowScreen } from "@/platform/viewport";
import type { Chat, ChatKind } from "@/server/api/records";
import { isChatListKnown, openChat, sortChats } from "@/stores/chats";
import { readAllDrafts } from "@/stores/drafts";
import { useChatsWithPets } from "@/stores/pets";
import { useSoftStyle } from "@/stores/theme";
import { ChatRows } from "./ChatRows";
import { EmptyList, LoadingRows } from "./EmptyList";
import { Header } from "./Header";
import { createListState, ListContext, type ListState, rowButtonId } from "./list-state";
import { type ChatFilter, filterChats } from "./order";
import { useFreshProfile } from "./own-profile";
import { pinnedAt } from "./pinning";
import { usePressedRow } from "./pressed-row";
import { SectionRows } from "./SectionRows";
import { useSecretTexts } from "./secret-texts";
import { type Pull, usePullToRefresh } from "./usePullToRefresh";

const ListMenus = lazySheet(() => import("./menus/ListMenus"));
const SearchResults = lazyPart(() => import("./SearchResults"));

export interface ChatListProps {
  userId: string;
  /** The list without the chats of kind "saved" and "ideabox". */
  chats: readonly Chat[];
  onSelectChat: (chatId: string, title?: string, kind?: ChatKind) => void;
  onOpenProfile: () => void;
  onChatDeleted: (chatId: string) => void;
  onChatCreated: () => void;
  ideabox: { id?: string; unread: number; avatar_url?: string | null } | null;
  onOpenIdeabox?: () => void;
  /** Narrow layouts only. */
  username?: string;
  /**
   * When this is missing, the pull gesture is set up with false as its last argument and has
   * nothing to run.
   */
  onRefresh?: () => Promise<void>;
  /** Wide layouts only. */
  savedChatId?: string | null;
  onOpenSaved?: () => void;
  onOpenWall?: () => void;
  wallNew?: number;
}

const DOUBLE_CLICK_MS = 500;

/**
 * Gives the focus to the row of a chat that was closed by keyboard. A component of its own: the list isn't drawn anew
 * when another chat opens.
 */
const ReturnedFocus = memo(function ReturnedFocus() {
  // Only the id is selected, so other changes to the open chat don't run this component again.
  const selectedId = useStore(openChat, (open) => open?.id ?? null);
  // Remembers the id of the commit before, without which a close would look the same as a list
  // where no chat was ever open.
  const shown = useRef(selectedId);
  useLayoutEffect(() => {
    // Holds the id of the chat just closed, otherwise something falsy: going from "a" to null
    // gives "a", going from "a" to "b" gives false, and a first run with null gives null.
    const closed = selectedId === null && shown.current;
    shown.current = selectedId;
    // The browser leaves the focus on the body when the focused element is removed. If anything
    // else has it, the user has gone on and mustn't be pulled back.
    if (!closed || document.activeElement !== document.body) return;
    document.getElementById(rowButtonId(closed))?.focus({ preventScroll: true });
  }, [selectedId]);
  return null;
});

/** Keeps what the rows read up to date with the world outside. */
function useLiveState(list: ListState, props: ChatListProps, isNarrow: boolean): void {
  const { chats } = props;
  // Runs after every render, hence no dependency list. Event handlers read list.page when they are
  // called, so memoized rows needn't be drawn again for a new callback.
  useLayoutEffect(() => {
    list.page = props;
  });
  // in a task of its own: the number of unread chats needn't delay the rows
  useLayoutEffect(() => inOwnTask(() => list.chats.set(chats)), [list, chats]);
  // Rows slide on narrow screens only. When the screen turns wide, a row left open or half pulled
  // has to be closed here, or it would stay in the store.
  useLayoutEffect(() => {
    list.isNarrow = isNarrow;
    if (isNarrow) return;
    list.openRow.set(null);
    list.pulledRow.set(null);
  }, [list, isNarrow]);
  // The void keeps the result of learn from being returned to React, which accepts only a cleanup
  // function or undefined from an effect.
  useEffect(() => void list.members.learn(chats), [list, chats]);
  useSecretTexts(list, chats);
  useEffect(() => {
    const cleanup = new Cleanup();
    // The event carries no draft that is used here: all drafts are read again and replace the old
    // ones.
    cleanup.add(on("velk:drafts", () => list.drafts.set(readAllDrafts())));
    cleanup.add(() => list.dropTouch());
    return () => cleanup.run();
  }, [list]);
}

/**
 * The strip's height is the pull itself in pixels, which pushes the rows down. At a pull of 30 the
 * spinner has an opacity of 0.5 and is turned by 120 degrees; from 60 on it is opaque. The height
 * has no transition while it follows the finger, since it would lag behind. During a refresh the
 * spinner's own animation takes over from the rotation.
 */
const PullStrip = memo(function PullStrip({ pull, refreshing }: Pull) {
  const isFollowing = pull > 0 && !refreshing;
  return (
    <div
      className={classes(
        "grid place-items-center overflow-hidden text-primary",
        !isFollowing && "transition-[height] duration-normal",
      )}
      style={{ height: pull }}
    >
      <span
        className="block"
        style={{ opacity: Math.min(pull / 60, 1), rotate: isFollowing ? `${pull * 4}deg` : undefined }}
      >
        <Spinner className={refreshing ? undefined : "[animation:none]"} />
      </span>
    </div>
  );
});

/**
 * Each step gets the index of the focused row and the last index. From the search field the index
 * is -1, so ArrowDown gives 0, the first row. With no rows the last index is -1 too, and the
 * lookup in moveFocus finds nothing. Keys that aren't listed give undefined and keep their normal
 * effect.
 */
const STEPS: Partial<Record<string, (at: number, last: number) => number>> = {
  ArrowDown: (at, last) => Math.min(at + 1, last),
  ArrowUp: (at) => Math.max(at - 1, 0),
  Home: () => 0,
};

/** Arrow keys lead from row to row: a thousand stops of the Tab key would wall off the rest of the page. */
function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  const step = STEPS[event.key];
  const { target, currentTarget } = event;
  // In a text field only ArrowDown leads away; ArrowUp and Home still move the caret.
  const isField = target instanceof HTMLInputElement;
  if (!step || event.defaultPrevented || (isField && event.key !== "ArrowDown")) return;
  // An empty chat id gives the prefix that all row button ids share. Only rows in the document are
  // found, so a step can't reach one that isn't drawn.
  const rows = [...currentTarget.querySelectorAll<HTMLElement>(`[id^="${rowButtonId("")}"]`)];
  const at = rows.indexOf(target as HTMLElement);
  const next = rows[step(at, rows.length - 1)];
  // A key pressed on some other button inside the pane has no place among the rows and is left
  // alone.
  if (!next || (at < 0 && !isField)) return;
  event.preventDefault();
  next.focus();
}

/** The user's chats, with everything that leads to one. */
export function ChatList(props: ChatListProps) {
  // the key gives another user a new list, with nothing of this one
  return <ShownList key={props.userId} {...props} />;
}

function ShownList(props: ChatListProps) {
  const { userId, chats, onRefresh } = props;
  const isNarrow = useNarrowScreen();
  const isGlass = useSoftStyle() && isNarrow;
  // The initializer runs once per mount. The user id can't change during that time because it is
  // the key, and later props arrive through useLiveState.
  const [list] = useState(() => createListState(userId, props));
  const [query, setQuery] = useState("");
  const [filter, setFilter] = useState<ChatFilter>("all");
  const [isEditing, setEditing] = useState(false);
  const profile = useFreshProfile(userId);
  const username = props.username ?? profile?.username;
  const pets = useChatsWithPets();
  const isKnown = useStore(isChatListKnown);
  // deferred: at midnight all rows are drawn anew, which mustn't block the page
  const today = useDeferredValue(useToday());
  const pins = useStore(list.pins);
  const knownMembers = useStore(list.members.known);
  const menu = useStore(list.menu);
  // Reduced to a boolean, as the pane needs to know only whether the back action has something to
  // close, not which row it is.
  const hasOpenRow = useStore(list.openRow, (row) => row !== null);
  useLiveState(list, props, isNarrow);

  // Sorting is memoized apart from filtering, so typing filters the sorted chats without sorting
  // them again.
  const ordered = useMemo(() => sortChats(chats, (chat) => pinnedAt(chat, pins)), [chats, pins]);
  // deferred: filtering mustn't delay the letters typed
  const sought = useDeferredValue(query);
  // biome-ignore lint/correctness/useExhaustiveDependencies: names loaded later may match as well
  const found = useMemo(
    () => filterChats(ordered, { filter, text: sought, userId, membersOf: list.members.of }),
    [ordered, filter, sought, userId, list, knownMembers],
  );

  const header = useRef<HTMLElement>(null);
  const scroller = useRef<HTMLDivElement>(null);
  const pressedRow = usePressedRow();
  const pull = usePullToRefresh(scroller, onRefresh, onRefresh !== undefined);

  // One back action closes one thing, the menu before the opened row. The store is read at the
  // time of the call, not taken from the last render.
  const closeOpened = () => {
    if (list.menu.get()) list.menu.set(null);
    else list.openRow.set(null);
  };
  useBackAction(menu !== null || hasOpenRow, closeOpened);

  // so that neither the first long press nor the first search needs to wait for its code
  useEffect(
    () =>
      after(2000, () => {
        void ListMenus.prefetch();
        void SearchResults.prefetch();
      }),
    [],
  );

  // Keeps its identity, which the memoized header relies on. The scroll offset belonged to the
  // former rows, so a new text starts at the top.
  const search = useCallback((text: string) => {
    setQuery(text);
    scroller.current?.scrollTo({ top: 0 });
  }, []);
  const choose = useCallback((next: ChatFilter) => {
    setFilter(next);
    scroller.current?.scrollTo({ top: 0 });
  }, []);

  const leaveSearch = () => {
    // the rows come back under the pointer: a double click would open whatever stands there
    list.taps.ignoreFor(DOUBLE_CLICK_MS);
    search("");
  };

  // The empty view depends on all chats, not on the found ones: a filter without matches doesn't
  // invite anybody. ChatRows gets filter and deferred text joined into one string, such as "unread
  // anna", as the mark of the current choice. Under glass the header lies over the scroll area,
  // which therefore fills the pane and pads its top by the glass height.
  return (
    <ListContext value={list}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: arrow keys between the buttons inside */}
      <div
        onKeyDown={moveFocus}
        className="text-first relative flex h-full min-h-0 w-full flex-col bg-background wide:w-90 wide:max-w-[45vw] wide:shrink-0 wide:border-r wide:border-divider"
      >
        <Header
          element={header}
          profile={profile}
          username={username}
          isGlass={isGlass}
          isNarrow={isNarrow}
          isEditing={isEditing}
          onEdit={setEditing}
          query={query}
          onQuery={search}
          filter={filter}
          onFilter={choose}
        />
        <div
          ref={scroller}
          {...pressedRow}
          className={classes(
            "overflow-x-clip overflow-y-auto overscroll-contain",
            isGlass ? "absolute inset-0 scroll-pt-(--glass-h) pt-(--glass-h)" : "relative min-h-0 flex-1",
          )}
        >
          {isNarrow && (
            <div className="h-[calc(var(--player-h,0px)+var(--call-h,0px))] transition-[height] duration-[calc(220ms*var(--travel,1))]" />
          )}
          <PullStrip {...pull} />
          <ul className="pt-1">
            <SectionRows
              query={query}
              isNarrow={isNarrow}
              ideabox={props.ideabox}
              onOpenIdeabox={props.onOpenIdeabox}
              onOpenWall={props.onOpenWall}
              onOpenSaved={props.onOpenSaved}
              savedChatId={props.savedChatId}
              wallNew={props.wallNew}
            />
          </ul>
          {chats.length === 0 && (isKnown ? <EmptyList username={username} /> : <LoadingRows />)}
          <ChatRows
            chats={found}
            choice={`${filter} ${sought}`}
            isEditing={isEditing && isGlass}
            pets={pets}
            today={today}
          />
          {query.trim() && (
            <SearchResults
              query={query}
              chats={chats}
              hasChats={found.length > 0}
              page={props}
              onPicked={leaveSearch}
            />
          )}
          <div className="h-(--mint-nav-space,0px)" />
        </div>
        <ReturnedFocus />
        {menu && <ListMenus menu={menu} chats={chats} onClose={() => list.menu.set(null)} />}
      </div>
    </ListContext>
  );
}
