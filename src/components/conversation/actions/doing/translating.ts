/*
 * Fetches translations and voice transcripts for one message and writes them into its row in the
 * conversation, or only flips a mark when the result is already there. The functions read the row
 * first and do nothing if it is gone. Row data goes through `conversation.change`, while the
 * choice between original and translation lives in the window's marks. A voice message shows
 * "pending" while its transcript is awaited, and a failure takes that status away again.
 */
import { translationOf } from "@/components/conversation/row";
import { toggleMark, type WindowState } from "@/components/conversation/state";
import { currentLanguage, translate } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { Message } from "@/server/api/records";
import type { Row } from "@/stores/conversation";
import { readRow } from "./reading";

/** Longer recordings aren't transcribed; a transcript that exists already is shown. */
const TRANSCRIBE_LIMIT_S = 60;

type MarkedSet = "untranslatedShown" | "collapsedTranscripts";

/**
 * Toggling a key that isn't in the set would add it, so the set is checked first.
 */
function unmark({ marks }: WindowState, name: MarkedSet, key: string): void {
  if (marks.get()[name].has(key)) toggleMark(marks, name, key);
}

const overlay = ({ conversation }: WindowState, key: string, fields: Partial<Message>): void =>
  conversation.change(key, (row) => ({ ...row, ...fields }));

export async function translateText(state: WindowState, key: string): Promise<void> {
  const row = readRow(state, key);
  if (!row) return;
  // With a translation at hand nothing is requested: the call only switches between it and the
  // original.
  if (translationOf(row.content, row.translations)) {
    toggleMark(state.marks, "untranslatedShown", key);
    return;
  }
  try {
    const { translations } = await api.translateMessage(row.id, currentLanguage());
    overlay(state, key, { translations });
    // A mark left from before would keep the new translation hidden behind the original.
    unmark(state, "untranslatedShown", key);
  } catch (error) {
    toastFailure(error, "Не удалось перевести");
  }
}

const isRead = ({ transcript_status, voice_transcript }: Partial<Message>): boolean =>
  transcript_status === "done" && Boolean(voice_transcript);

/** A live event may bring the transcript before this answer, which then mustn't put "pending" in its place. */
const takeAnswer = ({ conversation }: WindowState, key: string, answer: Partial<Message>): void =>
  conversation.change(key, (row) => (isRead(row) && !isRead(answer) ? row : { ...row, ...answer }));

/** Whether there can be a transcript; tells the user when the recording is too long. */
function mayTranscribe(row: Row): boolean {
  // A missing duration counts as 0, so 60 seconds or an unknown length pass and 61 are refused,
  // unless the transcript is already there.
  if (isRead(row) || (row.voice_duration ?? 0) <= TRANSCRIBE_LIMIT_S) return true;
  toast(translate("Сообщение слишком длинное для расшифровки"));
  return false;
}

/** Translates the transcript. The server makes that first where it is missing. */
export async function translateVoice(state: WindowState, key: string): Promise<void> {
  const row = readRow(state, key);
  if (!row) return;
  // The transcript's mark has the prefix, so it can't collide with the mark of the message's text;
  // `collapsedTranscripts` takes the bare key.
  const markKey = `t:${key}`;
  if (translationOf(row.voice_transcript, row.transcript_translations)) {
    toggleMark(state.marks, "untranslatedShown", markKey);
    return;
  }
  if (!mayTranscribe(row)) return;
  unmark(state, "untranslatedShown", markKey);
  unmark(state, "collapsedTranscripts", key);
  const { transcript_status } = row;
  const wasRead = isRead(row);
  if (!wasRead) overlay(state, key, { transcript_status: "pending" });
  try {
    takeAnswer(state, key, await api.translateMessage(row.id, currentLanguage()));
    if (!wasRead) toast(translate("Расшифровываю и перевожу…"));
  } catch (error) {
    // Puts back the status from before "pending", even if that was undefined; otherwise the row
    // would go on waiting.
    if (!wasRead) overlay(state, key, { transcript_status });
    toastFailure(error, "Не удалось перевести");
  }
}

export async function transcribe(state: WindowState, key: string): Promise<void> {
  const row = readRow(state, key);
  if (!row || !mayTranscribe(row)) return;
  overlay(state, key, { transcript_status: "pending" });
  try {
    takeAnswer(state, key, await api.transcribeVoice(row.id));
  } catch {
    // Unlike a failed translation, this leaves "error" in the row instead of the former status.
    overlay(state, key, { transcript_status: "error" });
    toast.error(translate("Не удалось расшифровать"));
  }
}
