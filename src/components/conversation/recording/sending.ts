import type { WindowState } from "@/components/conversation/window";
import { after } from "@/platform/cleanup";
import { useStore } from "@/platform/store";
import { outbox, type Recording } from "@/stores/conversation";
import { playSound } from "@/stores/notify";

const SCROLL_DELAY_MS = 50;
const SEND_VOLUME = 0.3;

/** Sends it into the window's chat, as an answer when one was begun. */
export function sendRecording({ chatId, composer, feed }: WindowState, recording: Recording): void {
  const { replyTo } = composer.get();
  const message = { content: { recording }, ...(replyTo && { replyTo: { key: replyTo.key } }) };
  if (outbox.send(chatId, message).length === 0) return;
  composer.set((held) => ({ ...held, replyTo: null }));
  void playSound("/sounds/send.mp3", { volume: SEND_VOLUME });
  after(SCROLL_DELAY_MS, () => feed.current?.scrollToBottom(true));
}

/** A recording is still on its way: the next one waits. */
export const useIsSendingRecording = ({ conversation }: WindowState): boolean =>
  useStore(conversation.list, (list) => {
    const isUnderWay = (key: string) => {
      const row = list!.byKey[key]!;
      return row.source && "seconds" in row.source && row.delivery && row.delivery.state !== "failed";
    };
    // copies stand last
    const last = list?.order.findLast((key) => isUnderWay(key) || !list.byKey[key]!.delivery);
    return last !== undefined && Boolean(isUnderWay(last));
  });
