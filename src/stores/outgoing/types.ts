/** One thing that somebody wrote and the server may not have yet: a message, a post, a comment. */
export interface Letter<Body> {
  /** Its `client_id`, the same in every try. */
  readonly id: string;
  /** Letters of the same line are sent one after another, in the order in which they were written. */
  readonly line: string;
  /** Small, and plain JSON: notes store it as text. A `blob:` address in it would be dead on the next page. */
  readonly body: Body;
  /** Stored once, apart from the body: that changes often, and films are large. */
  readonly files: readonly File[];
  /** When it was first posted, by the server's clock; null: it can't have arrived. */
  readonly triedAt: string | null;
}

export type NewLetter<Body> = Pick<Letter<Body>, "id" | "line" | "body"> &
  Partial<Pick<Letter<Body>, "files">>;

export type LetterState =
  /** Is sent by itself when its turn comes. */
  | "waiting"
  /** Refused by the server, or sent with `isHeld`: goes no further until `retry`. */
  | "refused"
  /** Stopped by its author: goes no further until `retry`. */
  | "stopped"
  /** Removed by its author, but it may have arrived: then it is deleted on the server. */
  | "takenBack";

/** One that is `takenBack` comes only to carriers with `takeBack`, and isn't to be shown. */
export type RestoredLetter<Body> = Letter<Body> & { readonly state: LetterState };

/** How the letters of one kind are posted, and shown meanwhile. */
export interface Carrier<Body> {
  /** Uploads what the letter needs; later tries find the result in the body. Null when there is nothing to do. */
  prepare?(letter: Letter<Body>, signal: AbortSignal): Promise<Partial<Body>> | null;
  /** Resolves when the server has it. Fails with the request's own error, which decides whether it is tried again. */
  post(letter: Letter<Body>, signal: AbortSignal): Promise<void>;
  /** Asked before a letter that may have arrived is posted again. Fails while the server can't be asked. */
  hasArrived(letter: Letter<Body>): Promise<boolean>;
  /** The server refused it. The letter is kept until `retry` or `remove`. */
  refused(letter: Letter<Body>, error: unknown): void;
  /**
   * Shows letters that an earlier page or a closed tab has left. Those that wait are sent once this resolves; when it
   * fails, the next page gets them again.
   */
  restored(letters: ReadonlyArray<RestoredLetter<Body>>): void | Promise<void>;
  /** Its page ended before the files were stored or posted: puts the words written with them back into the draft. */
  returnWords?(letter: Letter<Body>): void;
  /** Deletes it on the server: its author removed it here, but it has arrived. */
  takeBack?(letter: Letter<Body>): Promise<void>;
  /** It is no longer kept here: the server has it, or its author removed it. */
  ended?(letter: Letter<Body>): void;
}

/** Everything of one kind that is still to be sent. */
export interface Outgoing<Body> {
  /**
   * Begins at once unless earlier letters of the line are still to be sent. `isKept: false`: in memory only, no trace
   * on the device. `isHeld`: not before `retry`.
   */
  send(letters: ReadonlyArray<NewLetter<Body>>, options?: { isKept?: boolean; isHeld?: boolean }): void;
  /** What was refused or stopped goes out again. */
  retry(ids: readonly string[]): void;
  /** Goes no further until `retry`. */
  stop(ids: readonly string[]): void;
  /** Changes what the next try posts; false when there is no such letter any more. */
  change(id: string, change: (body: Body) => Body): boolean;
  /** For good. With `takeBack`, a letter that may have arrived is looked for and deleted on the server. */
  remove(ids: readonly string[]): void;
  /** A live event or a sync has brought it from the server: it isn't posted again. */
  arrived(id: string): void;
  letterOf(id: string): Letter<Body> | undefined;
}
