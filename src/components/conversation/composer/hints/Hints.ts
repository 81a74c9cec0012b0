import type { WindowState } from "@/components/conversation/state";
import { on } from "@/platform/events";
import type { CustomEmojiRange } from "@/platform/markup";
import { createStore } from "@/platform/store";
import type { ChatParticipant } from "@/server/api/records";
import { findChat } from "@/stores/chats";
import { ownProfile } from "@/stores/profile";
import type { TextReader } from "../text/ComposerField";
import { EmojiHints } from "./EmojiHints";
import { InlineBots } from "./InlineBots";
import { findMentionHint, type MentionHint } from "./mentions";
import { StickerMacros } from "./StickerMacros";

/** What the composer offers for the words being typed. */
export class Hints implements TextReader {
  readonly mentionList = createStore<MentionHint | null>(null);
  readonly bots: InlineBots;
  readonly emoji = new EmojiHints();
  readonly stickers = new StickerMacros();

  constructor(private readonly state: WindowState) {
    this.bots = new InlineBots(state.chatId);
  }

  /** Listens to the bots until undone. */
  start = (): (() => void) => {
    const stop = on("velk:inline", this.bots.receive);
    return () => {
      stop();
      this.bots.clear();
    };
  };

  read(text: string, caret: number, ranges: readonly CustomEmojiRange[]): void {
    // a draft or an edit has replaced the text, and the "@" of the mention with it
    if (text[this.mentionList.get()?.start ?? -1] !== "@") this.mentionList.set(null);
    void this.emoji.updateEmojiSuggestions(text, caret, ranges);
    // nothing unencrypted in secret chats: no stickers, and no bot that reads what is typed
    const kind = this.state.conversation.kind.get();
    if (kind === null || kind === "secret") return;
    void this.stickers.updateStickerMacros(text, ranges);
    this.bots.updateInlineQuery(
      text,
      this.#members().flatMap(({ username }) => username || []),
    );
  }

  updateMentionSuggestions(
    text: string,
    { start, end }: { start: number; end: number },
    hasTyped: boolean,
  ): void {
    const held = this.mentionList.get();
    // moving the caret alone doesn't reopen a closed list
    if (!hasTyped && !held) return;
    const isGroup = this.state.conversation.kind.get() === "group";
    const ownId = ownProfile.get()?.id;
    const others = isGroup && start === end ? this.#members().filter(({ id }) => id !== ownId) : [];
    const next = findMentionHint(text, end, others);
    // a caret event follows each key: a new list would reset the marked person
    const isSame =
      next?.end === held?.end &&
      next?.people.length === held?.people.length &&
      next?.people.every((one, at) => one === held?.people[at]);
    if (!isSame) this.mentionList.set(next);
  }

  /** Marks another person of the list, round its ends. */
  choose(step: number): void {
    this.mentionList.set((held) => {
      if (!held) return null;
      const { length } = held.people;
      return { ...held, chosen: (held.chosen + step + length) % length };
    });
  }

  #members(): readonly ChatParticipant[] {
    const { chatId, conversation } = this.state;
    return (findChat(chatId) ?? conversation.record.get())?.participants ?? [];
  }
}
