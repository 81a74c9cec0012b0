/** The page's own storage, failing soft: what can't be read is absent, what can't be written is dropped. */
export function readStored(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

/** Signing out removes the account's entries; those of the device stay for the next user. */
export type Owner = "account" | "device";

/**
 * Names of the account's entries. Stored, since most features that wrote them aren't loaded when the user signs out.
 */
const ACCOUNT_KEYS = "velk:account-keys";
const accountKeys = new Set<string>();
let isAccountClosed = false;

function put(key: string, text: string | null): void {
  try {
    if (text === null) localStorage.removeItem(key);
    else localStorage.setItem(key, text);
  } catch {
    // full or forbidden: the value holds until the page reloads
  }
}

function readAccountKeys(): Set<string> {
  const stored = readStoredJson(ACCOUNT_KEYS);
  return new Set([...(Array.isArray(stored) ? stored.map(String) : []), ...accountKeys]);
}

/** Null removes the entry. */
export function writeStored(key: string, text: null): void;
export function writeStored(key: string, text: string | null, owner: Owner): void;
export function writeStored(key: string, text: string | null, owner: Owner = "device"): void {
  const isAccounts = text !== null && owner === "account";
  if (isAccounts && isAccountClosed) return;
  // drops the names of entries that no longer exist, also those that other tabs have removed
  const isNew = isAccounts && !(accountKeys.has(key) && readStored(key) !== null);
  put(key, text);
  if (!isNew) return;
  accountKeys.add(key);
  const kept = [...readAccountKeys()].filter((name) => readStored(name) !== null);
  put(ACCOUNT_KEYS, JSON.stringify(kept));
}

/** The names of all entries that begin so. */
export function findStored(prefix: string): string[] {
  try {
    return Array.from(localStorage, (_, at) => localStorage.key(at) ?? "").filter((key) =>
      key.startsWith(prefix),
    );
  } catch {
    return [];
  }
}

/** Called when the user signs out: until the page loads anew nothing more is written for the account. */
export function closeAccountEntries(): void {
  isAccountClosed = true;
}

export const areAccountEntriesClosed = (): boolean => isAccountClosed;

/** Removes all that was written for the account, by this run, other tabs and earlier runs. */
export function removeAccountEntries(): void {
  for (const key of readAccountKeys()) put(key, null);
  accountKeys.clear();
  put(ACCOUNT_KEYS, null);
}

/** The stored JSON, unchecked; undefined when there is none or it doesn't parse. */
export function readStoredJson(key: string): unknown {
  try {
    return JSON.parse(readStored(key) ?? "");
  } catch {
    return undefined;
  }
}
