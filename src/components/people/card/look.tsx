/*
 * Holds the contract and the small helpers that the looks of the card share. The data and actions
 * come in through `LookProps`, while the helpers turn profile fields into text, copy a value and
 * draw picture tiles.
 */
import { SavedImageTile } from "@/components/media/saved";
import { formatDateCached, lastSeenText, uiLocaleTag } from "@/platform/dates";
import { copyText } from "@/platform/files";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import type { MuteState, ProfileRecord, SavedImage, SavedImagesReply } from "@/server/api/records";
import type { Blocking } from "./facts";
import type { CardSheet } from "./UserProfileModal";

/** What both looks of the card show and do. */
export interface LookProps {
  profile: ProfileRecord;
  /**
   * null while loading; `useSavedPreview` turns a failure into a count of 0, so the two can be
   * told apart.
   */
  saved: SavedImagesReply | null;
  blocking: Blocking;
  /**
   * Empty when the chat is not in the chat list.
   */
  muteState: Partial<MuteState>;
  chatId?: string;
  /** The chat with this person is on its way. */
  isOpening: boolean;
  write: () => void;
  /** A bot's mini app. */
  openApp: () => void;
  onCall?: () => void;
  onSearch?: () => void;
  onClose: () => void;
  open: (sheet: CardSheet) => void;
}

/**
 * Being online wins over `last_seen`, which is read only otherwise.
 */
export const statusOf = ({ is_online, last_seen }: ProfileRecord): string =>
  is_online ? translate("в сети") : lastSeenText(last_seen);

/**
 * Gives an empty string without a date, which lets `Facts` leave the row out.
 */
export const joinedOn = ({ created_at }: ProfileRecord): string =>
  created_at
    ? formatDateCached(created_at, uiLocaleTag(), { day: "numeric", month: "long", year: "numeric" })
    : "";

/**
 * Callers need not wait or catch: success and failure both end in a toast.
 */
export const copy = (text: string): void =>
  void copyText(text).then(
    () => toast.success(translate("Скопировано")),
    () => toast.error(translate("Не удалось скопировать")),
  );

/** The first of the pictures that this person keeps. */
export const SavedTiles = ({ items, onOpen }: { items: readonly SavedImage[]; onOpen: () => void }) =>
  items.map((item) => (
    <SavedImageTile key={item.id} item={item} onClick={onOpen} className="aspect-square" />
  ));
