import type { ComposerState, WindowState, WrittenWords } from "@/components/conversation/state";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { isSameRecord } from "@/platform/identity";
import { entitiesToMarkup } from "@/platform/markup";
import type { Store } from "@/platform/store";
import { lastMessageText, type Row } from "@/stores/conversation";
import {
  type Answered,
  followDraft,
  type HalfEdit,
  inheritEdit,
  keepDraft,
  keepEdit,
  leftEdit,
  putOffEdit,
  readDraft,
  readWholeDraft,
  saveDelayMs,
} from "@/stores/drafts";

type SetComposerText = (text: string, ranges?: WrittenWords["ranges"]) => void;

/** The stored draft when the chat's last window closed. */
const leftDrafts = new WeakMap<Store<ComposerState>, string>();

/** The id by which the message is found after a reload. */
function idOf({ conversation }: WindowState, key: string): string {
  const row = conversation.rowOf(key);
  return row && !row.delivery ? row.id : key;
}

/** Gives the key of a message as soon as the list holds it, until undone. */
function whenThere({ conversation }: WindowState, id: string, act: (key: string) => void): () => void {
  let stop = () => {};
  const look = () => {
    const key = conversation.keyOf(id) ?? conversation.list.get()?.byKey.get(id)?._key;
    if (!key) return;
    stop();
    act(key);
  };
  stop = conversation.list.subscribe(look);
  look();
  return () => stop();
}

/** Shown for an answered message until it is loaded: it may lie far back in the history. */
function standInFor({ id, sender_username: username, preview }: Answered): Row | undefined {
  if (preview === undefined) return undefined;
  return { id, _key: id, created_at: "", content: preview, sender: { id: "", username } };
}

/** Stores what is typed, and what it answers, until the chat is opened again; never in a secret chat. */
export class Draft {
  /** As it was last read or written here: another tab may have changed or sent it since. */
  #known: ReturnType<typeof readWholeDraft> = { text: "" };
  /** The message that a restored draft answers, until it is loaded. */
  #sought: Answered | undefined;
  #stopSeeking = () => {};

  constructor(private readonly state: WindowState) {}

  /** Writes nothing unless this tab has changed something: it would overwrite another tab's draft. */
  save = (written: ComposerState): void => {
    if (!this.#isStored()) return;
    const { composerText: text, customEmojiRanges: ranges, replyTo, chosenSound, sendAs } = written;
    const now = {
      text,
      ranges: ranges.length > 0 ? ranges : undefined,
      ...(text && {
        answered: this.#answeredBy(replyTo),
        sound: chosenSound ?? undefined,
        sendAs: sendAs ?? undefined,
      }),
    };
    if (isSameRecord(now, this.#known)) return;
    this.#known = now;
    keepDraft(this.state.chatId, text, now);
  };

  /** Restores the draft and saves it as it changes, until undone. */
  keep(setComposerText: SetComposerText): () => void {
    const { chatId, composer } = this.state;
    if (this.#isStored()) this.#read(setComposerText);

    let last = composer.get();
    let stopWaiting = () => {};
    const cleanup = new Cleanup();
    cleanup.add(
      followDraft(chatId, {
        read: () => (composer.get().setAside ?? { text: composer.get().composerText }).text,
        write: () => {
          this.#known = readWholeDraft(chatId);
          this.#take(setComposerText);
        },
      }),
    );
    cleanup.add(() => {
      this.#save();
      leftDrafts.set(composer, readDraft(chatId));
    });
    cleanup.add(() => stopWaiting());
    cleanup.add(() => this.#stopSeeking());
    cleanup.add(
      composer.subscribe(() => {
        const before = last;
        last = composer.get();
        const { composerText, editing } = last;
        const kept = ["composerText", "customEmojiRanges", "replyTo", "chosenSound", "sendAs"] as const;
        if (kept.every((name) => last[name] === before[name])) return;
        if (!composerText && !editing) this.#seek(undefined);
        stopWaiting();
        stopWaiting = after(saveDelayMs(composerText), this.#save);
      }),
    );
    // a closing page runs no clean-up, and phones end hidden pages without any event
    cleanup.add(listen(window, "pagehide", this.#save));
    cleanup.add(listen(document, "visibilitychange", this.#save));
    return () => cleanup.run();
  }

  /** Replaces the text left by the chat's last window only if the stored draft has changed since. */
  #read(setComposerText: SetComposerText): void {
    const { chatId, composer } = this.state;
    const { composerText, editing, replyTo } = composer.get();
    this.#known = readWholeDraft(chatId);
    const { text, answered } = this.#known;
    const isNews = (leftDrafts.get(composer) ?? text) !== text;
    if (isNews || (!editing && !composerText)) this.#take(setComposerText);
    // the last window closed before the answered message was loaded
    else if (!replyTo) this.#seek(answered);
  }

  /** Into the field, or into `setAside` while a message is being edited there. */
  #take(setComposerText: SetComposerText): void {
    const { composer } = this.state;
    const { text, ranges = [], answered, sound, sendAs } = this.#known;
    const { editing, composerText, setAside } = composer.get();
    // a reply or a sound without text isn't stored: an empty draft mustn't remove it
    const hadWords = (editing ? setAside?.text : composerText) !== "";
    if (hadWords || text) {
      composer.set((held) => ({
        ...held,
        chosenSound: sound ?? (hadWords ? null : held.chosenSound),
        sendAs: sendAs ?? (hadWords ? null : held.sendAs),
        ...(editing ? { setAside: { text, ranges } } : hadWords && { replyTo: null }),
      }));
    }
    if (!editing) setComposerText(text, ranges);
    this.#seek(answered);
  }

  /** Shows the answered message above the field once it is loaded. */
  #seek(answered: Answered | undefined): void {
    this.#stopSeeking();
    this.#sought = answered;
    if (!answered) return;
    const { composer, conversation } = this.state;
    const { id, quote } = answered;
    if (!conversation.keyOf(id)) conversation.remember(id, standInFor(answered));
    const show = (key: string) => {
      this.#sought = undefined;
      conversation.remember(key);
      const replyTo = { key, ...(quote && { quote }) };
      composer.set((held) => {
        if (!held.editing) return { ...held, replyTo: held.replyTo ?? replyTo };
        const { text = "", ranges = [], replyTo: chosen } = held.setAside ?? {};
        return { ...held, setAside: { text, ranges, replyTo: chosen ?? replyTo } };
      });
    };
    if (conversation.rowOf(id)) show(id);
    else this.#stopSeeking = whenThere(this.state, id, show);
  }

  #answeredBy(replyTo: ComposerState["replyTo"]): Answered | undefined {
    if (!replyTo) return this.#sought;
    const { key, quote } = replyTo;
    const row = this.state.conversation.rowOf(key);
    return {
      id: idOf(this.state, key),
      ...(quote && { quote }),
      ...(row && !row.delivery && { sender_username: row.sender?.username, preview: lastMessageText(row) }),
    };
  }

  #save = (): void => {
    const { chatId, composer } = this.state;
    const written = composer.get();
    const { composerText: text, customEmojiRanges: ranges, editing } = written;
    if (!editing) this.save(written);
    else if (this.#isStored()) keepEdit(chatId, { id: idOf(this.state, editing), text, ranges });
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
 * Setting `editing` begins an edit, null ends it. Meanwhile the field holds the message's text; what was being written
 * comes back afterwards.
 */
export function followEditing(
  state: WindowState,
  setComposerText: SetComposerText,
  draft: Draft,
): () => void {
  const { chatId, conversation, composer } = state;
  let edited = composer.get().editing;
  let begun = wordsOf(state, edited);
  /** New words of messages whose author turned to another one before sending them. */
  const putOff = new Map<string, WrittenWords>();
  const follow = () => {
    const written = composer.get();
    const { editing, composerText: text, customEmojiRanges: ranges, setAside } = written;
    if (editing === edited) return;
    const before = edited;
    const isDeleted = before !== null && !conversation.rowOf(before);
    edited = editing;
    if (!before) {
      // saved now, since the page may close before the edit ends
      const replyTo = written.replyTo ?? setAside?.replyTo ?? null;
      draft.save({ ...written, replyTo });
      composer.set((held) => ({ ...held, replyTo: null, setAside: { text, ranges, replyTo } }));
    } else if ((editing || written.replyTo) && text !== begun?.text) putOff.set(before, { text, ranges });
    const words = wordsOf(state, editing);
    if (editing && words) {
      begun = words;
      const left = putOff.get(editing) ?? words;
      putOff.delete(editing);
      setComposerText(left.text, left.ranges);
      return;
    }
    const answered = setAside?.replyTo;
    const replyTo = answered && conversation.rowOf(answered.key) ? answered : null;
    composer.set((held) => ({ ...held, setAside: null, replyTo: held.replyTo ?? replyTo }));
    keepEdit(chatId, null);
    const waiting = setAside ?? { text: "", ranges: [] };
    // the message was deleted: its new words join the draft, or they would be lost
    const isOnlyHere = isDeleted && text !== begun?.text;
    const left = isOnlyHere ? joinWritten(waiting, { text, ranges }) : waiting;
    setComposerText(left.text, left.ranges);
  };
  return composer.subscribe(follow);
}

/** Resumes an edit that a reload or a closed tab broke off, once its message is loaded; until undone. */
export function resumeEdit(state: WindowState, setComposerText: SetComposerText): () => void {
  const { chatId, composer } = state;
  if (composer.get().editing) return () => {};
  const cleanup = new Cleanup();
  const look = () => {
    const stop = inheritEdit(chatId, goOn);
    cleanup.add(stop);
    // a tab keeps one edit a chat, and its own mustn't be written over
    cleanup.add(composer.subscribe(() => composer.get().editing && stop()));
  };
  const goOn = ({ id, text, ranges }: HalfEdit) => {
    let isWaiting = true;
    let isPutOff = false;
    cleanup.add(
      composer.subscribe(() => {
        if (!isWaiting || !composer.get().editing) return;
        // another edit begins, and would be stored in place of this one
        isWaiting = false;
        isPutOff = putOffEdit(chatId);
      }),
    );
    cleanup.add(
      whenThere(state, id, (key) => {
        isWaiting = false;
        if (composer.get().editing) return;
        // another tab may have gone on with it
        if (isPutOff) return look();
        composer.set((held) => ({ ...held, editing: key }));
        setComposerText(text, ranges);
      }),
    );
  };
  const edit = leftEdit(chatId);
  if (edit) goOn(edit);
  else look();
  return () => cleanup.run();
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
  check();
  const stops = [composer.subscribe(check), conversation.list.subscribe(check)];
  return () => {
    for (const stop of stops) stop();
  };
}
