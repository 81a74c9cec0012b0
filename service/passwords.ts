/*
 * Turns a password into one storable string with scrypt and later checks a password against it.
 * Checking derives a key again with the salt and cost read from that string, so both must go
 * through the same derivation.
 */
import { randomBytes, scrypt, timingSafeEqual } from "node:crypto";

const KEY_BYTES = 32;

function derive(password: string, salt: Buffer, cost: number): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    // NFKC makes composed and decomposed spellings of the same characters yield one key.
    scrypt(password.normalize("NFKC"), salt, KEY_BYTES, { N: cost }, (error, key) =>
      error ? reject(error) : resolve(key),
    );
  });
}

/** "cost:salt:hash"; the cost stands in it, so that accounts outlive a change of the setting. */
export async function hashPassword(password: string, cost: number): Promise<string> {
  const salt = randomBytes(16);
  return [cost, salt.toString("hex"), (await derive(password, salt, cost)).toString("hex")].join(":");
}

export async function isPassword(password: string, stored: string): Promise<boolean> {
  const [cost = "", salt = "", hash = ""] = stored.split(":");
  const expected = Buffer.from(hash, "hex");
  const given = await derive(password, Buffer.from(salt, "hex"), Number(cost));
  // timingSafeEqual throws on buffers of unequal length, so the lengths are compared first.
  return expected.length === given.length && timingSafeEqual(expected, given);
}
