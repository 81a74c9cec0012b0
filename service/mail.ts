import { randomInt, timingSafeEqual } from "node:crypto";
import type { Collection, Store } from "./store";

const CODE_LIFE_MS = 15 * 60_000;
const WRONG_TRIES = 5;

type CodePurpose = "bind" | "reset";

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
  readonly #lastCodes = new Map<string, string>();

  constructor(
    store: Store,
    private readonly print: (line: string) => void,
  ) {
    this.#codes = store.collection("codes");
  }

  sendCode(userId: string, purpose: CodePurpose, address: string): void {
    const code = String(randomInt(1_000_000)).padStart(6, "0");
    this.#codes.put({
      id: `${userId}/${purpose}`,
      code,
      address,
      expires: Date.now() + CODE_LIFE_MS,
      triesLeft: WRONG_TRIES,
    });
    this.#lastCodes.set(address.toLowerCase(), code);
    this.print(`Code for ${address}: ${code}`);
  }

  /** The address that the code went to, when it is right; the code is spent then. */
  spendCode(userId: string, purpose: CodePurpose, code: string): string | null {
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

  /** The newest code that went to this address, spent or not. */
  lastCode(address: string): string | null {
    return this.#lastCodes.get(address.toLowerCase()) ?? null;
  }

  /** Forgets what was sent: codes of an earlier state must not pass for new ones. */
  forget(): void {
    this.#lastCodes.clear();
  }

  removeUser(userId: string): void {
    this.#codes.removeWhere(({ id }) => id.startsWith(`${userId}/`));
  }
}

function isSame(a: string, b: string): boolean {
  const [left, right] = [Buffer.from(a), Buffer.from(b)];
  return left.length === right.length && timingSafeEqual(left, right);
}
