import { Cleanup, listen } from "@/platform/cleanup";
import { whenIdle } from "@/platform/idle";
import { createStore, type Readable } from "@/platform/store";
import type { Chat } from "@/server/api/records";
import { chatList, isFirstLoadOver, openChat, unreadOf } from "@/stores/chats";
import { conversationOf, loaderOf } from "@/stores/conversation";
import { isWindowThere } from "./Conversation";
import { findNext, type StandingWindow, withWindow } from "./windows";

const PREPARED_WITHIN_MS = 3000;
const WITHOUT_IDLE_MS = 500;

/**
 * The windows of a wide screen: that of the open chat, or out of sight that of the chat which is likely to be the first,
 * whose opening has all the code to translate. Not later: a window out of sight costs something with each switch.
 */
export class StandingWindows {
  readonly #windows = createStore<readonly StandingWindow[]>([]);
  readonly windows: Readable<readonly StandingWindow[]> = this.#windows;
  #openId: string | undefined;
  #stopWaiting: (() => void) | null = null;
  #hasListChanged = false;

  constructor() {
    this.#follow();
  }

  /** Until undone. */
  start = (): (() => void) => {
    const cleanup = new Cleanup();
    cleanup.add(openChat.subscribe(this.#follow));
    for (const store of [openChat, isWindowThere, isFirstLoadOver])
      cleanup.add(store.subscribe(this.#prepareSoon));
    cleanup.add(chatList.subscribe(this.#check));
    cleanup.add(
      listen(window, "pointermove", () => this.#hasListChanged && this.#prepareSoon(), { passive: true }),
    );
    cleanup.add(() => this.#stopWaiting?.());
    this.#follow();
    this.#prepareSoon();
    return () => cleanup.run();
  };

  #follow = (): void => {
    const open = openChat.get();
    const isOther = open?.id !== this.#openId;
    this.#openId = open?.id;
    this.#keep(({ open: { id } }) => id === this.#openId);
    if (!open) return;
    this.#windows.set((held) =>
      withWindow(held, open, isOther ? unreadOf(open.id) : 0).map((each) =>
        each.open.id === open.id ? { key: each.key, open, unread: 0 } : each,
      ),
    );
  };

  #check = (): void => {
    this.#hasListChanged = true;
    this.#keep(({ open: { id }, unread }) => id === this.#openId || unreadOf(id) === unread);
  };

  #keep(isKept: (window: StandingWindow) => boolean): void {
    this.#windows.set((held) => (held.every(isKept) ? held : held.filter(isKept)));
  }

  #prepareSoon = (): void => {
    this.#stopWaiting ??= whenIdle(PREPARED_WITHIN_MS, WITHOUT_IDLE_MS, () => {
      this.#stopWaiting = null;
      this.#prepare();
    });
  };

  #prepare(): void {
    this.#hasListChanged = false;
    // before, nobody knows what is unread
    if (!isFirstLoadOver.get() || this.#openId) return;
    const next = findNext(chatList.get());
    this.#keep(({ open: { id } }) => id === next?.id);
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
