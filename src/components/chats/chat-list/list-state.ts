import { createContext, use } from "react";
import { createStore, type Store } from "@/platform/store";
import type { Chat, ChatKind } from "@/server/api/records";
import { readAllDrafts } from "@/stores/drafts";
import type { RowSide } from "./gestures";
import { createMembers } from "./members";
import type { Pins } from "./pinning";

export type SectionKind = "wall" | "ideabox";

interface OpenRow {
  id: string;
  side: RowSide;
}

export type OpenMenu = { x: number; y: number; withKeyboard?: boolean } & (
  | {
      kind: "chat";
      chatId: string;
      title: string;
      /** The row to lift, when a long press opened the menu. */
      anchor?: HTMLElement;
    }
  | { kind: "section"; section: SectionKind }
);

/** What the list asks of the page around it. */
interface PageCalls {
  onSelectChat: (chatId: string, title?: string, kind?: ChatKind) => void;
  onOpenProfile: () => void;
  onChatCreated: () => void;
  onChatDeleted: (chatId: string) => void;
  onRefresh?: () => Promise<void>;
}

/** Taps right after a gesture are ignored: they belong to it. */
function createTapGuard() {
  let ignoredUntil = 0;
  return {
    ignoreFor(ms: number): void {
      ignoredUntil = Math.max(ignoredUntil, Date.now() + ms);
    },
    isIgnoring: (): boolean => Date.now() < ignoredUntil,
  };
}

/**
 * The state of one shown list. Rows read from it what concerns them by id, so a change draws the one row anew and
 * not the list.
 */
export function createListState(userId: string, page: PageCalls) {
  return {
    userId,
    /** The page's latest handlers. */
    page,
    /** One pane at a time: rows have buttons behind them. */
    isNarrow: false,
    chats: createStore<readonly Chat[]>([]),
    pins: createStore<Pins>(new Map()),
    /** Chats that are being deleted or left. */
    busy: createStore<ReadonlySet<string>>(new Set()),
    openRow: createStore<OpenRow | null>(null),
    /** The row whose button is drawn: the finger pulls at it, or it has just been closed. */
    pulledRow: createStore<OpenRow | null>(null),
    menu: createStore<OpenMenu | null>(null),
    drafts: createStore<Readonly<Record<string, string>>>(readAllDrafts()),
    secretTexts: createStore<ReadonlyMap<string, string>>(new Map()),
    /** The row that the Tab key reaches; arrow keys move on from there. */
    tabStop: createStore<string | null>(null),
    /** The row that had the focus when it was taken out of the page. */
    focusLostBy: null as string | null,
    /** A finger is on a row. */
    isTouched: false,
    /** Stops following the finger on a row. */
    dropTouch: () => {},
    members: createMembers(),
    taps: createTapGuard(),
  };
}

export type ListState = ReturnType<typeof createListState>;

export const ListContext = createContext<ListState | null>(null);

export function useList(): ListState {
  const list = use(ListContext);
  if (!list) throw new Error("Rows belong into a chat list");
  return list;
}

export const findListed = (list: ListState, chatId: string): Chat | undefined =>
  list.chats.get().find(({ id }) => id === chatId);

/** Opens or pulls a row; `side` null closes it. Nobody is told when nothing changes. */
export function setRow(store: Store<OpenRow | null>, id: string, side: RowSide | null): void {
  store.set((held) => {
    if (side === null) return null;
    return held?.id === id && held.side === side ? held : { id, side };
  });
}

/** The element id of a row's button, by which menus find the way back. */
export const rowButtonId = (id: string): string => `chat-row-${id}`;

/** Adds a key to a set in a store or takes it out. */
export function toggleKey(store: Store<ReadonlySet<string>>, key: string, isIn: boolean): void {
  store.set((keys) => {
    if (keys.has(key) === isIn) return keys;
    const next = new Set(keys);
    if (isIn) next.add(key);
    else next.delete(key);
    return next;
  });
}
