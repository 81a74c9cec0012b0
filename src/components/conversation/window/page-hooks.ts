import { useEffect, useEffectEvent } from "react";
import { rowId } from "@/components/conversation/row";
import type { WindowState } from "@/components/conversation/state";
import { Cleanup, every, listen } from "@/platform/cleanup";
import { on, raise, type WindowEvents } from "@/platform/events";
import { effectiveNavAnimation } from "@/platform/motion";
import { useStore } from "@/platform/store";
import { backPreCheck, isOnDragged } from "@/platform/viewport";
import { loaderOf, refreshChat } from "@/stores/conversation";
import { currentTrack, getPlayerState, setOpenChat, subscribePlayer } from "@/stores/player";

/** The player leaves the voice messages of the chat that one looks at to its window, until undone. */
export function tellOpenChat(chatId: string): () => void {
  setOpenChat(chatId);
  return () => {
    if (getPlayerState().openChat === chatId) setOpenChat(null);
  };
}

/** For whoever holds a window and hears of changes before it does. */
export interface WindowTriggers {
  /** Each change brings what is new, unless `pingChatId` names another chat. */
  messagePing?: unknown;
  pingChatId?: string;
  /** Each new `at` shows the reactions. */
  reactionEvent?: WindowEvents["velk:reaction"];
}

export function useTriggers(
  { chatId, conversation }: WindowState,
  isActive: boolean,
  { messagePing, pingChatId, reactionEvent }: WindowTriggers,
): void {
  const ask = useEffectEvent(() => {
    if (messagePing === undefined || (pingChatId && pingChatId !== chatId)) return;
    void loaderOf(chatId).syncNewMessages();
    if (isActive) void refreshChat(conversation);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change of it counts, whatever it is
  useEffect(() => ask(), [messagePing]);
  const at = reactionEvent?.at;
  const show = useEffectEvent(() => void (reactionEvent && raise("velk:reaction", reactionEvent)));
  // biome-ignore lint/correctness/useExhaustiveDependencies: as above
  useEffect(() => show(), [at]);
}

const ASK_AGAIN_MS = 3000;

/** While nobody knows what the chat is, nothing can be written in it: asks until somebody does. */
export function useKnownKind({ conversation }: WindowState, isActive: boolean): void {
  const isKnown = useStore(conversation.kind, (kind) => kind !== null);
  useEffect(() => {
    if (isActive && !isKnown) return every(ASK_AGAIN_MS, () => void refreshChat(conversation));
  }, [conversation, isActive, isKnown]);
}

function isInView(row: Element): boolean {
  const feed = row.closest(".chat-scroll")?.getBoundingClientRect();
  const { top, bottom } = row.getBoundingClientRect();
  return feed !== undefined && top >= feed.top && bottom <= feed.bottom;
}

/** When the next voice message of this chat begins, it comes into view. Until undone. */
export function followPlayingVoice(chatId: string): () => void {
  let playing = currentTrack()?.id;
  return subscribePlayer(() => {
    const track = currentTrack();
    if (track?.id === playing) return;
    playing = track?.id;
    if (track?.kind !== "voice" || track.chatId !== chatId) return;
    const row = document.getElementById(rowId(track));
    // the feed scrolls itself, or it would take this for a reader who left its end
    if (row && !isInView(row)) raise("velk:reveal", row);
  });
}

const SWIPE_BACK_CONSTANTS = { edgePx: 28, distancePx: 70, slope: 1.8 };

/** A finger that comes from the left edge and goes right goes back. */
export const isSwipeBack = (dx: number, dy: number): boolean =>
  dx > SWIPE_BACK_CONSTANTS.distancePx && dx > SWIPE_BACK_CONSTANTS.slope * Math.abs(dy);

function watchSwipes(goBack: () => void): () => void {
  let start: { x: number; y: number } | null = null;
  const cleanup = new Cleanup();
  const begin = (event: TouchEvent) => {
    const [finger] = event.touches;
    const isAtEdge = finger !== undefined && finger.clientX <= SWIPE_BACK_CONSTANTS.edgePx;
    start = isAtEdge && !isOnDragged(event) ? { x: finger.clientX, y: finger.clientY } : null;
  };
  const end = ({ changedTouches }: TouchEvent) => {
    const [finger] = changedTouches;
    const from = start;
    start = null;
    if (from && finger && isSwipeBack(finger.clientX - from.x, finger.clientY - from.y)) goBack();
  };
  cleanup.add(listen(document, "touchstart", begin, { passive: true }));
  cleanup.add(listen(document, "touchend", end, { passive: true }));
  return () => cleanup.run();
}

/** Where the screens don't follow the finger themselves. Whatever lies over the chat closes before the chat does. */
export function useSwipeBack(onBack: (() => void) | undefined, isEnabled: boolean): void {
  const goBack = useEffectEvent(() => void (backPreCheck() || onBack?.()));
  const isOn = isEnabled && onBack !== undefined;
  useEffect(() => {
    if (!isOn) return;
    let stop = () => {};
    const follow = () => {
      stop();
      stop = effectiveNavAnimation() === "slide" ? () => {} : watchSwipes(() => goBack());
    };
    follow();
    const stopListening = on("velk:navanim", follow);
    return () => {
      stopListening();
      stop();
    };
  }, [isOn]);
}
