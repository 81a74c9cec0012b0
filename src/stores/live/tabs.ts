import { Cleanup } from "@/platform/cleanup";
import { isAppFocused, onAppFocusChange } from "@/server/socket";
import { openChat } from "@/stores/chats";

const WATCHED = "velk-watched:";
const TOLD = "velk-told:";
/** A tab in the background may hear of a message so much later than the one in front. */
const LATEST_MS = 10_000;

/** Holds a name that all tabs of the browser see, until undone or the page ends. */
function holdName(name: string): () => void {
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  void navigator.locks?.request(name, { mode: "shared" }, () => held).catch(() => {});
  return release;
}

/** Lets the other tabs know which chat somebody looks at in this one, until undone. */
export function showWatchedChat(): () => void {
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
  cleanup.add(() => release());
  cleanup.add(openChat.subscribe(follow));
  cleanup.add(onAppFocusChange(follow));
  follow();
  return () => cleanup.run();
}

/** Every tab hears of every message: the first one tells the user, and none while another shows the chat. */
export async function isOursToTell(messageId: string, chatId: string | null): Promise<boolean> {
  const { locks } = navigator;
  if (!locks) return true;
  const { held = [] } = await locks.query().catch((): LockManagerSnapshot => ({}));
  if (held.some(({ name }) => name === WATCHED + chatId)) return false;
  return new Promise((resolve) => {
    const take = async (lock: Lock | null) => {
      resolve(lock !== null);
      if (lock) await new Promise((release) => setTimeout(release, LATEST_MS));
    };
    locks.request(TOLD + messageId, { ifAvailable: true }, take).catch(() => resolve(true));
  });
}
