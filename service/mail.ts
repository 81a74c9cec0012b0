import { randomInt, timingSafeEqual } from "node:crypto";
import type { Collection, Store } from "./store";

const CODE_LIFE_MS = 15 * 60_000;
const WRONG_TRIES = 5;
/** Letters to one account: generous, but a stuck button must not send a hundred. */
const LETTERS_PER_MINUTE = 5;

export type CodePurpose = "bind" | "reset";

interface SentCode {
  /** "<user id>/<purpose>": one live code each. */
  id: string;
  code: string;
  address: string;
  expires: number;
  triesLeft: number;
}

/** Plays the letters that the real service sends: codes are printed, and kept for whoever tests. */
export class Mailbox {
  readonly #codes: Collection<SentCode>;
  readonly #sentAt = new Map<string, number[]>();
  readonly #lastCode = new Map<string, string>();

  constructor(
    store: Store,
    private readonly print: (line: string) => void,
  ) {
    this.#codes = store.collection("codes");
  }

  /** False when it was asked for too often. */
  sendCode(userId: string, purpose: CodePurpose, address: string): boolean {
    const id = `${userId}/${purpose}`;
    const recent = (this.#sentAt.get(id) ?? []).filter((at) => at > Date.now() - 60_000);
    if (recent.length >= LETTERS_PER_MINUTE) return false;
    this.#sentAt.set(id, [...recent, Date.now()]);
    const code = String(randomInt(1_000_000)).padStart(6, "0");
    this.#codes.put({ id, code, address, expires: Date.now() + CODE_LIFE_MS, triesLeft: WRONG_TRIES });
    this.#lastCode.set(address.toLowerCase(), code);
    this.print(`Code for ${address}: ${code}`);
    return true;
  }

  /** The address that the code went to, when it is right; the code is spent then. */
  useCode(userId: string, purpose: CodePurpose, code: string): string | null {
    const id = `${userId}/${purpose}`;
    const sent = this.#codes.get(id);
    if (!sent || sent.expires < Date.now()) return null;
    if (isSame(sent.code, code)) {
      this.#codes.remove(id);
      return sent.address;
    }
    if (sent.triesLeft <= 1) this.#codes.remove(id);
    else this.#codes.patch(id, { triesLeft: sent.triesLeft - 1 });
    return null;
  }

  lastCode(address: string): string | null {
    return this.#lastCode.get(address.toLowerCase()) ?? null;
  }

  removeUser(userId: string): void {
    this.#codes.removeWhere(({ id }) => id.startsWith(`${userId}/`));
  }

  /** Forgets how often letters went out. */
  reset(): void {
    this.#sentAt.clear();
    this.#lastCode.clear();
  }
}

function isSame(a: string, b: string): boolean {
  const [left, right] = [Buffer.from(a), Buffer.from(b)];
  return left.length === right.length && timingSafeEqual(left, right);
}
