import { after } from "@/platform/cleanup";
import { pageId } from "@/platform/last-run";
import { appLog, describeLogValue } from "@/platform/log";
import { dropLetter, type StoredLetter, storeLetters, updateLetter } from "@/server/cache";
import { ApiError, isRefusedForGood, unlessAborted } from "@/server/http";
import { beforeLeaving } from "@/server/session";
import { serverTime } from "./clock";
import { askBeforeClosing } from "./closing";
import { gate } from "./gate";
import { dropNotes, noteLetters } from "./notes";
import { nextChance, pace } from "./pace";
import type { Carrier, Letter, LetterState, NewLetter, Outgoing } from "./types";

/** The server failed on a letter, and may do so each time. */
const isStumble = (error: unknown): boolean => error instanceof ApiError && error.status === 500;
/** Then the letter counts as refused: it would hold up those behind it for ever. */
const MOST_STUMBLES = 5;

interface Held<Body> extends Letter<Body> {
  body: Body;
  triedAt: string | null;
  at: number;
  state: LetterState;
  /** False for an inherited letter until `restored` has shown it: its carrier can't post it before. */
  isKnown: boolean;
  /** Whether the database has it. Changes and removal wait for this, or the first write would undo them. */
  isStored: Promise<boolean>;
  /** Aborts its upload, its request or the pause before its next try. */
  end: AbortController;
}

/** A letter waits no longer for the database before it is posted: the disk may not answer at all. */
const LONGEST_NOTE_MS = 1000;

const pause = (ms: number): Promise<void> => new Promise((resolve) => void after(ms, resolve));

const STORE_AGAIN_MS = 5000;

const STORED = Promise.resolve(true);
const NOT_STORED = Promise.resolve(false);

let lastAt = 0;

/** Letters are sent in the order of `at`, so two written within one millisecond need different times. */
function nextAt(): number {
  lastAt = Math.max(Date.now(), lastAt + 1);
  return lastAt;
}

/** The letters of one kind; those that stand in one line go out one after another. */
export class Queue<Body> implements Outgoing<Body> {
  readonly #letters = new Map<string, Held<Body>>();
  readonly #busy = new Set<string>();

  constructor(
    private readonly kind: string,
    private readonly carrier: Carrier<Body>,
  ) {
    gate.subscribe(() => {
      for (const line of new Set([...this.#letters.values()].map((letter) => letter.line))) this.#go(line);
    });
    beforeLeaving(() => {
      for (const { id, end } of this.#letters.values()) {
        end.abort();
        askBeforeClosing(id, false);
      }
      this.#letters.clear();
    });
  }

  send = (letters: ReadonlyArray<NewLetter<Body>>, { isKept = true, isHeld = false } = {}): void => {
    const added = letters.map((letter): Held<Body> => {
      const end = new AbortController();
      const state: LetterState = isHeld ? "refused" : "waiting";
      const rest = {
        triedAt: null,
        at: nextAt(),
        state,
        isKnown: true,
        isStored: NOT_STORED,
        end,
      };
      return { files: [], ...letter, ...rest };
    });
    for (const letter of added) this.#letters.set(letter.id, letter);
    for (const { line } of added) this.#go(line);
    // after `#go`, which sets `triedAt`: stored without it, a letter would be sent again by the next page
    if (isKept) this.#store(added);
    else for (const { id } of added) askBeforeClosing(id, true);
  };

  retry = (ids: readonly string[]): void => {
    for (const letter of this.#find(ids)) {
      if (letter.state !== "refused" && letter.state !== "stopped") continue;
      letter.end = new AbortController();
      this.#enter(letter, "waiting");
      this.#go(letter.line);
    }
  };

  stop = (ids: readonly string[]): void => {
    for (const letter of this.#find(ids)) {
      if (letter.state !== "waiting") continue;
      this.#enter(letter, "stopped");
      letter.end.abort();
    }
  };

  change = (id: string, change: (body: Body) => Body): boolean => {
    const letter = this.#letters.get(id);
    if (!letter || letter.state === "takenBack") return false;
    letter.body = change(letter.body);
    void this.#update(letter);
    return true;
  };

  remove = (ids: readonly string[]): void => {
    for (const letter of this.#find(ids)) {
      if (letter.state === "takenBack") continue;
      letter.end.abort();
      const mayHaveArrived = letter.triedAt !== null && letter.state !== "refused";
      if (!mayHaveArrived || !this.carrier.takeBack) {
        this.#drop(letter);
        continue;
      }
      letter.end = new AbortController();
      this.#enter(letter, "takenBack");
      void this.#takeBack(letter);
    }
  };

  arrived = (id: string): void => {
    const letter = this.#letters.get(id);
    if (!letter || letter.state === "takenBack") return;
    this.#drop(letter);
    letter.end.abort();
  };

  letterOf = (id: string): Letter<Body> | undefined => this.#letters.get(id);

  /** Takes over the letters of a page that has ended. */
  async inherit(stored: ReadonlyArray<{ letter: StoredLetter; files: readonly File[] }>): Promise<void> {
    const lacksFiles = ({ letter, files }: (typeof stored)[number]) => letter.size > 0 && files.length === 0;
    // the newest first: each text is put above the draft, so the oldest ends at the top
    for (const { letter } of stored.filter(lacksFiles).reverse()) {
      this.carrier.returnWords?.({ ...letter, body: letter.body as Body, files: [] });
      askBeforeClosing(letter.id, false);
      dropNotes([letter.id]);
      void dropLetter(letter.id);
    }
    const whole = stored.filter((each) => !lacksFiles(each));
    const letters = whole.map(({ letter: { id, line, at, triedAt, state, body }, files }): Held<Body> => {
      const rest = {
        at,
        triedAt,
        state,
        files,
        isKnown: false,
        isStored: STORED,
        end: new AbortController(),
      };
      return { id, line, body: body as Body, ...rest };
    });
    const isLost = ({ state }: Held<Body>) => state === "takenBack" && !this.carrier.takeBack;
    for (const letter of letters) this.#letters.set(letter.id, letter);
    for (const letter of letters.filter(isLost)) this.#drop(letter);
    const wanted = letters.filter((letter) => !isLost(letter));
    const isShown = wanted.length === 0 || (await this.#restore(wanted));
    for (const letter of wanted) {
      letter.isKnown = true;
      // stored as it was, for the next page to try again: newer letters of the line needn't wait for that
      if (!isShown && letter.state === "waiting") letter.state = "stopped";
    }
    for (const letter of wanted) {
      if (letter.state !== "takenBack") this.#go(letter.line);
      else if (isShown) void this.#takeBack(letter);
    }
  }

  async #restore(letters: ReadonlyArray<Held<Body>>): Promise<boolean> {
    try {
      await this.carrier.restored(letters);
      return true;
    } catch (error) {
      appLog.error(`letters: ${this.kind} not restored: ${describeLogValue(error)}`);
      return false;
    }
  }

  #find = (ids: readonly string[]): Array<Held<Body>> => ids.flatMap((id) => this.#letters.get(id) ?? []);

  /** Sends the oldest waiting letter of a line, and then the others. */
  #go(line: string): void {
    if (this.#busy.has(line)) return;
    const waiting = [...this.#letters.values()].filter(
      (each) => each.line === line && each.state === "waiting",
    );
    if (waiting.length === 0 || !gate.get()) return;
    const next = waiting.reduce((first, each) => (each.at < first.at ? each : first));
    // newer letters of the line wait, too: they would overtake it
    if (!next.isKnown) return;
    this.#busy.add(line);
    void this.#deliver(next).finally(() => {
      this.#busy.delete(line);
      this.#go(line);
    });
  }

  /** Tries until the server has the letter or refuses it, or its author stops or removes it. */
  async #deliver(letter: Held<Body>): Promise<void> {
    const { signal } = letter.end;
    let stumbles = 0;
    for (let failures = 0; !signal.aborted; await nextChance(failures, signal)) {
      try {
        // also after a stumble: while this fails, too, the fault isn't the letter's, and it isn't refused
        const isAsked = letter.triedAt !== null || stumbles > 0;
        if (isAsked && (await unlessAborted(this.carrier.hasArrived(letter), signal))) {
          this.#drop(letter);
          return;
        }
        if (stumbles >= MOST_STUMBLES) {
          this.#refuse(letter, new Error(""));
          return;
        }
        await this.#try(letter, signal);
        this.#drop(letter);
        return;
      } catch (error) {
        if (signal.aborted) return;
        if (isRefusedForGood(error)) {
          this.#refuse(letter, error);
          return;
        }
        failures += 1;
        if (isStumble(error)) stumbles += 1;
      }
    }
  }

  async #try(letter: Held<Body>, signal: AbortSignal): Promise<void> {
    const preparing = this.carrier.prepare?.(letter, signal);
    const news = preparing && (await unlessAborted(preparing, signal));
    // the body is read anew: its author may have changed it during the upload
    if (news) letter.body = { ...letter.body, ...news };
    if (news || letter.triedAt === null) {
      letter.triedAt ??= serverTime();
      const storing = this.#update(letter);
      // stored first, or the next page would post it again without `hasArrived`; `send` itself stores what goes at once
      if (storing && letter.isStored !== NOT_STORED)
        await unlessAborted(Promise.race([storing, pause(LONGEST_NOTE_MS)]), signal);
    }
    // from a note the next page would take it for unsent, and put its words back into the draft
    if (letter.files.length > 0) dropNotes([letter.id]);
    await unlessAborted(this.carrier.post(letter, signal), signal);
  }

  #refuse(letter: Held<Body>, error: unknown): void {
    this.#enter(letter, "refused");
    this.carrier.refused(letter, error);
  }

  async #takeBack(letter: Held<Body>): Promise<void> {
    const { signal } = letter.end;
    const startedAt = Date.now();
    for (let failures = 0; !signal.aborted; await nextChance(failures, signal)) {
      try {
        const isLate = Date.now() - startedAt >= pace.lateArrival;
        if (await this.carrier.hasArrived(letter)) await this.carrier.takeBack?.(letter);
        else if (!isLate) {
          failures = 2;
          continue;
        }
        this.#drop(letter);
        return;
      } catch (error) {
        if (isRefusedForGood(error)) {
          this.#drop(letter); // the message is gone already, or can't be deleted any more
          return;
        }
        failures += 1;
      }
    }
  }

  #enter(letter: Held<Body>, state: LetterState): void {
    letter.state = state;
    void this.#update(letter);
  }

  #drop(letter: Held<Body>): void {
    if (this.#letters.get(letter.id) !== letter) return;
    this.#letters.delete(letter.id);
    askBeforeClosing(letter.id, false);
    dropNotes([letter.id]);
    this.carrier.ended?.(letter);
    void letter.isStored.then((isStored) => {
      if (isStored) void dropLetter(letter.id);
    });
  }

  #storedOf = ({ id, line, at, body, triedAt, state, files }: Held<Body>): StoredLetter => {
    // an empty file stands for one that the server has already; size 0 would say that there are no files
    const size = files.reduce((sum, file) => sum + Math.max(file.size, 1), 0);
    return { id, kind: this.kind, line, at, body, triedAt, state, page: pageId, size };
  };

  #here = (letters: ReadonlyArray<Held<Body>>): Array<Held<Body>> =>
    letters.filter((letter) => this.#letters.get(letter.id) === letter);

  #store(added: ReadonlyArray<Held<Body>>): void {
    const texts = added.filter(({ files }) => files.length === 0);
    // a note can't hold files, but the words beside them: `returnWords` saves those if the page ends
    const hasWords = ({ files, triedAt }: Held<Body>) =>
      files.length === 0 || (this.carrier.returnWords && triedAt === null);
    const { isKept, drop } = noteLetters(added.filter(hasWords).map(this.#storedOf));
    const storing = this.#write(added, isKept && texts.length === added.length);
    for (const letter of added) {
      letter.isStored = storing;
      // a text is in its note already; files are only in memory until the database has them
      if (letter.files.length > 0) askBeforeClosing(letter.id, true);
    }
    void storing.then((isStored) => {
      if (isStored) drop();
      const here = this.#here(added);
      for (const { id } of here) askBeforeClosing(id, !isStored);
      // by then sent letters may have made room, or a busy disk answers
      if (!isStored && here.length > 0) after(STORE_AGAIN_MS, () => this.#storeAgain(here));
    });
  }

  /** Letters that are noted wait a little: most have arrived by then, and need no write to the database. */
  async #write(added: ReadonlyArray<Held<Body>>, isNoted: boolean): Promise<boolean> {
    if (isNoted) await pause(pace.storing);
    const here = this.#here(added);
    return (
      here.length > 0 &&
      storeLetters(here.map((letter) => ({ letter: this.#storedOf(letter), files: letter.files })))
    );
  }

  #storeAgain(added: ReadonlyArray<Held<Body>>): void {
    const here = this.#here(added);
    if (here.length > 0) this.#store(here);
  }

  /** Null when a note holds the change already: then the post needn't wait for the database. */
  #update(letter: Held<Body>): Promise<void> | null {
    // a note of a letter that has ended would make the next page send it again
    if (this.#letters.get(letter.id) !== letter) return null;
    const isText = letter.isStored !== NOT_STORED && letter.files.length === 0;
    const { isKept, drop } = noteLetters(isText ? [this.#storedOf(letter)] : []);
    const store = async () => {
      const isStored = await letter.isStored;
      if (!isStored || this.#letters.get(letter.id) !== letter) return;
      if (!(await updateLetter(this.#storedOf(letter)))) return;
      drop();
      askBeforeClosing(letter.id, false);
    };
    const storing = store();
    return isKept ? null : storing;
  }
}
