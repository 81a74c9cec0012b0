import { Cleanup } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { newUuid } from "@/platform/ids";
import { toast } from "@/platform/toast";
import { ApiError, api } from "@/server/api";
import type { TextEntity } from "@/server/api/records";
import { isRefusedForGood } from "@/server/http";
import { showLostWords } from "@/stores/lost-words";
import { createOutgoing, type Letter } from "@/stores/outgoing";
import { conversationOf } from "./conversations";
import { loaderOf } from "./loading/loader";
import { giveBack, isChatGone } from "./returning";
import { editSealed } from "./secret/editing";

interface Words {
  text: string;
  entities: readonly TextEntity[];
}

/** Other words for an own message that the server has. */
interface ChangeBody extends Words {
  chatId: string;
  messageId: string;
}

/** The newest change of each message, by the message's id: its words lie over the record until the server has them. */
const shown = new Map<string, { id: string; stop: () => void }>();
/** How callers of `changeSent` hear of the outcome, by the id of the change's letter. */
const askers = new Map<string, { resolve: () => void; reject: (error: unknown) => void }>();

/** Lays the new words over the message, and again over each record that comes meanwhile with the old ones. */
function show({ id, body: { chatId, messageId, text, entities } }: Letter<ChangeBody>): void {
  shown.get(messageId)?.stop();
  const conversation = conversationOf(chatId);
  // the old words' translation would be shown in place of the new ones
  const fields = { content: text || null, entities: [...entities], is_edited: true, translations: {} };
  const lay = () => {
    const key = conversation.keyOf(messageId);
    if (key) conversation.change(key, (row) => ({ ...row, opened: { cipher: "", state: "ready", fields } }));
  };
  const cleanup = new Cleanup();
  cleanup.add(conversation.hold());
  cleanup.add(conversation.list.subscribe(lay));
  shown.set(messageId, { id, stop: () => cleanup.run() });
  lay();
}

function hide({ id, body: { chatId, messageId } }: Letter<ChangeBody>): void {
  const words = shown.get(messageId);
  // a newer change of the same message is shown
  if (words?.id !== id) return;
  words.stop();
  shown.delete(messageId);
  const conversation = conversationOf(chatId);
  const key = conversation.keyOf(messageId);
  if (key) conversation.change(key, ({ opened: _, ...row }) => row);
}

/** Gives refused words back to their author: into the text field or the draft, else in the message that says so. */
export function returnChange(chatId: string, { text, entities }: Words): void {
  const kind = conversationOf(chatId).kind.get();
  const complaint = translate("Не удалось изменить сообщение");
  const isBack = !isChatGone(chatId) && giveBack(chatId, kind, { content: { text, entities, files: [] } });
  if (isBack) toast.error(complaint);
  else showLostWords(complaint, text, { isKept: kind !== "secret" });
}

/** Letters whose change the server has made. */
const taken = new Set<string>();

const changes = createOutgoing<ChangeBody>("change", {
  async post({ id, body: { chatId, messageId, text, entities } }) {
    const conversation = conversationOf(chatId);
    // the chat has turned out to be secret since this was written: the words would go out unencrypted
    if (conversation.kind.get() === "secret") throw Object.assign(new ApiError(""), { status: 400 });
    try {
      const reply = await api.editMessage(messageId, text, [...entities]);
      taken.add(id);
      const words = { content: text || null, entities: [...entities], is_edited: true };
      const key = conversation.keyOf(messageId);
      if (key) conversation.change(key, (row) => ({ ...row, translations: {}, ...reply, ...words }));
    } catch (error) {
      // it goes out later by itself: the caller needn't wait for that
      if (!isRefusedForGood(error)) askers.get(id)?.resolve();
      throw error;
    }
  },
  // not asked: the same change sent twice does no harm
  hasArrived: () => Promise.resolve(false),
  refused({ id, body }, error) {
    const asker = askers.get(id);
    const isNewest = shown.get(body.messageId)?.id === id;
    askers.delete(id);
    changes.remove([id]);
    if (asker) {
      asker.reject(error);
      return;
    }
    // a newer change of this message is under way: its words are shown, and nothing is given back
    if (isNewest) returnChange(body.chatId, body);
  },
  restored: (letters) => letters.forEach(show),
  ended(letter) {
    // a sync that is still on its way may bring the old words once more
    const { syncNewMessages } = loaderOf(letter.body.chatId);
    if (taken.delete(letter.id)) void syncNewMessages().then(() => hide(letter));
    else hide(letter);
    askers.get(letter.id)?.resolve();
  },
});

/** Takes back what is still to be changed in a message that its author has deleted. */
export function dropChange(messageId: string): void {
  const newest = shown.get(messageId);
  if (newest) changes.remove([newest.id]);
}

/**
 * Changes an own message that the server has. Resolves when the server has made the change, or when it will go out
 * later by itself. Fails when the server refuses it.
 */
export async function changeSent(chatId: string, key: string, { text, entities }: Words): Promise<void> {
  const conversation = conversationOf(chatId);
  const kind = conversation.kind.get();
  if (kind === "secret") return editSealed(chatId, key, { text, entities });
  const messageId = await conversation.serverId(key);
  // a chat of unknown kind may be secret: the words would go out unencrypted
  if (!messageId || kind === null) throw new Error("There is no message that could be changed");
  const id = newUuid();
  const body = { chatId, messageId, text, entities };
  // behind an earlier change it may wait for long: the caller is told at once
  const isNext = !shown.has(messageId);
  const outcome = new Promise<void>((resolve, reject) => {
    if (isNext) askers.set(id, { resolve, reject });
    else resolve();
  });
  show({ id, line: messageId, body, files: [], triedAt: null });
  changes.send([{ id, line: messageId, body }]);
  return outcome.finally(() => askers.delete(id));
}
