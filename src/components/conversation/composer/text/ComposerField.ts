import type { FieldHandle, WindowState } from "@/components/conversation/state";
import { Cleanup, listen } from "@/platform/cleanup";
import {
  type CustomEmojiRange,
  type InsertedEmoji,
  insertIntoRanges,
  type MarkType,
  type MarkupResult,
  moveRanges,
  moveRangesWithMark,
  toggleMarkInSelection,
} from "@/platform/markup";
import { createStore } from "@/platform/store";
import { sendActivity } from "@/stores/activity";
import { clearComposer, writtenText } from "../sending";
import { fitHeight, followWidth } from "./height";
import { logInput } from "./input-log";

/** Is told of each change of the text. */
export interface TextReader {
  /** After any change, by the user or by the program. */
  read(text: string, caret: number, ranges: readonly CustomEmojiRange[]): void;
  /** The user typed, or moved the caret. */
  updateMentionSuggestions(text: string, selection: { start: number; end: number }, hasTyped: boolean): void;
}

/** Changes only what differs, by `execCommand`: anything else would clear the undo history of the browser. */
function typeInto(element: HTMLTextAreaElement, text: string): void {
  const { value } = element;
  let start = 0;
  while (start < Math.min(value.length, text.length) && value[start] === text[start]) start += 1;
  let tail = 0;
  const most = Math.min(value.length, text.length) - start;
  while (tail < most && value.at(-1 - tail) === text.at(-1 - tail)) tail += 1;
  element.setSelectionRange(start, value.length - tail);
  const added = text.slice(start, text.length - tail);
  if (added) document.execCommand("insertText", false, added);
  else if (value !== text) document.execCommand("delete");
}

/**
 * The browser owns the text while one types: React draws nothing for a key. The window's state has a copy for
 * everything that sends, stores or shows the text.
 */
export class ComposerField implements FieldHandle {
  /** Words are selected in it, so they can be formatted. */
  readonly hasSelection = createStore(false);
  #element: HTMLTextAreaElement | null = null;
  /** True while the program types: the field's input event isn't the user's then. */
  #isTyping = false;

  constructor(
    private readonly state: WindowState,
    private readonly reader: TextReader,
  ) {}

  /** Holds the field until undone. */
  attach = (element: HTMLTextAreaElement): (() => void) => {
    this.#element = element;
    const { composerText } = this.state.composer.get();
    // setting even the same text would force a layout
    if (element.value !== composerText) element.value = composerText;
    const cleanup = new Cleanup();
    cleanup.add(followWidth(element));
    cleanup.add(() => {
      this.#element = null;
    });
    cleanup.add(logInput(element));
    cleanup.add(listen(element, "input", this.#onInput));
    cleanup.add(listen(document, "selectionchange", this.#onSelection));
    cleanup.add(listen(element, "focus", this.#onSelection));
    cleanup.add(listen(element, "blur", this.#onSelection));
    return () => cleanup.run();
  };

  read = (): MarkupResult => writtenText(this.state.composer.get());
  clear = (): void => clearComposer(this.state);
  focus = (): void => this.#element?.focus({ preventScroll: true });
  isFocused = (): boolean => this.#element !== null && document.activeElement === this.#element;

  setComposerText = (text: string, ranges?: readonly CustomEmojiRange[]): void => {
    const { composerText, customEmojiRanges } = this.state.composer.get();
    this.#keep(text, ranges ?? moveRanges(customEmojiRanges, composerText, text));
    this.reader.read(text, text.length, this.state.composer.get().customEmojiRanges);
  };

  /** The same as if somebody had typed it: the browser can undo it, step by step. */
  type = (text: string, ranges?: readonly CustomEmojiRange[]): void => {
    const element = this.#element;
    const { composerText, customEmojiRanges } = this.state.composer.get();
    const moved = ranges ?? moveRanges(customEmojiRanges, composerText, text);
    if (element && this.isFocused()) {
      this.#isTyping = true;
      typeInto(element, text);
      this.#isTyping = false;
    }
    this.setComposerText(text, moved);
  };

  /** In place of the selection, as if it had been typed there. */
  insertAtCaret(text: string, custom?: InsertedEmoji, { focus = true } = {}): void {
    const element = this.#element;
    if (!element) return;
    const { selectionStart: start, selectionEnd: end, value } = element;
    const ranges = insertIntoRanges(
      this.state.composer.get().customEmojiRanges,
      { start, end },
      text,
      custom,
    );
    if (focus) this.focus();
    this.type(value.slice(0, start) + text + value.slice(end), ranges);
    this.placeCaret(start + text.length, focus);
  }

  placeCaret(at: number, focus = true): void {
    this.#element?.setSelectionRange(at, at);
    if (focus) this.focus();
  }

  /** Formats the selected words, or takes the formatting away; false when there are none. */
  toggleMark(type: MarkType): boolean {
    const element = this.#element;
    if (!element || element.selectionStart === element.selectionEnd) return false;
    const { value, selectionStart, selectionEnd } = element;
    const marked = toggleMarkInSelection(value, selectionStart, selectionEnd, type);
    this.focus();
    if (marked.value !== value) {
      const { customEmojiRanges } = this.state.composer.get();
      this.type(marked.value, moveRangesWithMark(customEmojiRanges, value, marked));
    }
    element.setSelectionRange(marked.start, marked.end);
    return true;
  }

  #keep(composerText: string, customEmojiRanges: readonly CustomEmojiRange[], mayShrink = true): void {
    const element = this.#element;
    // setting the same text again would break off an input method's composition
    if (element && element.value !== composerText) element.value = composerText;
    this.state.composer.set((held) => ({ ...held, composerText, customEmojiRanges }));
    if (element) fitHeight(element, mayShrink);
  }

  #onInput = (): void => {
    if (this.#isTyping) return;
    const element = this.#element!;
    const { value, selectionStart, selectionEnd } = element;
    const { composerText, customEmojiRanges } = this.state.composer.get();
    sendActivity(this.state.chatId, value.trim() ? "typing" : "stop");
    const ranges = moveRanges(customEmojiRanges, composerText, value, selectionEnd);
    const typed = value.length - composerText.length;
    const hasOnlyGrown =
      typed > 0 && value.slice(0, selectionEnd - typed) + value.slice(selectionEnd) === composerText;
    this.#keep(value, ranges, !hasOnlyGrown);
    this.reader.read(value, selectionEnd, ranges);
    this.reader.updateMentionSuggestions(value, { start: selectionStart, end: selectionEnd }, true);
  };

  #onSelection = (): void => {
    const element = this.#element!;
    const { value, selectionStart: start, selectionEnd: end } = element;
    const isFocused = this.isFocused();
    this.hasSelection.set(isFocused && start !== end);
    if (isFocused) this.reader.updateMentionSuggestions(value, { start, end }, false);
  };
}
