import type { WindowState } from "@/components/conversation/state";
import { after, listen } from "@/platform/cleanup";
import type { CustomEmojiRange } from "@/platform/markup";
import { entitiesToMarkup } from "@/platform/markup";
import type { ChatKind } from "@/server/api/records";
import { readDraft, saveDraft } from "@/stores/drafts";

const SAVE_DELAY_MS = 400;

type SetComposerText = (text: string, ranges?: readonly CustomEmojiRange[]) => void;

/** Never the words of a secret chat, or of one that may turn out to be one. */
const mayBeStored = (kind: ChatKind | null): boolean => kind !== null && kind !== "secret";

/** What is typed waits for the next time the chat is opened; never in a secret chat. */
export function keepDraft(
  { chatId, conversation, composer }: WindowState,
  setComposerText: SetComposerText,
): () => void {
  const isStored = () => mayBeStored(conversation.kind.get());
  const save = () => {
    const { composerText, editing } = composer.get();
    if (!editing && isStored()) saveDraft(chatId, composerText);
  };
  if (isStored() && !composer.get().composerText) setComposerText(readDraft(chatId), []);

  let last = composer.get().composerText;
  let stopWaiting = () => {};
  const stop = composer.subscribe(() => {
    const { composerText } = composer.get();
    if (composerText === last) return;
    last = composerText;
    stopWaiting();
    stopWaiting = after(SAVE_DELAY_MS, save);
  });
  // a page that goes runs no clean-up
  const stopListening = listen(window, "pagehide", save);
  return () => {
    stop();
    stopListening();
    stopWaiting();
    save();
  };
}

/**
 * Whoever sets `editing` begins to change a message, and ends it by taking the key away. Its text takes the field
 * meanwhile; what was being written comes back afterwards.
 */
export function followEditing(
  { chatId, conversation, composer }: WindowState,
  setComposerText: SetComposerText,
): () => void {
  let edited = composer.get().editing;
  let written: { text: string; ranges: readonly CustomEmojiRange[] } = {
    text: readDraft(chatId),
    ranges: [],
  };
  let begun = "";
  const follow = () => {
    const { editing, composerText, customEmojiRanges } = composer.get();
    if (editing === edited) return;
    const isDeleted = edited !== null && !conversation.rowOf(edited);
    if (!edited) {
      written = { text: composerText, ranges: customEmojiRanges };
      // the edit may outlast the page
      if (mayBeStored(conversation.kind.get())) saveDraft(chatId, composerText);
    }
    edited = editing;
    const row = editing && conversation.rowOf(editing);
    if (row) {
      const { content, entities } = { ...row, ...row.opened?.fields };
      const { markup, custom } = entitiesToMarkup(content ?? "", entities);
      begun = markup;
      setComposerText(markup, custom);
      return;
    }
    // the new words of a message that somebody deleted are nowhere else
    const isOnlyHere = isDeleted && composerText !== begun && !written.text;
    if (!isOnlyHere) setComposerText(written.text, written.ranges);
  };
  return composer.subscribe(follow);
}

/** A message that was deleted meanwhile can be neither answered nor changed any more. */
export function leaveDeleted({ conversation, composer }: WindowState): () => void {
  let known: string | null = null;
  const check = () => {
    const { editing, replyTo } = composer.get();
    const key = editing ?? replyTo?.key ?? null;
    if (key && conversation.rowOf(key)) known = key;
    else if (key && key === known) composer.set((held) => ({ ...held, editing: null, replyTo: null }));
  };
  const stops = [composer.subscribe(check), conversation.list.subscribe(check)];
  return () => {
    for (const stop of stops) stop();
  };
}
