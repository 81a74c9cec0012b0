import type { WindowState } from "@/components/conversation/window";
import { on } from "@/platform/events";
import type { CustomEmojiRange } from "@/platform/markup";
import { createStore } from "@/platform/store";
import type { ChatParticipant } from "@/server/api/records";
import { findChat, ownProfile } from "@/stores/chats";
import type { TextReader } from "../text/ComposerField";
import { EmojiHints } from "./EmojiHints";
import { InlineBots } from "./InlineBots";
import { findMentionHint, type MentionHint } from "./mentions";
import { StickerMacros } from "./StickerMacros";

/** What the composer offers for the words being typed. */
export class Hints implements TextReader {
  readonly mention = createStore<MentionHint | null>(null);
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
    // a text that the program set has no mention begun in it
    if (text[this.mention.get()?.start ?? -1] !== "@") this.mention.set(null);
    void this.emoji.update(text, caret, ranges);
    // stickers go out unencrypted, and a bot would read along
    if (this.state.conversation.kind.get() === "secret") return;
    void this.stickers.update(text, ranges);
    this.bots.update(text, (name) =>
      this.#members().some(({ username }) => username?.toLowerCase() === name.toLowerCase()),
    );
  }

  follow(text: string, { start, end }: { start: number; end: number }, hasTyped: boolean): void {
    const held = this.mention.get();
    // a closed list opens by typing alone
    if (!hasTyped && !held) return;
    const isGroup = this.state.conversation.kind.get() === "group";
    const ownId = ownProfile.get()?.id;
    const others = isGroup && start === end ? this.#members().filter(({ id }) => id !== ownId) : [];
    const next = findMentionHint(text, end, others);
    const isSame =
      next && held && next.end === held.end && next.people.every((one, at) => one === held.people[at]);
    if (!isSame) this.mention.set(next);
  }

  /** Marks another person of the list, round its ends. */
  choose(step: number): void {
    this.mention.set((held) => {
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
