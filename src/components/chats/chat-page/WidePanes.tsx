import { memo, startTransition, useEffect, useState } from "react";
import { classes } from "@/components/kit";
import { Cleanup } from "@/platform/cleanup";
import { whenIdle } from "@/platform/idle";
import { useStore } from "@/platform/store";
import { chatList, type OpenChat, openChat, savedChat, unreadAtOpen, wallState } from "@/stores/chats";
import { conversationOf, loaderOf } from "@/stores/conversation";
import { Conversation, isWindowThere } from "./Conversation";
import { isFeed, kindOf, recordOf } from "./titles";
import { findNext, type StandingWindow, withOpened, withReady } from "./windows";

const PREPARED_WITHIN_MS = 3000;
const WITHOUT_IDLE_MS = 500;

const isOfFeed = ({ open }: StandingWindow): boolean =>
  isFeed(kindOf(open, recordOf(open.id, chatList.get(), savedChat.get()), wallState.get()));

/**
 * The chat beside the list of a wide screen, and out of sight the window of the one that is likely to be next: its
 * opening only has to show it. What was left is taken down once there is time.
 */
export function WidePanes() {
  const open = useStore(openChat);
  const [shown, setShown] = useState<OpenChat | null>(null);
  const [windows, setWindows] = useState<readonly StandingWindow[]>([]);
  if (open !== shown) {
    setShown(open);
    const isOther = open?.id !== shown?.id;
    const kept = isOther ? windows.filter((each) => !isOfFeed(each)) : windows;
    setWindows(open ? withOpened(kept, open, isOther && unreadAtOpen.get() > 0) : kept);
  }
  useEffect(() => keepReady(setWindows), []);
  return windows.map((each) => <Pane key={each.key} open={each.open} isOpen={each.open.id === open?.id} />);
}

/** Looks again whenever the list changes or another chat opens, until undone. */
function keepReady(
  change: (act: (windows: readonly StandingWindow[]) => typeof windows) => void,
): () => void {
  const cleanup = new Cleanup();
  let stopWaiting: (() => void) | null = null;
  const prepare = () => {
    stopWaiting = null;
    const next = isWindowThere.get() ? findNext(chatList.get(), openChat.get()?.id) : undefined;
    // drawn without its messages it would be drawn twice
    if (next && !conversationOf(next.id).list.get()) {
      void loaderOf(next.id)
        .readAhead()
        .then((isThere) => isThere && prepareSoon());
      return;
    }
    // drawn in steps that leave time for each frame
    startTransition(() => change((windows) => withReady(windows, openChat.get()?.id, next?.id)));
  };
  const prepareSoon = () => {
    stopWaiting ??= whenIdle(PREPARED_WITHIN_MS, WITHOUT_IDLE_MS, prepare);
  };
  for (const store of [chatList, openChat, isWindowThere]) cleanup.add(store.subscribe(prepareSoon));
  cleanup.add(() => stopWaiting?.());
  prepareSoon();
  return () => cleanup.run();
}

const Pane = memo(function Pane({ open, isOpen }: { open: OpenChat; isOpen: boolean }) {
  const saved = useStore(savedChat);
  const chat = useStore(chatList, (list) => recordOf(open.id, list, saved));
  return (
    <div inert={!isOpen} className={classes("absolute inset-0", !isOpen && "invisible")}>
      <Conversation open={open} chat={chat} isActive={isOpen} />
    </div>
  );
});
