import type { WindowState } from "@/components/conversation/state";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { busyWhile } from "@/platform/log";
import type { CustomEmojiRange } from "@/platform/markup";
import { entitiesToMarkup } from "@/platform/markup";
import type { ChatKind } from "@/server/api/records";
import { readDraft, saveDraft } from "@/stores/drafts";

const SAVE_DELAY_MS = 400;

type SetComposerText = (text: string, ranges?: readonly CustomEmojiRange[]) => void;

/** Never the words of a secret chat, or of one that may turn out to be one. */
const mayBeStored = (kind: ChatKind | null): boolean => kind !== null && kind !== "secret";

/** What is typed waits for the next time the chat is opened; never in a secret chat. */
export class Draft {
  /** As it was last read or written here: another tab may have changed or sent it since. */
  #known = "";

  constructor(private readonly state: WindowState) {}

  /** Only what was changed in this tab. */
  save = (text: string): void => {
    if (text === this.#known || !this.#isStored()) return;
    this.#known = text;
    saveDraft(this.state.chatId, text);
  };

  /** Reads it, and keeps it current until undone. */
  keep(setComposerText: SetComposerText): () => void {
    const { chatId, composer } = this.state;
    const save = () => {
      const { composerText, editing } = composer.get();
      if (!editing) this.save(composerText);
    };
    if (this.#isStored()) {
      this.#known = readDraft(chatId);
      if (!composer.get().composerText) setComposerText(this.#known, []);
    }

    let last = composer.get().composerText;
    let stopWaiting = () => {};
    const cleanup = new Cleanup();
    cleanup.add(save);
    cleanup.add(() => stopWaiting());
    cleanup.add(
      composer.subscribe(() => {
        const { composerText } = composer.get();
        if (composerText === last) return;
        last = composerText;
        stopWaiting();
        stopWaiting = after(SAVE_DELAY_MS, save);
      }),
    );
    // a page that goes runs no clean-up, and phones end hidden ones without a word
    cleanup.add(listen(window, "pagehide", save));
    cleanup.add(listen(document, "visibilitychange", save));
    return () => cleanup.run();
  }

  #isStored = (): boolean => mayBeStored(this.state.conversation.kind.get());
}

/** No newer client takes the page's place while something is being written that no draft holds; gives the undo. */
export const guardWriting = ({ composer, conversation }: WindowState): (() => void) =>
  busyWhile("writing", composer, ({ editing, attachments, composerText }) => {
    const isKept = mayBeStored(conversation.kind.get());
    return editing !== null || attachments.length > 0 || (composerText.trim() !== "" && !isKept);
  });

interface Written {
  text: string;
  ranges: readonly CustomEmojiRange[];
}

/** One text below the other. */
function join(above: Written, below: Written): Written {
  if (!above.text) return below;
  const start = above.text.length + 1;
  const moved = below.ranges.map((range) => ({ ...range, offset: range.offset + start }));
  return { text: `${above.text}\n${below.text}`, ranges: [...above.ranges, ...moved] };
}

/**
 * Whoever sets `editing` begins to change a message, and ends it by taking the key away. Its text takes the field
 * meanwhile; what was being written comes back afterwards.
 */
export function followEditing(
  { chatId, conversation, composer }: WindowState,
  setComposerText: SetComposerText,
  draft: Draft,
): () => void {
  let edited = composer.get().editing;
  let written: Written = { text: readDraft(chatId), ranges: [] };
  let begun = "";
  const follow = () => {
    const { editing, composerText, customEmojiRanges } = composer.get();
    if (editing === edited) return;
    const isDeleted = edited !== null && !conversation.rowOf(edited);
    if (!edited) {
      written = { text: composerText, ranges: customEmojiRanges };
      // the edit may outlast the page
      draft.save(composerText);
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
    const isOnlyHere = isDeleted && composerText !== begun;
    const left = isOnlyHere ? join(written, { text: composerText, ranges: customEmojiRanges }) : written;
    setComposerText(left.text, left.ranges);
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
