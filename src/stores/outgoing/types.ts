/** One thing that somebody wrote and the server may not have yet: a message, a post, a comment. */
export interface Letter<Body> {
  /** Its `client_id`, the same in every try. */
  readonly id: string;
  /** What stands in one line goes out one after another, as it was written. */
  readonly line: string;
  /** Small, and anything that can be cloned. A `blob:` address in it would die with the page. */
  readonly body: Body;
  /** Written down once: the body changes often, and films are large. */
  readonly files: readonly File[];
  /** When the server was first given it, by the server's clock; null: it can't have arrived. */
  readonly triedAt: string | null;
}

export type NewLetter<Body> = Pick<Letter<Body>, "id" | "line" | "body"> &
  Partial<Pick<Letter<Body>, "files">>;

export type LetterState =
  /** Goes out by itself. */
  | "waiting"
  /** The server said no, or its author hasn't said yes. */
  | "refused"
  /** Its author said stop. */
  | "stopped"
  /** Its author doesn't want it any more, but it may have arrived. */
  | "takenBack";

/** One that was taken back comes only to those who know `takeBack`: it isn't shown, but looked for. */
export type RestoredLetter<Body> = Letter<Body> & { readonly state: LetterState };

/** How one kind goes out, and what is seen of it. */
export interface Carrier<Body> {
  /** Uploads what the letter needs; what it gives stands in the body from now on. Null when there is nothing to do. */
  prepare?(letter: Letter<Body>, signal: AbortSignal): Promise<Partial<Body>> | null;
  /** Resolves when the server has it. Fails with whatever the request failed with. */
  post(letter: Letter<Body>, signal: AbortSignal): Promise<void>;
  /** Asked before a letter that may have arrived goes out again. Fails while nobody can tell. */
  hasArrived(letter: Letter<Body>): Promise<boolean>;
  /** The server said no. It stays until `retry` or `remove`. */
  refused(letter: Letter<Body>, error: unknown): void;
  /** Left by an earlier page, or by a tab that was closed. What waits goes on by itself afterwards. */
  restored(letters: ReadonlyArray<RestoredLetter<Body>>): void | Promise<void>;
  /** Its page ended before the files were written down, and nothing had gone out: what was written with them is left. */
  returnWords?(letter: Letter<Body>): void;
  /** Its author took it back, and it had arrived all the same. */
  takeBack?(letter: Letter<Body>): Promise<void>;
  /** Nothing of it is left here: the server has it, or it was taken back. */
  ended?(letter: Letter<Body>): void;
}

/** Everything of one kind that is still to be sent. */
export interface Outgoing<Body> {
  /**
   * Begins at once where nothing stands before it. `isKept: false`: in memory only, no trace on the device.
   * `isHeld`: not before `retry`.
   */
  send(letters: ReadonlyArray<NewLetter<Body>>, options?: { isKept?: boolean; isHeld?: boolean }): void;
  /** What was refused or stopped goes out again. */
  retry(ids: readonly string[]): void;
  /** Goes no further until `retry`. */
  stop(ids: readonly string[]): void;
  /** What goes out from the next try on; false when there is no such letter any more. */
  change(id: string, change: (body: Body) => Body): boolean;
  /** For good. What may have arrived is looked for first, and taken back from the server. */
  remove(ids: readonly string[]): void;
  /** Somebody else saw it arrive: a live event, another sync. */
  arrived(id: string): void;
  letterOf(id: string): Letter<Body> | undefined;
}
