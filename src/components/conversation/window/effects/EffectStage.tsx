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
  type RowList,
  seenActionIds,
  seenEffectIds,
  useOwnId,
} from "@/stores/conversation";
import { beginningOf, lastSent, newestOf, rowsSince, unseenActions, unseenEffects } from "./finding";

const ACTION_EFFECT_DELAY_MS = 450;

/** One at a time: a new one takes the place of the last. */
function useSlot() {
  const [play, setPlay] = useState<{ message: Message; key: number } | null>(null);
  const start = (message: Message) => setPlay({ message, key: performance.now() });
  const end = () => setPlay(null);
  return { play, start, end };
}

/** Hands over the chat's messages, then what comes or changes; nothing plays in a page that nobody sees. */
function useMessages({ conversation: { list } }: WindowState, look: (rows: readonly Row[]) => void): void {
  const act = useEffectEvent(look);
  useEffect(() => {
    let seen: RowList | null = null;
    const lookAgain = () => {
      if (!isPageSeen()) return;
      const rows = rowsSince(seen, list.get());
      seen = list.get();
      act(rows);
    };
    const cleanup = new Cleanup();
    cleanup.add(list.subscribe(lookAgain));
    cleanup.add(onAppFocusChange(lookAgain));
    lookAgain();
    return () => cleanup.run();
  }, [list]);
}

/** Keys of own messages whose effect has played. */
const played = new Set<string>();

function MessageEffects({ state }: { state: WindowState }) {
  const { play, start, end } = useSlot();
  const ownId = useOwnId();
  const blocked = useBlockedUsers();
  const { list } = state.conversation;
  /** When the oldest message looked at so far was written, ms since the epoch. */
  const [known] = useState({ from: Number.NEGATIVE_INFINITY });

  const startOwn = (row: Row | undefined) => {
    if (!row?.effect || !row.delivery || played.has(row._key)) return;
    played.add(row._key);
    start(row);
  };
  const playUnseenEffects = (rows: readonly Row[]) => {
    const found = unseenEffects(rows, { ownId, blocked, hasSeen: seenEffectIds.has });
    // messages of older pages don't play
    const newest = newestOf(found.filter((row) => toTimestamp(row.created_at) >= known.from));
    known.from = beginningOf(list.get()) ?? known.from;
    if (found.length > 0) markBurstsSeen(found.map(({ id }) => id));
    if (newest) start(newest);
  };
  useMessages(state, (rows) => {
    startOwn(lastSent(list.get()));
    playUnseenEffects(rows);
  });

  return play && <MessageEffect key={play.key} message={play.message} onDone={end} />;
}

function ActionEffects({ state }: { state: WindowState }) {
  const { play, start, end } = useSlot();
  const [waiting] = useState({ stop: () => {} });
  const ownId = useOwnId();
  const blocked = useBlockedUsers();
  const playUnseenActionEffect = (rows: readonly Row[]) => {
    const found = unseenActions(rows, { ownId, blocked, hasSeen: seenActionIds.has });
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
 * Full-screen effects. Mounted only in the window that is shown: it begins with what came meanwhile. They start from
 * the chat's messages, which name their author, never from the event that announces them; and not before it is known
 * who is blocked.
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
