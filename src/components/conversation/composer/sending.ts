import { type ComposerState, EMPTY_COMPOSER, type WindowState } from "@/components/conversation/state";
import { nextPaint } from "@/platform/after-paint";
import { after } from "@/platform/cleanup";
import { isTouchFirst } from "@/platform/host";
import { translate } from "@/platform/i18n";
import {
  entitiesToMarkup,
  type MarkupResult,
  parseMarkupKeepingEntities,
  trimmedEmojiRanges,
} from "@/platform/markup";
import { toast } from "@/platform/toast";
import type { Action, EffectKind, Track } from "@/server/api/records";
import { sendActivity } from "@/stores/activity";
import { type Content, editMessage, type Outgoing, outbox, returnChange } from "@/stores/conversation";
import { playSound } from "@/stores/notify";
import { noteStickerUse } from "@/stores/stickers";
import { intakeOf } from "./AttachmentTray";
import { joinWritten } from "./text/drafts";

const SCROLL_DELAY_MS = 50;
const SEND_VOLUME = 0.3;

export interface SendOptions {
  effect?: EffectKind;
  silent?: boolean;
  /** False when the field had no focus before. */
  refocus?: boolean;
}

/** What is written, as it will be sent. */
export const writtenText = ({ composerText, customEmojiRanges }: ComposerState): MarkupResult =>
  parseMarkupKeepingEntities(composerText.trim(), trimmedEmojiRanges(composerText, customEmojiRanges));

export const hasContent = ({ composerText, attachments, chosenSound }: ComposerState): boolean =>
  composerText.trim() !== "" || attachments.length > 0 || chosenSound !== null;

/** Sends at once what needs no writing: a sticker, an action, a track. False when this chat doesn't take it. */
export function sendContent(
  state: WindowState,
  content: Content,
  options: Omit<Outgoing, "content"> | null | undefined = null,
): boolean {
  if (outbox.send(state.chatId, { ...options, content }).length === 0) {
    // in a secret chat the outbox shows an error of its own
    if (state.conversation.kind.get() !== "secret") toast.error(translate("Не удалось отправить"));
    return false;
  }
  stopTyping(state.chatId);
  if (!options?.isHeld) void playSound("/sounds/send.mp3", { volume: SEND_VOLUME });
  after(SCROLL_DELAY_MS, () => state.feed.current?.scrollToBottom(true));
  return true;
}

/** Empties the composer once its content is on its way. The files belong to the outbox from now on. */
export function clearComposer({ chatId, composer, field }: WindowState): void {
  composer.set((held) => ({ ...EMPTY_COMPOSER, composerText: held.composerText }));
  field.current?.setComposerText("", []);
  stopTyping(chatId);
}

/** Told after the paint: the message ends "typing" by itself, and this event would delay the others in drawing it. */
const stopTyping = (chatId: string): void => void nextPaint().then(() => sendActivity(chatId, "stop"));

/** What the send button does, and Enter. */
export function sendComposed(state: WindowState, options?: SendOptions): void {
  const { editing } = state.composer.get();
  if (editing) void submitEdit(state, editing);
  else sendWritten(state, options);
}

function sendWritten(state: WindowState, { effect, silent, refocus = true }: SendOptions = {}): void {
  const written = state.composer.get();
  if (!hasContent(written)) return;
  const { chosenSound, replyTo, sendAs } = written;
  // all of it at once: whatever is typed from now on belongs to the next message
  const files = intakeOf(state).takeAll();
  const content = { ...writtenText(written), files, ...(chosenSound && { sound: chosenSound }) };
  const played = effect ?? sendAs?.effect;
  const options = {
    ...(replyTo && { replyTo }),
    ...(played && files.length === 0 && { effect: played }),
    ...((silent || sendAs?.silent) && { silent: true }),
  };
  if (!sendContent(state, content, options)) {
    state.composer.set((held) => ({ ...held, attachments: files }));
    return;
  }
  clearComposer(state);
  if (refocus && isTouchFirst()) requestAnimationFrame(() => state.field.current?.focus());
}

async function submitEdit(state: WindowState, key: string): Promise<void> {
  const { composer, chatId, field } = state;
  const written = composer.get();
  const changed = writtenText(written);
  // ends the edit, which puts the text written before it back into the field
  composer.set((held) => ({ ...held, editing: null }));
  if (!changed.text) return;
  try {
    await editMessage(chatId, key, changed);
  } catch {
    // the window is closed, or another edit has its field
    if (!field.current || composer.get().editing) return returnChange(chatId, changed);
    toast.error(translate("Не удалось изменить сообщение"));
    const below = { text: written.composerText, ranges: written.customEmojiRanges };
    const { composerText: text, customEmojiRanges: ranges, replyTo } = composer.get();
    const setAside = { text, ranges, replyTo };
    const isThere = state.conversation.rowOf(key) !== undefined;
    if (isThere) composer.set((held) => ({ ...held, editing: key, replyTo: null, setAside }));
    // the message was deleted meanwhile: its new words join the draft, or they would be lost
    const left = isThere ? below : joinWritten(setAside, below);
    field.current.setComposerText(left.text, left.ranges);
  }
}

/** Puts a message that couldn't be sent back into the composer; false while something else is written there. */
export function takeBack({ composer, field }: WindowState, message: Outgoing): boolean {
  const { content, replyTo, silent, effect } = message;
  const held = composer.get();
  if (!("text" in content) || hasContent(held) || held.editing) return false;
  const { markup, custom } = entitiesToMarkup(content.text, "entities" in content ? content.entities : []);
  const chosenSound = ("sound" in content && content.sound) || null;
  const sendAs = silent || effect ? { ...(silent && { silent }), ...(effect && { effect }) } : null;
  composer.set({ ...held, chosenSound, replyTo: replyTo ?? held.replyTo, sendAs });
  field.current?.setComposerText(markup, custom);
  return true;
}

interface PickedSticker {
  id: string;
  file_url: string;
  emoji?: string | null;
}

/** The reply isn't sent along: it belongs to the text that is still being written. */
export function sendSticker(
  state: WindowState,
  { id, file_url, emoji }: PickedSticker,
  effect?: EffectKind,
): void {
  noteStickerUse(id);
  const sticker = { id, file_url, ...(emoji && { emoji }) };
  sendContent(state, { sticker }, effect && { effect });
}

/** Sends a track with the written text as its caption. */
export function sendTrackFromLibrary(state: WindowState, { id, file_url, title, artist }: Track): void {
  const { composer, field } = state;
  const written = composer.get();
  const track = { id, file_url, title, ...(artist && { artist }) };
  // the field holds the new words of another message
  if (written.editing) return void sendContent(state, { track, text: "" });
  const caption = writtenText(written);
  const { replyTo } = written;
  if (!sendContent(state, { track, ...caption }, replyTo && { replyTo: { key: replyTo.key } })) return;
  composer.set((held) => ({ ...held, replyTo: null }));
  field.current?.setComposerText("", []);
}

/** No `targetId` in a direct chat, or for an action about oneself. */
export function sendActionMessage(state: WindowState, action: Action, targetId?: string): void {
  const { id } = action;
  // the whole action: the sender's own row is drawn from its phrases, in any language
  if (id) sendContent(state, { action: { ...action, id }, ...(targetId && { targetId }) });
}
