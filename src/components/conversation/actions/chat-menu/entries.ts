import type { ChatKind } from "@/server/api/records";

/** What can be done with a chat as a whole, in the order of its header's menu. */
export type ChatAction =
  | "profile"
  | "groupSettings"
  | "search"
  | "call"
  | "addPeople"
  | "media"
  | "wallpaper"
  | "pet"
  | "key"
  | "translation"
  | "moveKey"
  | "secretChat";

export interface ChatSituation {
  kind: ChatKind;
  isGroup: boolean;
  /** The other person of a chat of two; null elsewhere. */
  peer: { is_bot?: boolean } | null;
  /** A request to begin this chat has no answer yet. */
  isRequested: boolean;
  /** A secret chat can be read on this device. */
  hasKey: boolean;
  /** The header has no room for buttons of its own. */
  isSoft: boolean;
  /** Where the user's pet is; null without one. */
  pet: "here" | "elsewhere" | null;
  /** The group has no room for pets at all. */
  isWithoutPets: boolean;
}

const isSecret = ({ kind }: ChatSituation): boolean => kind === "secret";
const isSaved = ({ kind }: ChatSituation): boolean => kind === "saved";
const isWithPerson = ({ peer }: ChatSituation): boolean => peer !== null && !peer.is_bot;

type Entry = [action: ChatAction, label: string, isOffered: (situation: ChatSituation) => boolean];

const ENTRIES: readonly Entry[] = [
  ["profile", "Профиль", ({ peer }) => peer !== null],
  ["groupSettings", "Настройки группы", ({ isGroup }) => isGroup],
  ["search", "Поиск по сообщениям", (now) => !isSecret(now)],
  [
    "call",
    "Позвонить",
    (now) => now.isSoft && !isSaved(now) && !now.isRequested && (now.peer !== null || now.isGroup),
  ],
  [
    "addPeople",
    "Добавить участников",
    // a chat of two becomes a group; groups add people in their settings, all others are whole as they are
    (now) => now.isSoft && now.kind === "direct" && !now.isGroup && !now.isRequested,
  ],
  ["media", "Медиа и файлы", (now) => !isSecret(now) && !now.isRequested],
  ["wallpaper", "Обои чата", () => true],
  ["pet", "Отправить питомца домой", (now) => now.pet === "here" && !now.isRequested],
  [
    "pet",
    "Позвать питомца",
    (now) => now.pet === "elsewhere" && !now.isRequested && !(now.isGroup && now.isWithoutPets),
  ],
  ["key", "Ключ шифрования", (now) => isSecret(now) && now.hasKey],
  ["translation", "Перевод", (now) => !isSecret(now) && !isSaved(now) && (now.isGroup || isWithPerson(now))],
  ["moveKey", "Перенести на другое устройство", (now) => isSecret(now) && now.hasKey],
  ["secretChat", "Секретный чат", (now) => !isSecret(now) && !isSaved(now) && isWithPerson(now)],
];

export const chatActions = (situation: ChatSituation): Array<{ action: ChatAction; label: string }> =>
  ENTRIES.filter(([, , isOffered]) => isOffered(situation)).map(([action, label]) => ({ action, label }));
