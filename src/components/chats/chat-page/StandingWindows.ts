import { after, Cleanup, listen } from "@/platform/cleanup";
import { whenIdle } from "@/platform/idle";
import { createStore, type Readable } from "@/platform/store";
import type { Chat } from "@/server/api/records";
import {
  chatList,
  findChat,
  isFirstLoadOver,
  openChat,
  pressedChat,
  savedChat,
  unreadOf,
  wallState,
} from "@/stores/chats";
import { conversationOf, loaderOf } from "@/stores/conversation";
import { isWindowThere } from "./Conversation";
import { isFeed, kindOf, recordOf } from "./titles";
import { findNext, type StandingWindow, withWindow } from "./windows";

const PREPARED_WITHIN_MS = 3000;
const WITHOUT_IDLE_MS = 500;
/** A hand lets go of the button later than that; what comes at once had better begin with the opening itself. */
const PRESSED_FOR_MS = 15;

/**
 * The windows of a wide screen: that of the open chat, and out of sight that of the chat which is likely to be next, or
 * on which the mouse is being pressed. One that was left is taken down once there is time. While messages rain and nobody
 * moves the mouse, no other window is made ready for each of them.
 */
export class StandingWindows {
  readonly #windows = createStore<readonly StandingWindow[]>([]);
  readonly windows: Readable<readonly StandingWindow[]> = this.#windows;
  #openId: string | undefined;
  #stopWaiting: (() => void) | null = null;
  #stopPressing = () => {};
  #hasListChanged = false;

  constructor() {
    this.#follow();
  }

  /** Until undone. */
  start = (): (() => void) => {
    const cleanup = new Cleanup();
    cleanup.add(openChat.subscribe(this.#follow));
    cleanup.add(pressedChat.subscribe(this.#press));
    for (const store of [openChat, isWindowThere, isFirstLoadOver])
      cleanup.add(store.subscribe(this.#prepareSoon));
    cleanup.add(chatList.subscribe(this.#check));
    cleanup.add(
      listen(window, "pointermove", () => this.#hasListChanged && this.#prepareSoon(), { passive: true }),
    );
    cleanup.add(() => this.#stopWaiting?.());
    cleanup.add(() => this.#stopPressing());
    this.#follow();
    this.#prepareSoon();
    return () => cleanup.run();
  };

  #follow = (): void => {
    const open = openChat.get();
    const isOther = open?.id !== this.#openId;
    this.#openId = open?.id;
    this.#windows.set((held) => {
      // a feed is taken down at once: it keeps its place by itself
      const kept = isOther ? held.filter((each) => !isOfFeed(each)) : held;
      if (!open) return kept;
      return withWindow(kept, open, isOther ? unreadOf(open.id) : 0).map((each) =>
        each.open.id === open.id ? { key: each.key, open, unread: 0 } : each,
      );
    });
  };

  #check = (): void => {
    this.#hasListChanged = true;
    this.#keep(({ open: { id }, unread }) => id === this.#openId || unreadOf(id) === unread);
  };

  #keep(isKept: (window: StandingWindow) => boolean): void {
    this.#windows.set((held) => (held.every(isKept) ? held : held.filter(isKept)));
  }

  #press = (): void => {
    this.#stopPressing();
    const chat = findChat(pressedChat.get() ?? "");
    if (!chat || chat.kind === "secret" || isFeed(chat.kind)) return;
    this.#stopPressing = after(PRESSED_FOR_MS, () => {
      if (chat.id !== this.#openId) this.#add(chat);
    });
  };

  #prepareSoon = (): void => {
    this.#stopWaiting ??= whenIdle(PREPARED_WITHIN_MS, WITHOUT_IDLE_MS, () => {
      this.#stopWaiting = null;
      this.#prepare();
    });
  };

  #prepare(): void {
    // before, nobody knows what is unread
    if (!isFirstLoadOver.get()) return;
    this.#hasListChanged = false;
    const next = findNext(chatList.get(), this.#openId);
    this.#keep(({ open: { id } }) => id === this.#openId || id === next?.id);
    if (!next || this.#add(next) || !isWindowThere.get()) return;
    void loaderOf(next.id)
      .readAhead()
      .then((isThere) => isThere && this.#prepareSoon());
  }

  /** False while its messages aren't there: drawn without them it would be drawn twice. */
  #add({ id }: Chat): boolean {
    if (!isWindowThere.get() || !conversationOf(id).list.get()) return false;
    this.#windows.set((held) => withWindow(held, { id }, unreadOf(id)));
    return true;
  }
}

const isOfFeed = ({ open }: StandingWindow): boolean =>
  isFeed(kindOf(open, recordOf(open.id, chatList.get(), savedChat.get()), wallState.get()));
