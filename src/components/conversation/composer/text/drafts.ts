import type { ComposerState, WindowState, WrittenWords } from "@/components/conversation/state";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { entitiesToMarkup } from "@/platform/markup";
import type { Store } from "@/platform/store";
import { followDraft, keepDraft, keepEdit, leftEdit, readDraft } from "@/stores/drafts";

const SAVE_DELAY_MS = 400;

type SetComposerText = (text: string, ranges?: WrittenWords["ranges"]) => void;

/** What the draft said when its window went. */
const leftDrafts = new WeakMap<Store<ComposerState>, string>();

/** What is typed waits for the next time the chat is opened; never in a secret chat. */
export class Draft {
  /** As it was last read or written here: another tab may have changed or sent it since. */
  #known = "";

  constructor(private readonly state: WindowState) {}

  /** Only what was changed in this tab. */
  save = (text: string): void => {
    if (text === this.#known || !this.#isStored()) return;
    this.#known = text;
    keepDraft(this.state.chatId, text);
  };

  /** Reads it, and keeps it current until undone. */
  keep(setComposerText: SetComposerText): () => void {
    const { chatId, composer } = this.state;
    if (this.#isStored()) this.#read(setComposerText);

    let last = composer.get().composerText;
    let stopWaiting = () => {};
    const cleanup = new Cleanup();
    cleanup.add(
      followDraft(chatId, {
        read: () => (composer.get().setAside ?? { text: composer.get().composerText }).text,
        write: (text) => this.#take(text, setComposerText),
      }),
    );
    cleanup.add(() => {
      this.#save();
      leftDrafts.set(composer, readDraft(chatId));
    });
    cleanup.add(() => stopWaiting());
    cleanup.add(
      composer.subscribe(() => {
        const { composerText } = composer.get();
        if (composerText === last) return;
        last = composerText;
        stopWaiting();
        stopWaiting = after(SAVE_DELAY_MS, this.#save);
      }),
    );
    // a page that goes runs no clean-up, and phones end hidden ones without a word
    cleanup.add(listen(window, "pagehide", this.#save));
    cleanup.add(listen(document, "visibilitychange", this.#save));
    return () => cleanup.run();
  }

  /** Over what the last window of the chat has left only where the draft was changed since. */
  #read(setComposerText: SetComposerText): void {
    const { chatId, composer } = this.state;
    const { composerText, editing } = composer.get();
    this.#known = readDraft(chatId);
    const isNews = (leftDrafts.get(composer) ?? this.#known) !== this.#known;
    if (isNews || (!editing && !composerText)) this.#take(this.#known, setComposerText);
  }

  /** Into the field, or where it waits while a message is changed there. */
  #take(text: string, setComposerText: SetComposerText): void {
    const { composer } = this.state;
    this.#known = text;
    if (composer.get().editing) composer.set((held) => ({ ...held, setAside: { text, ranges: [] } }));
    else setComposerText(text, []);
  }

  #save = (): void => {
    const { composerText, customEmojiRanges, editing } = this.state.composer.get();
    if (!editing) this.save(composerText);
    else if (this.#isStored()) {
      const row = this.state.conversation.rowOf(editing);
      const id = row && !row.delivery ? row.id : editing;
      keepEdit(this.state.chatId, { id, text: composerText, ranges: customEmojiRanges });
    }
  };

  /** Never the words of a secret chat, or of one that may turn out to be one. */
  #isStored = (): boolean => ![null, "secret"].includes(this.state.conversation.kind.get());
}

/** One text below the other. */
export function joinWritten(above: WrittenWords, below: WrittenWords): WrittenWords {
  if (!above.text) return below;
  const start = above.text.length + 1;
  const moved = below.ranges.map((range) => ({ ...range, offset: range.offset + start }));
  return { text: `${above.text}\n${below.text}`, ranges: [...above.ranges, ...moved] };
}

/** A message's words as one types them. */
function wordsOf({ conversation }: WindowState, key: string | null): WrittenWords | null {
  const row = key && conversation.rowOf(key);
  if (!row) return null;
  const { content, entities } = { ...row, ...row.opened?.fields };
  const { markup: text, custom: ranges } = entitiesToMarkup(content ?? "", entities);
  return { text, ranges };
}

/**
 * Whoever sets `editing` begins to change a message, and ends it by taking the key away. Its text takes the field
 * meanwhile; what was being written comes back afterwards.
 */
export function followEditing(
  state: WindowState,
  setComposerText: SetComposerText,
  draft: Draft,
): () => void {
  const { chatId, conversation, composer } = state;
  let edited = composer.get().editing;
  let begun = wordsOf(state, edited);
  const follow = () => {
    const { editing, composerText: text, customEmojiRanges: ranges, setAside } = composer.get();
    if (editing === edited) return;
    const before = edited;
    const isDeleted = before !== null && !conversation.rowOf(before);
    edited = editing;
    if (!before) {
      // the edit may outlast the page
      draft.save(text);
      composer.set((held) => ({ ...held, setAside: { text, ranges } }));
    }
    const words = wordsOf(state, editing);
    if (words) {
      begun = words;
      setComposerText(words.text, words.ranges);
      return;
    }
    composer.set((held) => ({ ...held, setAside: null }));
    keepEdit(chatId, null);
    const written = setAside ?? { text: "", ranges: [] };
    // the new words of a message that somebody deleted are nowhere else
    const isOnlyHere = isDeleted && text !== begun?.text;
    const left = isOnlyHere ? joinWritten(written, { text, ranges }) : written;
    setComposerText(left.text, left.ranges);
  };
  return composer.subscribe(follow);
}

/** Goes on with an edit in whose middle the page was loaded anew, once its message is there; until undone. */
export function resumeEdit(
  { chatId, composer, conversation }: WindowState,
  setComposerText: SetComposerText,
): () => void {
  const edit = leftEdit(chatId);
  if (!edit || composer.get().editing) return () => {};
  let stop = () => {};
  const resume = () => {
    const key = conversation.keyOf(edit.id) ?? conversation.rowOf(edit.id)?._key;
    if (!key) return;
    stop();
    if (composer.get().editing) return;
    composer.set((held) => ({ ...held, editing: key }));
    setComposerText(edit.text, edit.ranges);
  };
  stop = conversation.list.subscribe(resume);
  resume();
  return () => stop();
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
