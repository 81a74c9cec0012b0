/** A chat that opens later than this was opened for another reason. */
const GOOD_FOR_MS = 60_000;

/** The hit picked last: the chat it stands in jumps to it once its messages are shown. */
let pending: { chatId: string; messageId: string; at: number } | null = null;

export function setPendingSearchJump(chatId: string, messageId: string): void {
  pending = { chatId, messageId, at: Date.now() };
}

/** The message to jump to in this chat, once; one meant for another chat stays. */
export function takePendingSearchJump(chatId: string): string | null {
  if (pending?.chatId !== chatId) return null;
  const { messageId, at } = pending;
  pending = null;
  return Date.now() - at > GOOD_FOR_MS ? null : messageId;
}
