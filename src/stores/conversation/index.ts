/**
 * The messages of every chat and what is being sent, whichever window shows them. Rows change only through a
 * `Conversation`, own messages go out only through the `outbox`; nothing here knows screens. Reload and sign-out empty
 * it; what outlives the page stands in the server's caches, never with a row that is still under way.
 *
 * How a message goes out: `outbox.send` adds a copy to the list, a row with `delivery`, and hands a letter to
 * `@/stores/outgoing`, which keeps it on the device and says when it is its turn. Then `delivering.ts` lets the courier
 * of its kind (`sending/`, for secret chats `secret/couriers.ts`) upload and post it. The server's record takes the
 * copy's place, whether the answer, a live event or a sync brings it first; `recognising.ts` tells which belongs to which.
 */

export { returnChange } from "./changing";
export { conversationOf } from "./conversations";
export {
  type DeleteScope,
  deleteWithUndo,
  finishDelete,
  pendingDelete,
  undoDelete,
} from "./deleting/deletions";
export { uploadCopy } from "./delivering";
export { editMessage } from "./editing";
export { askAtOpening } from "./loading/ahead";
export { followConversation } from "./loading/following";
export { loaderOf } from "./loading/loader";
export { watchArrivals, writtenSince } from "./loading/newest";
export { askAuthor, pinMessage, refreshChat } from "./loading/record";
export { changedSince } from "./merging";
export { outbox } from "./outbox";
export { authorOf, isReadByOthers, lastMessageText } from "./previews";
export { giveBack, takeReturned } from "./returning";
export { RowsByKey, rowsIn } from "./rows-by-key";
export { type SecretAccess, secretAccessOf } from "./secret/access";
export { editSealed } from "./secret/editing";
export { acceptSecretChatHere, declineSecretChatHere, startSecretChat } from "./secret/keys";
export { openSecretMessages } from "./secret/opening";
export { markActionEffectsSeen, markBurstsSeen, seenActionIds, seenEffectIds } from "./seen-effects";
export { courierFor } from "./sending";
export type * from "./types";
export { useUploads } from "./uploads";
export { useChat, useFreshChat, useOwnId } from "./useChat";
export { setWaits, waits } from "./waits";
