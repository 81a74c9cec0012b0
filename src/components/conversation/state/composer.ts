import { busyWhile } from "@/platform/log";
import type { CustomEmojiRange, MarkupResult } from "@/platform/markup";
import { createStore, type Store } from "@/platform/store";
import type { Message } from "@/server/api/records";
import type { Attachment, Conversation, Outgoing } from "@/stores/conversation";
import { keepTray } from "@/stores/trays";

/** Words as they were typed. */
export interface WrittenWords {
  text: string;
  ranges: readonly CustomEmojiRange[];
}

/** What is being written. Keys name rows: their messages may still be under way. */
export interface ComposerState {
  /** As typed, with its marks. */
  composerText: string;
  customEmojiRanges: readonly CustomEmojiRange[];
  chosenSound: NonNullable<Message["sound"]> | null;
  replyTo: { key: string; quote?: string } | null;
  /** Set for a text that couldn't be sent: it goes out again with the same options. */
  sendAs: Pick<Outgoing, "silent" | "effect"> | null;
  /** Key of the own message that is being changed. */
  editing: string | null;
  /** What was being written before the edit began, and what it answers. */
  setAside: (WrittenWords & Partial<Pick<ComposerState, "replyTo">>) | null;
  attachments: readonly Attachment[];
}

export const EMPTY_COMPOSER: ComposerState = {
  composerText: "",
  customEmojiRanges: [],
  chosenSound: null,
  replyTo: null,
  sendAs: null,
  editing: null,
  setAside: null,
  attachments: [],
};

/** Never what is written in a secret chat, or in one that may turn out to be one. */
export const mayStore = ({ kind }: Conversation): boolean => ![null, "secret"].includes(kind.get());

/** Whether the text or files exist only in memory: an ordinary chat's text is stored as a draft. */
const isOnlyHere = (conversation: Conversation, { composerText, attachments }: ComposerState): boolean =>
  attachments.length > 0 || (composerText.trim() !== "" && !mayStore(conversation));

const composers = new WeakMap<Conversation, Store<ComposerState>>();

/** Outlives its window: after a look at another chat everything is as it was left. */
export function composerOf(conversation: Conversation): Store<ComposerState> {
  const known = composers.get(conversation);
  if (known) return known;
  const composer = createStore(EMPTY_COMPOSER);
  composers.set(conversation, composer);
  const isAtStake = (written: ComposerState) => isOnlyHere(conversation, written);
  keepTray(
    conversation.chatId,
    composer,
    ({ attachments }) => attachments,
    () => mayStore(conversation),
  );
  // keeps an update from reloading the page while something is being written
  busyWhile("writing", composer, isAtStake);
  let release: (() => void) | null = null;
  composer.subscribe(() => {
    const written = composer.get();
    const { editing, replyTo, chosenSound, sendAs } = written;
    // unused conversations are dropped from memory, and this store with them
    if (editing || replyTo || chosenSound || sendAs || isAtStake(written)) release ??= conversation.hold();
    else {
      release?.();
      release = null;
    }
  });
  return composer;
}

/** What the rest of the window may ask of the field. */
export interface FieldHandle {
  focus(): void;
  /** The one way to change the text from outside. Without ranges its custom emoji stay on their characters. */
  setComposerText(text: string, ranges?: readonly CustomEmojiRange[]): void;
  /** What is written, as it would be sent. */
  read(): MarkupResult;
  /** Empties the whole composer, after its content was sent. */
  clear(): void;
}
