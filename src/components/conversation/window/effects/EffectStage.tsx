import { useEffect, useEffectEvent, useState } from "react";
import type { WindowState } from "@/components/conversation/state";
import { MessageActionEffect } from "@/components/stickers/actions";
import { MessageEffect } from "@/components/stickers/effects";
import { after, Cleanup } from "@/platform/cleanup";
import type { Message } from "@/server/api/records";
import { isPageSeen, onAppFocusChange } from "@/server/socket";
import { useBlockedAnswer, useBlockedUsers } from "@/stores/blocked";
import { toTimestamp } from "@/stores/chats";
import {
  markActionEffectsSeen,
  markBurstsSeen,
  type Row,
  seenActionIds,
  seenEffectIds,
  useOwnId,
} from "@/stores/conversation";
import { beginningOf, lastSent, newestOf, unseenActions, unseenEffects } from "./finding";

const ACTION_EFFECT_DELAY_MS = 450;

/** One at a time: a new one takes the place of the last. */
function useSlot() {
  const [play, setPlay] = useState<{ message: Message; key: number } | null>(null);
  const start = (message: Message) => setPlay({ message, key: performance.now() });
  const end = () => setPlay(null);
  return { play, start, end };
}

/** Looks at the chat's messages now and whenever they change; nothing plays in a page that nobody sees. */
function useMessages({ conversation: { list } }: WindowState, look: () => void): void {
  const act = useEffectEvent(look);
  useEffect(() => {
    const lookAgain = () => {
      if (isPageSeen()) act();
    };
    const cleanup = new Cleanup();
    cleanup.add(list.subscribe(lookAgain));
    cleanup.add(onAppFocusChange(lookAgain));
    lookAgain();
    return () => cleanup.run();
  }, [list]);
}

/** Own messages that have played, as they were sent. */
const played = new Set<string>();

function MessageEffects({ state }: { state: WindowState }) {
  const { play, start, end } = useSlot();
  const ownId = useOwnId();
  const blocked = useBlockedUsers();
  const { list } = state.conversation;
  /** Where the messages begin that were looked at, ms since the epoch. */
  const [known] = useState({ from: Number.NEGATIVE_INFINITY });

  const startOwn = (row: Row | undefined) => {
    if (!row?.effect || !row.delivery || played.has(row._key)) return;
    played.add(row._key);
    start(row);
  };
  const playUnseenEffects = () => {
    const held = list.get();
    const found = unseenEffects(held, { ownId, blocked, hasSeen: seenEffectIds.has });
    // what comes with older pages is history
    const newest = newestOf(found.filter((row) => toTimestamp(row.created_at) >= known.from));
    known.from = beginningOf(held) ?? known.from;
    if (found.length > 0) markBurstsSeen(found.map(({ id }) => id));
    if (newest) start(newest);
  };
  useMessages(state, () => {
    startOwn(lastSent(list.get()));
    playUnseenEffects();
  });

  return play && <MessageEffect key={play.key} message={play.message} onDone={end} />;
}

function ActionEffects({ state }: { state: WindowState }) {
  const { play, start, end } = useSlot();
  const [waiting] = useState({ stop: () => {} });
  const ownId = useOwnId();
  const blocked = useBlockedUsers();
  const playUnseenActionEffect = () => {
    const found = unseenActions(state.conversation.list.get(), {
      ownId,
      blocked,
      hasSeen: seenActionIds.has,
    });
    const newest = newestOf(found);
    if (!newest) return;
    markActionEffectsSeen(found.map(({ id }) => id));
    waiting.stop();
    waiting.stop = after(ACTION_EFFECT_DELAY_MS, () => start(newest));
  };
  useMessages(state, playUnseenActionEffect);
  useEffect(() => () => waiting.stop(), [waiting]);

  return play && <MessageActionEffect key={play.key} message={play.message} onDone={end} />;
}

/**
 * Full-screen effects. Mounted only in the window that one looks at: it begins with what came meanwhile. All of them
 * start from the chat's messages, which say whose they are, and never from the event that announces them. A chat that
 * the page opens with has its messages before anybody knows who is blocked.
 */
export function EffectStage({ state }: { state: WindowState }) {
  if (!useBlockedAnswer()) return null;
  return (
    <>
      <MessageEffects state={state} />
      <ActionEffects state={state} />
    </>
  );
}
