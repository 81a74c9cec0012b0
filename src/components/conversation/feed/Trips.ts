import { flushSync } from "react-dom";
import { type FeedHandle, isHeldAtEnd, type WindowState } from "@/components/conversation/state";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { distanceToEnd, endOf } from "@/platform/reading";
import { toast } from "@/platform/toast";
import { loaderOf } from "@/stores/conversation";
import type { DrawnRows } from "./DrawnRows";
import type { Entrance } from "./Entrance";
import { PINNED, type Scroller } from "./Scroller";

/** The highlight lasts at least this long: the press that led to the message would end it at once. */
const FOUND_AT_LEAST_MS = 400;
/** From further away than this many screens the feed jumps to its end instead of scrolling. */
const SMOOTH_HEIGHTS = 3;

/** Takes the reader to other places of the chat. */
export class Trips implements FeedHandle {
  readonly #loader;
  /** Rises with each jump: an earlier one that is still loading is dropped. */
  #wish = 0;
  #isReturning = false;

  constructor(
    private readonly state: WindowState,
    private readonly rows: DrawnRows,
    private readonly scroller: Scroller,
    private readonly entrance: Entrance,
  ) {
    this.#loader = loaderOf(state.chatId);
  }

  /** After a jump back in the history: holds the view at the end again once the newest messages are loaded. */
  follow(): () => void {
    const { list } = this.state.conversation;
    return list.subscribe(() => {
      if (!this.#isReturning || list.get()?.hasNewer !== false) return;
      this.#isReturning = false;
      this.scroller.patch(PINNED);
    });
  }

  scrollToBottom(isSmooth = false): void {
    const hasNewer = this.state.conversation.list.get()?.hasNewer;
    if (!hasNewer && !isSmooth && isHeldAtEnd(this.state.view.get())) {
      this.scroller.keep();
      return;
    }
    this.#wish += 1;
    this.entrance.leave();
    this.scroller.input.forget();
    if (hasNewer) {
      void this.#returnToLatest();
      return;
    }
    const feed = this.scroller.page?.feed;
    const isNear =
      feed && this.rows.rest().below === 0 && distanceToEnd(feed) < SMOOTH_HEIGHTS * feed.clientHeight;
    this.scroller.patch(PINNED);
    if (isSmooth && isNear) this.scroller.glideTo(endOf);
    else this.scroller.keep();
  }

  async jumpToMessage(messageId: string): Promise<void> {
    this.#wish += 1;
    this.#isReturning = false;
    const wish = this.#wish;
    const key = await this.#loader.reach(messageId);
    if (wish !== this.#wish || !this.scroller.page) return;
    const row = key && this.rows.rowOf(key);
    if (!row) {
      if (key === undefined) toast.error(translate("Не удалось загрузить сообщения"));
      else toast(translate("Сообщение не найдено — возможно, удалено"));
      return;
    }
    this.entrance.leave();
    this.scroller.patch({ pinnedToBottom: false });
    flushSync(() => this.rows.showAround(row));
    this.scroller.keep();
    const element = this.rows.elementOf(row);
    if (element) this.centre(element);
    this.#markFound(row);
  }

  /** `isGrowing`: the element is still getting larger. */
  centre(element: Element, isGrowing = false): void {
    this.scroller.patch({ pinnedToBottom: false });
    this.scroller.glideTo((feed) => {
      const [inner, outer] = [element.getBoundingClientRect(), feed.getBoundingClientRect()];
      return feed.scrollTop + inner.top + inner.height / 2 - outer.top - outer.height / 2;
    }, isGrowing);
  }

  async #returnToLatest(): Promise<void> {
    const wish = this.#wish;
    this.#isReturning = true;
    try {
      await this.#loader.returnToLatest();
    } catch {
      toast.error(translate("Не удалось вернуться к последним сообщениям"));
    }
    if (wish === this.#wish) this.#isReturning = false;
  }

  /** Highlights a message until the next press, key or scroll. */
  #markFound(row: string): void {
    const { marks } = this.state;
    marks.set((held) => ({ ...held, foundId: row }));
    after(FOUND_AT_LEAST_MS, () => {
      const cleanup = new Cleanup();
      const end = () => {
        cleanup.run();
        marks.set((held) => (held.foundId === row ? { ...held, foundId: null } : held));
      };
      for (const type of ["wheel", "touchstart", "pointerdown", "keydown"]) {
        cleanup.add(listen(window, type, end, { passive: true, capture: true }));
      }
    });
  }
}
