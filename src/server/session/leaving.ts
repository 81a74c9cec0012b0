import { after } from "@/platform/cleanup";
import { type ForceLogoutReason, raise } from "@/platform/events";
import { appLog } from "@/platform/log";
import { readStored, writeStored } from "@/platform/storage";
import { createStore } from "@/platform/store";
import { firstApi as api } from "@/server/api";
import {
  clearLetters,
  clearMessageCache,
  clearSessionCache,
  clearStoredImages,
  freezeCaches,
} from "@/server/cache";
import { removeTokens, replacingTokens } from "@/server/http";
import { loadSecretChats } from "@/server/secret";
import { clearAppCache } from "./cache-reset";
import { fetchFarewell, forgetWindow, keepFarewell } from "./farewell";
import { atMost, PATIENCE_MS } from "./waiting";

/** Stands while traces of an account that was left may still be on the device; says who ended the session. */
export const WIPE_KEY = "velk:leaving";

/** True from the first step of leaving on; the page is covered then. */
export const leaving = createStore(false);
export const isLeaving = (): boolean => leaving.get();

/** Stops all writing for the account, and keeps refused requests from ending the session a second time. */
function stopWriting(): void {
  leaving.set(true);
  freezeCaches();
  forgetWindow();
}

function startLeaving(endedBy: "user" | "server", farewell: string | null): void {
  stopWriting();
  writeStored(WIPE_KEY, endedBy, "device");
  keepFarewell(farewell);
}

/** The text of the toast that the last way out left for the sign-in page, given once. */
export const takeFarewell = (): string | null => (isLeaving() ? null : fetchFarewell()); // it is for the next page

const tasks = new Set<() => unknown>();

/** For what the account has under way outside the page, such as a phone's own uploads; gives the undo. */
export function beforeLeaving(task: () => unknown): () => void {
  tasks.add(task);
  return () => {
    tasks.delete(task);
  };
}

const lastWords = new Set<() => unknown>();

/** For requests that still need the session: they are sent before it ends. */
export const beforeSessionEnds = (say: () => unknown): void => void lastWords.add(say);

const sayLastWords = (): Promise<unknown> =>
  atMost(Promise.allSettled([...lastWords].map(async (say) => say())));

/** Forgets everything of the account; false when messages or keys may be left. */
async function wipe(): Promise<boolean> {
  clearSessionCache();
  const keys = loadSecretChats()
    .then((secretChats) => secretChats.wipeSecretKeys())
    .catch(() => false);
  const others = Promise.allSettled([...tasks].map(async (task) => task()));
  const stores = [clearMessageCache(), clearLetters(), clearStoredImages()];
  const outcomes = await atMost(Promise.all([keys, others, ...stores]));
  return outcomes?.every(Boolean) ?? false;
}

/** Wipes, and removes the mark only when nothing is left: until then other tabs and the next start go by it. */
async function wipeMarked(loggingOut?: Promise<unknown>): Promise<void> {
  const [isClean] = await Promise.all([wipe(), loggingOut]);
  if (isClean) writeStored(WIPE_KEY, null);
  else appLog.warn("leaving: something of the account is still there, the next start wipes again");
}

/**
 * The user leaves the account: ends the session, forgets everything and loads the sign-in page. The new page
 * empties every module's memory; none has to remember to do it.
 */
export async function signOut({ toast }: { toast?: string } = {}): Promise<void> {
  if (isLeaving()) return;
  startLeaving("user", toast ?? null);
  await sayLastWords();
  // `logout` removes the tokens unless the server keeps it waiting. Not again after the wipe: by then
  // somebody may have signed in from another tab.
  const loggingOut = atMost(api.logout()).then((done) => done ?? removeTokens());
  await wipeMarked(loggingOut);
  location.replace("/auth");
}

/** Deletes the account with everything in it, then leaves it; fails with the server's reason, and all is as it was. */
export function deleteAccount(password: string): Promise<void> {
  // once the account is gone other requests get a 401: they wait here, or would end the session as run out
  return replacingTokens(async () => {
    await api.deleteAccount(password);
    void signOut({ toast: "Аккаунт удалён" });
  });
}

/** The server ended the session: forgets everything of the account and starts the page anew. */
export async function forceLogout(reason: ForceLogoutReason = ""): Promise<void> {
  if (isLeaving()) return;
  // The user signs out in another tab, which wipes: a second wipe here could hit the account that signs in next.
  if (readStored(WIPE_KEY) === "user") return followOut();
  startLeaving("server", reason === "revoked" ? "Сеанс завершён с другого устройства" : "Войдите снова");
  // the server may still accept the old token for these
  void sayLastWords();
  removeTokens();
  await wipeMarked();
  await clearAppCache();
  raise("velk:force-logout", { reason });
}

/**
 * Who ended the session, while another tab leaves and hasn't removed the tokens yet: the page that this one loads then
 * would use them.
 */
let endedElsewhereBy: string | null = null;

/**
 * Another tab begins to leave the account. Its wipe may be over long before the server has ended the session: whatever
 * this tab wrote until then would stay on the device.
 */
export function beginFollowing(endedBy: string): void {
  if (isLeaving()) return;
  endedElsewhereBy = endedBy;
  stopWriting();
  // the other tab may have been closed on the way: the next page finishes its wipe
  after(3 * PATIENCE_MS, followOut);
}

/** Another tab leaves the account and wipes it: this one only has to go. */
export function followOut(): void {
  if (isLeaving() && !endedElsewhereBy) return;
  stopWriting();
  // people may look at this tab: the other one can't tell them
  if (endedElsewhereBy === "server") keepFarewell("Войдите снова");
  endedElsewhereBy = null;
  location.replace("/auth");
}

/** Repeats a wipe that an earlier run began and couldn't finish; before the first render and before a sign-in. */
export async function finishWipe(): Promise<void> {
  if (readStored(WIPE_KEY) === null) return;
  removeTokens();
  await wipe();
  // Once is enough: a mark that stayed would wipe the next account.
  writeStored(WIPE_KEY, null);
}
