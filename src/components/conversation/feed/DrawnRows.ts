import { rowId } from "@/components/conversation/row";
import { isHeldAtEnd, listToDraw, type WindowState } from "@/components/conversation/state";
import { createStore } from "@/platform/store";
import { authorOf, type Row, type RowList } from "@/stores/conversation";
import { type Block, blockRows, isSame } from "./blocks";
import { firstScreen } from "./first-screen";
import {
  growWindow,
  keepWindow,
  NEWEST_ROW,
  NEWEST_ROWS,
  type RowWindow,
  sliceOf,
  windowAround,
} from "./row-window";
import { type FeedRow, type Folded, foldNext, foldRows, placeRows } from "./rows";

type People = ReadonlySet<string>;

/** The piece of a chat's feed that is on the page, derived from the chat's messages whenever they change. */
export class DrawnRows {
  /** Rises when other rows shall be drawn although no message has changed. */
  readonly #wishes = createStore(0);
  #window: RowWindow = NEWEST_ROWS;
  #folded: readonly Folded[] = [];
  #rows: readonly FeedRow[] = [];
  #blocks: readonly Block[] = [];
  #blocksFrom: readonly FeedRow[] = [];
  #blocked: People = new Set();
  /** What the rows were made from: while these stay the same, nothing is computed again. */
  #foldedFrom: { list: RowList | null; leftOut: readonly unknown[] } = { list: null, leftOut: [] };
  #drawnFrom: readonly unknown[] = [];

  constructor(
    private readonly state: WindowState,
    private isSeen: boolean,
  ) {}

  subscribe = (listener: () => void): (() => void) => {
    const { conversation, view } = this.state;
    const sources = [listToDraw(conversation), conversation.hidden, view, this.#wishes];
    const stops = sources.map((source) => source.subscribe(listener));
    return () => {
      for (const stop of stops) stop();
    };
  };

  /** The drawn rows, without blocked people's; the same array while nothing changes. */
  read = (blocked: People = this.#blocked): readonly FeedRow[] => {
    this.#blocked = blocked;
    this.#fold();
    // resets the window of drawn rows: the old one would jump
    if (this.#window.below > 0 && isHeldAtEnd(this.state.view.get())) this.#window = NEWEST_ROWS;
    const list = this.state.conversation.list.get();
    const { unreadMarkId } = this.state.view.get();
    const sources = [this.#folded, this.#window, list, unreadMarkId];
    if (isSame(sources, this.#drawnFrom)) return this.#rows;
    this.#drawnFrom = sources;
    const drawn = this.#folded.slice(...sliceOf(this.#folded.length, this.#window));
    this.#rows = list ? placeRows(drawn, list, unreadMarkId, this.#rows) : [];
    return this.#rows;
  };

  /** The drawn rows in blocks, as they stand on the page. */
  blocks = (blocked?: People): readonly Block[] => {
    const rows = this.read(blocked);
    if (rows !== this.#blocksFrom) this.#blocks = blockRows(rows, this.#blocks);
    this.#blocksFrom = rows;
    return this.#blocks;
  };

  /** How many rows stand above the drawn ones, and below them. */
  rest(): { above: number; below: number } {
    this.read();
    const [from, to] = sliceOf(this.#folded.length, this.#window);
    return { above: from, below: this.#folded.length - to };
  }

  /** A feed that is seen gets a whole screenful; a hidden one may have fewer rows. */
  see(isSeen: boolean): void {
    this.isSeen = isSeen;
    const missing = this.#missing();
    if (isSeen && missing > 0) this.grow(missing, 0);
  }

  /** How many rows a hidden feed still lacks for a screenful; null while it is seen. */
  unseenRest(): number | null {
    return this.isSeen ? null : this.#missing();
  }

  #missing(): number {
    this.read();
    const list = this.state.conversation.list.get();
    if (!list) return 0;
    return Math.max(0, firstScreen(this.#folded, list, innerHeight).rowWindow - this.#window.rowWindow);
  }

  /** The key of the row that draws a message: an album's first. */
  rowOf(key: string): string | null {
    this.read();
    return this.#folded.find((keys) => keys.includes(key))?.[0] ?? null;
  }

  elementOf(row: string): HTMLElement | null {
    const held = this.state.conversation.list.get()?.byKey.get(row);
    return held ? document.getElementById(rowId(held)) : null;
  }

  #isDrawn = (row: string): boolean => this.read().some(({ keys }) => keys[0] === row);

  /** Draws a row with enough around it to stand anywhere on the screen; what is drawn beside it stays. */
  showAround(row: string): void {
    this.read();
    const at = this.#folded.findIndex(([first]) => first === row);
    if (at < 0) return;
    const wanted = windowAround(at, this.#folded.length);
    const { rowWindow, below } = this.#window;
    this.#show(
      this.#isDrawn(row)
        ? { rowWindow: Math.max(rowWindow, wanted.rowWindow), below: Math.min(below, wanted.below) }
        : wanted,
    );
  }

  grow(above: number, below: number): void {
    this.read();
    this.#show(growWindow(this.#window, this.#folded.length, above, below));
  }

  #show(next: RowWindow): void {
    this.#window = next;
    this.#wishes.set((count) => count + 1);
  }

  #fold(): void {
    const { list, hidden } = this.state.conversation;
    const [held, leftOut] = [list.get(), [hidden.get(), this.#blocked]];
    const before = this.#foldedFrom;
    const isSameLeftOut = isSame(leftOut, before.leftOut);
    if (held === before.list && isSameLeftOut) return;
    this.#foldedFrom = { list: held, leftOut };
    const isLeftOut = (row: Row) => hidden.get().has(row._key) || this.#blocked.has(authorOf(row) ?? "");
    const folded = !held
      ? []
      : before.list && isSameLeftOut
        ? foldNext(this.#folded, before.list, held, isLeftOut)
        : foldRows(held, isLeftOut);
    if (folded === this.#folded) return;
    const isFirst = this.#folded.length === 0 && held !== null;
    this.#window = isFirst
      ? this.isSeen
        ? firstScreen(folded, held, innerHeight)
        : NEWEST_ROW
      : keepWindow(this.#window, this.#folded, folded, isHeldAtEnd(this.state.view.get()));
    this.#folded = folded;
  }
}
