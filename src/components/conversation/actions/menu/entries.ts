import { isAudioFile, isVideoFile } from "@/components/content/attachments";
import { translationOf } from "@/components/conversation/row";
import type { ChatKind } from "@/server/api/records";
import { authorOf, type Row } from "@/stores/conversation";

/** What can be done with one message, in the order of its menu. */
export type MessageAction =
  | "react"
  | "reply"
  | "act"
  | "copy"
  | "copyTranslation"
  | "selectText"
  | "translate"
  | "translateVoice"
  | "pin"
  | "forward"
  | "saveVideo"
  | "edit"
  | "save"
  | "addToPlaylist"
  | "viewers"
  | "report"
  | "deleteForMe"
  | "deleteForAll"
  | "select";

/** All that the menu depends on. */
export interface Situation {
  /** In a secret chat with its decrypted text. */
  message: Row;
  /** The messages of its album; only itself when it belongs to none. */
  album: readonly Row[];
  ownId: string;
  kind: ChatKind;
  /** The user's own rights in a group. */
  rights: readonly string[];
  isPinned: boolean;
  /** Translated texts that are shown as they were written; transcripts with "t:" before the key. */
  untranslatedShown: ReadonlySet<string>;
  /** There is a field to write in. */
  mayWrite: boolean;
  /** The menu stands at the pointer: over a lifted message the reactions stand beside it. */
  isAtPointer: boolean;
}

export interface MessageActionItem {
  action: MessageAction;
  /** A source text. */
  label: string;
}

const textOf = ({ message }: Situation): string => message.content?.trim() ?? "";
const isSent = ({ message }: Situation): boolean => !message.delivery;
const isOwn = ({ message, ownId }: Situation): boolean => authorOf(message) === ownId;
const isFromOthers = (situation: Situation): boolean =>
  authorOf(situation.message) !== undefined && !isOwn(situation);
/** Encrypted: neither the server nor anybody it was forwarded to could read it. */
const isSecret = ({ kind }: Situation): boolean => kind === "secret";

/** An action's line is worded in the reader's language, whatever translation its text has. */
const isTranslatable = (now: Situation): boolean => textOf(now) !== "" && !now.message.action;
const textTranslation = ({ message }: Situation): string | null =>
  message.action ? null : translationOf(message.content, message.translations);
const voiceTranslation = ({ message }: Situation): string | null =>
  translationOf(message.voice_transcript, message.transcript_translations);

function translationLabel(translation: string | null, isOriginalShown: boolean): string {
  if (translation === null) return "Перевести";
  return isOriginalShown ? "Показать перевод" : "Показать оригинал";
}

const hasVideo = ({ message: { video_url, file_url, file_name } }: Situation): boolean =>
  Boolean(video_url || (file_url && isVideoFile(file_name, file_url)));

/** Whether a message can be a track of a playlist. */
export const isTrack = ({ file_url, file_name, voice_url, video_url, sticker, delivery }: Row): boolean =>
  !delivery && !voice_url && !video_url && !sticker && Boolean(file_url) && isAudioFile(file_name, file_url);

type Label = string | ((situation: Situation) => string);
type Test = (situation: Situation) => boolean;

const ENTRIES: ReadonlyArray<[MessageAction, Label, Test]> = [
  ["react", "Реакция", (now) => isSent(now) && now.isAtPointer],
  ["reply", "Ответить", (now) => now.mayWrite],
  [
    "act",
    "Действие…",
    (now) => isFromOthers(now) && isSent(now) && !isSecret(now) && now.kind !== "saved" && now.mayWrite,
  ],
  ["copy", "Скопировать", (now) => textOf(now) !== ""],
  ["copyTranslation", "Скопировать перевод", (now) => textTranslation(now) !== null],
  ["selectText", "Выделить текст", (now) => textOf(now) !== ""],
  [
    "translate",
    (now) => translationLabel(textTranslation(now), now.untranslatedShown.has(now.message._key)),
    (now) => !isSecret(now) && isTranslatable(now) && isSent(now),
  ],
  [
    "translateVoice",
    (now) => translationLabel(voiceTranslation(now), now.untranslatedShown.has(`t:${now.message._key}`)),
    (now) => !isSecret(now) && Boolean(now.message.voice_url) && textOf(now) === "" && isSent(now),
  ],
  ["pin", ({ isPinned }) => (isPinned ? "Открепить" : "Закрепить"), isSent],
  ["forward", "Переслать", (now) => isSent(now) && !isSecret(now)],
  ["saveVideo", "Скачать видео", (now) => isSent(now) && !isSecret(now) && hasVideo(now)],
  [
    "edit",
    "Редактировать",
    // an action's text isn't written by the user
    (now) => isOwn(now) && textOf(now) !== "" && !now.message.action && now.mayWrite,
  ],
  ["save", "В избранное", (now) => isSent(now) && !isSecret(now) && now.kind !== "saved"],
  ["addToPlaylist", "В плейлист", (now) => isSent(now) && !isSecret(now) && now.album.some(isTrack)],
  ["viewers", "Просмотры и реакции", isSent],
  ["report", "Пожаловаться", (now) => isSent(now) && isFromOthers(now)],
  ["deleteForMe", "Удалить у себя", isSent],
  [
    "deleteForAll",
    // a message that wasn't sent has no other copies
    (now) => (isSent(now) ? "Удалить у всех" : "Удалить"),
    (now) => isOwn(now) || now.rights.includes("delete"),
  ],
  ["select", "Выбрать", isSent],
];

/** What a message offers, here and now. */
export const messageActions = (situation: Situation): MessageActionItem[] =>
  ENTRIES.filter(([, , isOffered]) => isOffered(situation)).map(([action, label]) => ({
    action,
    label: typeof label === "string" ? label : label(situation),
  }));
