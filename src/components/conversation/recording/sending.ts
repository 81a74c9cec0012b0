import type { WindowState } from "@/components/conversation/state";
import { useStore } from "@/platform/store";
import type { Content, Outgoing, Recording } from "@/stores/conversation";

/** False when this chat doesn't take it. */
export type SendContent = (
  state: WindowState,
  content: Content,
  options?: Omit<Outgoing, "content"> | null,
) => boolean;

/** Sends it into the window's chat, as an answer when one was begun. `isHeld`: it stands there until asked for. */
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

/** A recording goes up at this moment: the next one waits. One that waits for the network holds up nobody. */
export const useRecordingUpload = ({ conversation }: WindowState): boolean =>
  useStore(conversation.list, (list) => {
    const isUnderWay = (key: string) => {
      const row = list!.byKey.get(key)!;
      const isRecording = row.source !== undefined && "seconds" in row.source;
      return isRecording && row.delivery && !["failed", "queued"].includes(row.delivery.state);
    };
    // copies stand last
    const last = list?.order.findLast((key) => isUnderWay(key) || !list.byKey.get(key)!.delivery);
    return last !== undefined && Boolean(isUnderWay(last));
  });
