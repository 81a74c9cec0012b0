import { Cleanup } from "@/platform/cleanup";
import { isAppFocused, onAppFocusChange } from "@/server/socket";
import { openChat } from "@/stores/chats";

const TAB = "velk-tab";
const WATCHED = "velk-watched:";
const TOLD = "velk-told:";
/** How much later a background tab may hear of a message: until then it must find that another has told. */
const LATEST_MS = 10_000;
/** One answer about the other tabs serves for this long: asking anew for each message would take too long. */
const SAME_MOMENT_MS = 250;

/** The lock names held in all tabs of the browser, and when they were asked for. */
let held = { at: Number.NEGATIVE_INFINITY, names: Promise.resolve<readonly string[]>([]) };
/** Whether this tab's own name is among them yet. */
let isCounted = false;

async function askForNames(): Promise<readonly string[]> {
  const snapshot = await navigator.locks.query().catch((): LockManagerSnapshot => ({}));
  return (snapshot.held ?? []).map(({ name = "" }) => name);
}

function heldNames(): Promise<readonly string[]> {
  const now = performance.now();
  if (now - held.at > SAME_MOMENT_MS) held = { at: now, names: askForNames() };
  return held.names;
}

/** Holds a name that all tabs of the browser see, until undone or the page ends. */
function holdName(name: string, onHeld = () => {}): () => void {
  let release = () => {};
  const end = new Promise<void>((resolve) => {
    release = resolve;
  });
  const hold = () => {
    onHeld();
    return end;
  };
  void navigator.locks?.request(name, { mode: "shared" }, hold).catch(() => {});
  return release;
}

/** Tells the other tabs that this one exists, and which chat somebody looks at in it, until undone. */
export function showTab(): () => void {
  let watchedId: string | undefined;
  let release = () => {};
  const follow = () => {
    const id = isAppFocused() ? openChat.get()?.id : undefined;
    if (id === watchedId) return;
    watchedId = id;
    release();
    release = id ? holdName(WATCHED + id) : () => {};
  };
  const cleanup = new Cleanup();
  const count = () => {
    isCounted = true;
    held.at = Number.NEGATIVE_INFINITY;
  };
  cleanup.add(holdName(TAB, count));
  cleanup.add(() => {
    isCounted = false;
  });
  cleanup.add(() => release());
  cleanup.add(openChat.subscribe(follow));
  cleanup.add(onAppFocusChange(follow));
  follow();
  return () => cleanup.run();
}

/** Every tab hears of every message: only the first one notifies the user, and none while a tab shows the chat. */
export async function isOursToTell(messageId: string, chatId: string | null): Promise<boolean> {
  const { locks } = navigator;
  if (!locks) return true;
  const names = await heldNames();
  if (names.includes(WATCHED + chatId)) return false;
  const isAlone = isCounted && names.filter((name) => name === TAB).length === 1;
  if (isAlone) return true;
  return new Promise((resolve) => {
    const take = async (lock: Lock | null) => {
      resolve(lock !== null);
      if (lock) await new Promise((release) => setTimeout(release, LATEST_MS));
    };
    locks.request(TOLD + messageId, { ifAvailable: true }, take).catch(() => resolve(true));
  });
}
