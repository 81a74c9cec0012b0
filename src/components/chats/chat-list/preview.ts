/*
 * Decides what the second line of a chat row says. previewOf tries its cases in a fixed order and
 * the first that fits wins, so moving a check changes what the row shows. Loading, the wall, and
 * requests or secret chats without a message come before typing and drafts, which in turn come
 * before the newest message.
 */
import { translate } from "@/platform/i18n";
import { cutText } from "@/platform/text";
import type { Chat, PreviewEmoji } from "@/server/api/records";
import { localisePreview } from "@/stores/chats";

/** What the second line of a row says. */
export type Preview =
  | { kind: "note"; text: string }
  | { kind: "activity"; text: string }
  | { kind: "draft"; text: string }
  | { kind: "message"; isOwn: boolean; text: string; emoji?: readonly PreviewEmoji[] };

export interface PreviewSources {
  chat: Chat;
  userId: string;
  isSelected: boolean;
  /** Who is in the chat isn't known yet. */
  isLoading: boolean;
  /** Who types or records, in words. */
  activity: string | null;
  draft: string;
  /** The newest message is from somebody whom the user has blocked. */
  isBlocked: boolean;
  /** The newest message of a secret chat, where this device could read it. */
  secretText: string | undefined;
}

const MAX_DRAFT = 140;

const note = (text: string): Preview => ({ kind: "note", text });

export const wallNote = (newPosts: number): string =>
  newPosts > 0
    ? translate("Общая лента · новых: {n}", { n: newPosts })
    : translate("Общая лента — пишут все");

function secretState({ secret }: Chat, userId: string): string {
  if (secret?.state === "declined") return translate("Секретный чат отклонён");
  // Any other state, or no secret record at all, gets the general name.
  if (secret?.state !== "pending") return translate("Секретный чат");
  return secret.initiator_id === userId
    ? translate("Ждём, когда собеседник примет")
    : translate("Приглашение в секретный чат");
}

export function previewOf(sources: PreviewSources): Preview {
  const { chat, userId, draft } = sources;
  const last = chat.last_message;
  if (sources.isLoading) return note(translate("Загрузка…"));
  if (chat.kind === "wall") return note(wallNote(chat.unread_count ?? 0));
  // A request that already has a message falls through, so that its words can be shown instead.
  if (chat.pending_for && !last) {
    return note(
      chat.pending_for === userId
        ? translate("Запрос на переписку")
        : translate("Ждём, когда собеседник примет запрос"),
    );
  }
  if (chat.kind === "secret" && !last) return note(secretState(chat, userId));
  if (sources.activity) return { kind: "activity", text: sources.activity };
  if (draft && !sources.isSelected && chat.kind !== "secret") {
    // Line breaks and runs of spaces shrink to one space before the cut, so they use up only one
    // character of the limit.
    return { kind: "draft", text: cutText(draft.replace(/\s+/g, " "), MAX_DRAFT) };
  }
  if (!last) return note(translate("Сообщений пока нет"));
  // Stands before the cipher check, so a blocked sender's message stays hidden even where this
  // device could read it.
  if (sources.isBlocked) return note(translate("Сообщение скрыто"));
  const isOwn = last.sender_id === userId;
  if (last.cipher) {
    const text = sources.secretText ?? `🔒 ${translate("Зашифрованное сообщение")}`;
    return { kind: "message", isOwn, text };
  }
  return {
    kind: "message",
    isOwn,
    text: localisePreview(last.text ?? ""),
    emoji: last.emoji ?? undefined,
  };
}
