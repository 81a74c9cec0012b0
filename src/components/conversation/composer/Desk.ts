import { finishLockedRecording } from "@/components/conversation/recording";
import type { WindowState } from "@/components/conversation/state";
import { SETTLING_MS } from "@/components/kit";
import type { Intake } from "@/components/media/tray";
import { after, Cleanup } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { isTouchFirst } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { coverRange } from "@/platform/markup";
import { takeSharedPayload } from "@/platform/share";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import type { ChatParticipant, InlineResult } from "@/server/api/records";
import { type Attachment, giveBack, loaderOf, takeReturned } from "@/stores/conversation";
import type { CustomEmojiEntry, StickerIndexEntry } from "@/stores/stickers";
import { takeLeftFiles } from "@/stores/trays";
import { intakeOf } from "./AttachmentTray";
import { Hints } from "./hints/Hints";
import { insertMention } from "./hints/mentions";
import { withoutMacro } from "./hints/StickerMacros";
import { PanelMotion } from "./panel/PanelMotion";
import { sendComposed, sendSticker, takeBack } from "./sending";
import { ComposerField } from "./text/ComposerField";
import { Draft, followEditing, leaveDeleted, resumeEdit } from "./text/drafts";
import { isComposing, markOfKey } from "./text/keys";
import { connectSelectionMenu } from "./text/selection-menu";

/** All that one writes with in one window; the components only show it. */
export class Desk {
  readonly hints: Hints;
  readonly field: ComposerField;
  readonly intake: Intake;
  readonly panel = new PanelMotion();
  /** The draft that has just come back into the field, as an edit was sent. */
  #returned: string | null = null;

  constructor(readonly state: WindowState) {
    this.hints = new Hints(state);
    this.field = new ComposerField(state, this.hints);
    this.intake = intakeOf(state);
  }

  /** For as long as one can write here. */
  start = (): (() => void) => {
    const { state, field } = this;
    const cleanup = new Cleanup();
    state.field.current = field;
    cleanup.add(() => {
      state.field.current = null;
    });
    cleanup.add(this.hints.start());
    cleanup.add(this.panel.start());
    const draft = new Draft(state);
    cleanup.add(draft.keep(field.setComposerText));
    cleanup.add(followEditing(state, field.setComposerText, draft));
    cleanup.add(leaveDeleted(state));
    cleanup.add(resumeEdit(state, field.setComposerText));
    cleanup.add(takeLeftFiles(state.chatId, this.intake.putBack));
    cleanup.add(takeReturned(state.chatId, (message) => takeBack(state, message)));
    return () => cleanup.run();
  };

  /** While the window is the one that people look at. */
  attend = (): (() => void) => {
    const cleanup = new Cleanup();
    cleanup.add(connectSelectionMenu(this.field));
    cleanup.add(on("velk:share-pending", this.#takeShared));
    this.#takeShared();
    return () => cleanup.run();
  };

  /** Sends a locked recording if there is one, else what is written. */
  send = (): void => {
    if (finishLockedRecording(this.state)) return;
    const { composer } = this.state;
    const { editing, composerText } = composer.get();
    // the second half of a double press was meant for the edit
    if (!editing && composerText === this.#returned) return;
    sendComposed(this.state);
    if (!editing) return;
    this.#returned = composer.get().composerText;
    after(SETTLING_MS, () => {
      this.#returned = null;
    });
  };

  attach = (files: readonly File[], mode?: Attachment["mode"]): void => {
    this.intake.add(files, mode);
    // so that one can type a caption, or press Enter
    if (!isTouchFirst()) this.field.focus();
  };

  chooseMention = (person: ChatParticipant): void => {
    const hint = this.hints.mentionList.get();
    if (!hint) return;
    const { text, caret } = insertMention(this.state.composer.get().composerText, hint, person.username);
    this.hints.mentionList.set(null);
    this.field.type(text);
    this.field.placeCaret(caret);
  };

  /** The bot posts the result in the user's name. */
  chooseResult = async ({ id }: InlineResult): Promise<void> => {
    const queryId = this.hints.bots.inlineQueryState.get()?.queryId;
    if (!queryId) return;
    const { chatId, composer, conversation } = this.state;
    const text = composer.get().composerText;
    this.field.setComposerText("", []);
    try {
      await api.inlineChoose(queryId, id);
      await loaderOf(chatId).syncNewMessages();
    } catch (error) {
      toast.error((error as Error).message || translate("Не вышло"));
      // puts the query back, to choose again
      giveBack(chatId, conversation.kind.get(), { content: { text, entities: [], files: [] } });
    }
  };

  /** Keeps the standard emoji in the text: clients that don't know the custom one show that. */
  pickCustomEmoji = ({ id, file_url: url, repaint }: CustomEmojiEntry): void => {
    const hint = this.hints.emoji.emojiSuggestions.get();
    if (!hint) return;
    const { customEmojiRanges } = this.state.composer.get();
    this.hints.emoji.clear();
    this.hints.stickers.clear();
    this.state.composer.set((held) => ({
      ...held,
      customEmojiRanges: coverRange(customEmojiRanges, hint, { id, url, repaint }),
    }));
  };

  chooseSticker = (sticker: StickerIndexEntry): void => {
    this.field.setComposerText(withoutMacro(this.state.composer.get().composerText));
    this.hints.stickers.clear();
    sendSticker(this.state, sticker);
  };

  onComposeKeyDown = (event: KeyboardEvent): void => {
    if (!isComposing(event) && this.#takesKey(event)) event.preventDefault();
  };

  #takesKey(event: KeyboardEvent): boolean {
    const { key, shiftKey } = event;
    const isSending = key === "Enter" && !shiftKey && !isTouchFirst();
    const hint = this.hints.bots.inlineQueryState.get() ? null : this.hints.mentionList.get();
    if (hint) {
      if (key === "ArrowDown" || key === "ArrowUp") this.hints.choose(key === "ArrowDown" ? 1 : -1);
      else if (key === "Tab" || isSending) this.chooseMention(hint.people[hint.chosen]!);
      else if (key === "Escape") this.hints.mentionList.set(null);
      else return this.#formats(event);
      return true;
    }
    // a held key goes on after an edit or a chosen name, and would send what isn't finished
    if (isSending && !event.repeat) this.send();
    return isSending || this.#formats(event);
  }

  #formats(event: KeyboardEvent): boolean {
    const mark = markOfKey(event);
    return mark !== undefined && this.field.toggleMark(mark);
  }

  #takeShared = (): void => {
    const payload = takeSharedPayload(this.state.chatId);
    if (!payload) return;
    this.intake.add(payload.files);
    const { composerText } = this.state.composer.get();
    // appended to what was being written already
    if (payload.text) this.field.setComposerText([composerText, payload.text].filter(Boolean).join("\n"));
  };
}
