import type { CustomEmojiRange, MarkupResult } from "@/platform/markup";
import type { Message } from "@/server/api/records";
import type { Attachment, Outgoing } from "@/stores/conversation";

/** What is being written. Keys name rows: their messages may still be under way. */
export interface ComposerState {
  /** As typed, with its marks. */
  composerText: string;
  customEmojiRanges: readonly CustomEmojiRange[];
  chosenSound: NonNullable<Message["sound"]> | null;
  replyTo: { key: string; quote?: string } | null;
  /** Of a text that came back: it goes out again as it was sent. */
  sendAs: Pick<Outgoing, "silent" | "effect"> | null;
  /** Key of the own message that is being changed. */
  editing: string | null;
  attachments: readonly Attachment[];
}

export const EMPTY_COMPOSER: ComposerState = {
  composerText: "",
  customEmojiRanges: [],
  chosenSound: null,
  replyTo: null,
  sendAs: null,
  editing: null,
  attachments: [],
};

/** What the rest of the window may ask of the field. */
export interface FieldHandle {
  focus(): void;
  /** The one way to change the text from outside. Without ranges its custom emoji stay on their characters. */
  setComposerText(text: string, ranges?: readonly CustomEmojiRange[]): void;
  /** What is written, as it would be sent. */
  read(): MarkupResult;
  /** Empties the composer whole, once what was in it has gone its way. */
  clear(): void;
}
