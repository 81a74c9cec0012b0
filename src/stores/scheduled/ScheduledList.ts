import { after } from "@/platform/cleanup";
import { repeatable } from "@/platform/ids";
import { createStore, type Readable } from "@/platform/store";
import { api, type ScheduledText } from "@/server/api";
import type { ScheduledMessage } from "@/server/api/records";
import { loaderOf } from "@/stores/conversation";

/** The list is asked for this much after a message was due: the server needs a moment to send it. */
const GRACE_MS = 12_000;
const SHORTEST_WAIT_MS = 3000;
const LONGEST_WAIT_MS = 24 * 3_600_000;

const sorted = (items: readonly ScheduledMessage[]) =>
  items.toSorted((a, b) => Date.parse(a.send_at) - Date.parse(b.send_at));

/** How long until the next message has gone out, and the list must be asked for again. */
export function nextLookMs(items: readonly ScheduledMessage[], now: number): number | null {
  const next = items.find(({ error }) => !error);
  if (!next) return null;
  return Math.min(LONGEST_WAIT_MS, Math.max(SHORTEST_WAIT_MS, Date.parse(next.send_at) - now + GRACE_MS));
}

/** The scheduled messages of one chat. While a change is under way another one is refused, and gives false. */
export class ScheduledList {
  readonly #items = createStore<readonly ScheduledMessage[]>([]);
  readonly #isBusy = createStore(false);
  readonly #repeat = repeatable();
  #followers = 0;
  #stopWaiting = () => {};
  /** Rises with each own change: a list asked for before is out of date, and asked for again. */
  #changes = 0;

  constructor(readonly chatId: string) {}

  get items(): Readable<readonly ScheduledMessage[]> {
    return this.#items;
  }
  get isBusy(): Readable<boolean> {
    return this.#isBusy;
  }

  /** Keeps the list current until undone. Asks at once, since another device may have changed it. */
  follow(): () => void {
    this.#followers += 1;
    void this.loadScheduled();
    return () => {
      this.#followers -= 1;
      if (this.#followers === 0) this.#stopWaiting();
    };
  }

  /** After a failure the shown list stays. */
  async loadScheduled(): Promise<void> {
    const changes = this.#changes;
    const loaded = await api.listScheduled(this.chatId).catch(() => null);
    if (changes !== this.#changes) return this.loadScheduled();
    if (loaded) this.#items.set(sorted(loaded));
    this.#plan();
  }

  add(text: Omit<ScheduledText, "chat">): Promise<boolean> {
    return this.#change(async () => {
      const schedule = (client_id: string) => api.scheduleMessage({ ...text, chat: this.chatId, client_id });
      this.#keep(await this.#repeat(JSON.stringify(text), schedule));
    });
  }

  move(id: string, sendAt: Date): Promise<boolean> {
    return this.#change(async () => this.#keep(await api.rescheduleMessage(id, sendAt.toISOString())));
  }

  remove(id: string): Promise<boolean> {
    return this.#change(async () => {
      await api.deleteScheduled(id);
      this.#drop(id);
    });
  }

  sendNow(id: string): Promise<boolean> {
    return this.#change(async () => {
      await api.sendScheduledNow(id);
      this.#drop(id);
      void loaderOf(this.chatId).syncNewMessages();
    });
  }

  async #change(act: () => Promise<void>): Promise<boolean> {
    if (this.#isBusy.get()) return false;
    this.#isBusy.set(true);
    try {
      await act();
      return true;
    } catch (error) {
      // the change may have been made with only its answer lost, or the message has gone out by itself
      void this.loadScheduled();
      throw error;
    } finally {
      this.#isBusy.set(false);
    }
  }

  #keep(reply: Partial<ScheduledMessage>): void {
    const { id, send_at } = reply;
    this.#changes += 1;
    if (!id || !send_at) {
      void this.loadScheduled(); // the change was made, but the reply doesn't say which message it made
      return;
    }
    const others = this.#items.get().filter((item) => item.id !== id);
    this.#items.set(sorted([...others, { content: "", ...reply, id, send_at }]));
    this.#plan();
  }

  #drop(id: string): void {
    this.#changes += 1;
    this.#items.set((items) => items.filter((item) => item.id !== id));
    this.#plan();
  }

  /** Plans the next look. After every look anew: an overdue message is asked for until it has gone out. */
  #plan(): void {
    this.#stopWaiting();
    const wait = this.#followers > 0 ? nextLookMs(this.#items.get(), Date.now()) : null;
    if (wait !== null) this.#stopWaiting = after(wait, () => void this.loadScheduled());
  }
}
