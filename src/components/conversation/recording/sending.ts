import type { WindowState } from "@/components/conversation/state";
import { useStore } from "@/platform/store";
import type { Content, Outgoing, Recording } from "@/stores/conversation";

/** False when this chat doesn't take it. */
export type SendContent = (
  state: WindowState,
  content: Content,
  options?: Omit<Outgoing, "content"> | null,
) => boolean;

/** Sends it into the chat, as an answer when one was begun. `isHeld`: it stays there as not sent. */
export function sendRecording(
  state: WindowState,
  recording: Recording,
  send: SendContent,
  isHeld: boolean,
): void {
  const { replyTo } = state.composer.get();
  if (!send(state, { recording }, { ...(replyTo && { replyTo: { key: replyTo.key } }), isHeld })) return;
  state.composer.set((held) => ({ ...held, replyTo: null }));
}

/** True while a recording is being uploaded: the next one waits. One that only waits for the network doesn't count. */
export const useRecordingUpload = ({ conversation }: WindowState): boolean =>
  useStore(conversation.list, (list) => {
    const isUnderWay = (key: string) => {
      const row = list!.byKey.get(key)!;
      const isRecording = row.source !== undefined && "seconds" in row.source;
      return isRecording && row.delivery && !["failed", "queued"].includes(row.delivery.state);
    };
    // unsent messages stand at the end: the search stops at the last one that was sent
    const last = list?.order.findLast((key) => isUnderWay(key) || !list.byKey.get(key)!.delivery);
    return last !== undefined && Boolean(isUnderWay(last));
  });
