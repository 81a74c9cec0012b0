import { after } from "@/platform/cleanup";
import { pageId } from "@/platform/last-run";
import { dropLetter, type StoredLetter, storeLetters, updateLetter } from "@/server/cache";
import { ApiError, isRefusedForGood, unlessAborted } from "@/server/http";
import { beforeLeaving } from "@/server/session";
import { serverTime } from "./clock";
import { askBeforeClosing } from "./closing";
import { gate } from "./gate";
import { dropNotes, noteLetters } from "./notes";
import { nextChance, pace } from "./pace";
import type { Carrier, Letter, LetterState, NewLetter, Outgoing } from "./types";

/** The server itself stumbled over a letter, and may do so each time. */
const isStumble = (error: unknown): boolean => error instanceof ApiError && error.status === 500;
/** Such a letter may not hold up those behind it for ever. */
const MOST_STUMBLES = 5;

interface Held<Body> extends Letter<Body> {
  body: Body;
  triedAt: string | null;
  at: number;
  state: LetterState;
  /** What another page has left waits until the screen knows it. */
  isKnown: boolean;
  /** Whether it could be written down; later changes stand in line behind that. */
  isStored: Promise<boolean>;
  /** Ends what runs for it. */
  end: AbortController;
}

/** A disk that doesn't answer may not keep what people wrote. */
const LONGEST_NOTE_MS = 1000;

const pause = (ms: number): Promise<void> => new Promise((resolve) => void after(ms, resolve));

const STORE_AGAIN_MS = 5000;

const STORED = Promise.resolve(true);
const NOT_STORED = Promise.resolve(false);

let lastAt = 0;

/** Later than all before, also within one millisecond. */
function nextAt(): number {
  lastAt = Math.max(Date.now(), lastAt + 1);
  return lastAt;
}

/** The letters of one kind; those that stand in one line go out one after another. */
export class Queue<Body> implements Outgoing<Body> {
  /** As they were written. */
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
    // by now the first one is on its way, and what is stored says so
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

  /** Takes over what another page has left. */
  async inherit(stored: ReadonlyArray<{ letter: StoredLetter; files: readonly File[] }>): Promise<void> {
    const lacksFiles = ({ letter, files }: (typeof stored)[number]) => letter.size > 0 && files.length === 0;
    // the newest first: each one's words go above those that are there
    for (const { letter } of stored.filter(lacksFiles).reverse()) {
      this.carrier.returnWords?.({ ...letter, body: letter.body as Body, files: [] });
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
    if (wanted.length > 0) await this.carrier.restored(wanted);
    for (const letter of wanted) letter.isKnown = true;
    for (const letter of wanted) {
      if (letter.state === "takenBack") void this.#takeBack(letter);
      else this.#go(letter.line);
    }
  }

  #find = (ids: readonly string[]): Array<Held<Body>> => ids.flatMap((id) => this.#letters.get(id) ?? []);

  /** Sends what stands first in a line, and then the others. */
  #go(line: string): void {
    if (this.#busy.has(line)) return;
    const waiting = [...this.#letters.values()].filter(
      (each) => each.line === line && each.state === "waiting",
    );
    if (waiting.length === 0 || !gate.get()) return;
    const next = waiting.reduce((first, each) => (each.at < first.at ? each : first));
    // those behind it wait, too
    if (!next.isKnown) return;
    this.#busy.add(line);
    void this.#deliver(next).finally(() => {
      this.#busy.delete(line);
      this.#go(line);
    });
  }

  /** Tries until the server has it, says no, or nobody wants it any more. */
  async #deliver(letter: Held<Body>): Promise<void> {
    const { signal } = letter.end;
    let stumbles = 0;
    for (let failures = 0; !signal.aborted; await nextChance(failures, signal)) {
      try {
        // also after a stumble: whether the server is well otherwise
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
    // over what its author has changed meanwhile
    if (news) letter.body = { ...letter.body, ...news };
    if (news || letter.triedAt === null) {
      letter.triedAt ??= serverTime();
      const storing = this.#update(letter);
      // else the next page would send it again without a question; what goes at once is written down as such
      if (storing && letter.isStored !== NOT_STORED)
        await unlessAborted(Promise.race([storing, pause(LONGEST_NOTE_MS)]), signal);
    }
    // the next page can't tell whether it has arrived, and would give its words back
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
          this.#drop(letter); // it is gone already, or can't be taken back any more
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
    // an empty one counts, too: it is only the name of something on the server
    const size = files.reduce((sum, file) => sum + Math.max(file.size, 1), 0);
    return { id, kind: this.kind, line, at, body, triedAt, state, page: pageId, size };
  };

  #here = (letters: ReadonlyArray<Held<Body>>): Array<Held<Body>> =>
    letters.filter((letter) => this.#letters.get(letter.id) === letter);

  #store(added: ReadonlyArray<Held<Body>>): void {
    const texts = added.filter(({ files }) => files.length === 0);
    // beside files there may be words, which need no database
    const hasWords = ({ files, triedAt }: Held<Body>) =>
      files.length === 0 || (this.carrier.returnWords && triedAt === null);
    const { isKept, drop } = noteLetters(added.filter(hasWords).map(this.#storedOf));
    const storing = this.#write(added, isKept && texts.length === added.length);
    for (const letter of added) {
      letter.isStored = storing;
      // a note stands for a text already, nothing for a file
      if (letter.files.length > 0) askBeforeClosing(letter.id, true);
    }
    void storing.then((isStored) => {
      if (isStored) drop();
      const here = this.#here(added);
      for (const { id } of here) askBeforeClosing(id, !isStored);
      // others may make room, and a busy disk may answer
      if (!isStored && here.length > 0) after(STORE_AGAIN_MS, () => this.#storeAgain(here));
    });
  }

  /** Most texts have arrived before the database need hear of them. */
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

  /** Null when nobody need wait for the database: a note says the same. */
  #update(letter: Held<Body>): Promise<void> | null {
    // a note of what is gone would bring it back with the next page
    if (this.#letters.get(letter.id) !== letter) return null;
    const isText = letter.isStored !== NOT_STORED && letter.files.length === 0;
    const { isKept, drop } = noteLetters(isText ? [this.#storedOf(letter)] : []);
    const store = async () => {
      const isStored = await letter.isStored;
      if (!isStored || this.#letters.get(letter.id) !== letter) return;
      if (await updateLetter(this.#storedOf(letter))) drop();
    };
    const storing = store();
    return isKept ? null : storing;
  }
}
